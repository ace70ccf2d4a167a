#pragma once

#include <string>

#include "engine/widgets/SkillCardWidget.h"
#include "qel/battle/view/RolePlusWidget.h"

namespace qel {

class Sprite;

/// A place for a card in a hero's panel, and the card that lies there: what it costs now, and whether it goes.
class HandCard : public SkillCardWidget {
 public:
  HandCard(Vec2 place, const RolePlusWidget::Table& table);
  static constexpr Size kSize{78, 118};

  /// Empty where none lies.
  const std::string& id() const { return _id; }
  Vec2 place() const { return _place; }
  void deal(const BattleRoleModel::Card& card);
  void clear() { _id.clear(); }
  /// It has just come, or moved: no finger means it before it can have been seen.
  void letBeSeen();
  /// Until then it takes no tap.
  bool isUnseen() const;
  /// The recipe that it would complete, for which it has a star; 0 for none.
  int recipe() const { return _recipe; }
  /// Answers why it stays where it is.
  WhyNot refresh(const RolePlusWidget::Moment& now);
  /// A finger draws it out of the hand, that far.
  void follow(Vec2 way);
  void letGo();

 private:
  void settle();

  const Vec2 _place;
  const RolePlusWidget::Table& _table;
  std::string _id;
  Sprite* _star;
  int _recipe = 0;
  // It can't be played, whatever there is.
  Sprite* _seal;
  // A skill has just brought it back.
  Sprite* _encore;
  // Costs more than there is.
  bool _isDear = false;
  // Was tapped, and comes by itself.
  bool _isPromised = false;
};

}  // namespace qel
