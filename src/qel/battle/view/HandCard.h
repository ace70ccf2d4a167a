#pragma once

#include <string>

#include "engine/widgets/SkillCardWidget.h"
#include "qel/battle/view/RolePlusWidget.h"

namespace qel {

class Sprite;

/// A place for a card in a hero's panel, and the card that lies there: what it costs now, and whether it can be played.
class HandCard : public SkillCardWidget {
 public:
  HandCard(Vec2 place, const RolePlusWidget::Context& context);
  static constexpr Size kSize{78, 118};

  /// Empty while no card lies there.
  const std::string& id() const { return _id; }
  Vec2 place() const { return _place; }
  void deal(const BattleRoleModel::Card& card);
  void clear() { _id.clear(); }
  /// The card has just been dealt or moved. It takes no tap for a moment, because that would be meant for what was
  /// there before.
  void protect();
  /// Whether the card takes no tap yet, see protect().
  bool isProtected() const;
  /// The recipe that the card would complete, if it has a star for that; else 0.
  int recipe() const { return _recipe; }
  /// Answers why the card can't be played.
  WhyNot refresh(const RolePlusWidget::Moment& now);
  /// A finger draws the card out of the hand: `way` is how far, in pixels.
  void follow(Vec2 way);
  /// Puts a card back that a finger has drawn out of the hand.
  void returnToHand();

 private:
  void moveToPlace();

  const Vec2 _place;
  const RolePlusWidget::Context& _context;
  std::string _id;
  Sprite* _star;
  int _recipe = 0;
  // Shown while the card is sealed and can't be played.
  Sprite* _seal;
  // A sign on the card, shown when a skill has just brought the card back.
  Sprite* _backSign;
  // The card costs more energy than there is.
  bool _isTooExpensive = false;
  // The card was tapped, and will be played by itself.
  bool _isWaiting = false;
};

}  // namespace qel
