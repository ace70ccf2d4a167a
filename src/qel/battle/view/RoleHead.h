#pragma once

#include <string>

#include "qel/battle/view/RolePlusWidget.h"

namespace qel {

class Bar;
class Label;
class UniqueSkillHead;

/// A hero's portrait beside its cards, with its rage, and a text when its unique skill can be played.
class RoleHead : public Node {
 public:
  RoleHead(Vec2 place, const RolePlusWidget::Context& context);
  /// The part that takes taps.
  Node& portrait();
  /// Whether the hero's unique skill can be played now.
  bool isReady() const;
  /// The width for the text above the portrait.
  void setRoom(float width);
  void refresh(const RolePlusWidget::Moment& now);

 private:
  const Vec2 _place;
  const RolePlusWidget::Context& _context;
  Bar* _rage;
  UniqueSkillHead* _portrait;
  Label* _words;
  // The figure on the portrait.
  std::string _figure;
  // The rage is full. Kept so that the sound for it plays only once.
  bool _isFull = false;
  // The unique skill was tapped, and will be played by itself.
  bool _isWaiting = false;
};

}  // namespace qel
