#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/Node.h"
#include "engine/Tempo.h"

namespace qel {

class Label;

/// What crosses the whole screen: the entrance of a unique skill, announcements, the harm that a unique skill sums up.
class BattleScreenEffectLayer : public Node {
 public:
  explicit BattleScreenEffectLayer(std::shared_ptr<const Tempo> tempo) : _tempo(std::move(tempo)) {
    setTouchable(false);
  }

  /// The hero comes large from its side, before a burst of paper, with the name of what it is about to do.
  void showEntrance(std::string_view figure, std::string_view skill, bool left);
  /// A ribbon over the middle of the stage.
  void announce(std::string_view text, float seconds = 1.1f);
  /// The same, in large letters and with a burst.
  void shout(std::string_view text, float seconds = 1.0f);
  /// Something small on its way from one point of the screen to another.
  void fly(std::string_view icon, Vec2 from, Vec2 to);
  /// A small paper under the count of that side's combo.
  void note(std::string_view text, bool left);
  void flash(Color color, float opacity, float seconds);

  // --- the harm of one unique skill
  /// `left`: over whom it comes down.
  void beginTotal(bool left);
  void addTotal(double amount);
  void endTotal();

 private:
  std::shared_ptr<const Tempo> _tempo;
  Node* _total = nullptr;
  Label* _totalLabel = nullptr;
  double _sum = 0;
};

}  // namespace qel
