#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/battle/view/BattleControls.h"

namespace qel {

class BattleBubbles;
class BattleNumbers;

/// The upper edge of a battle: time, how both teams fare, the rival's energy, the running combo, and what it takes to
/// win.
class BattleHud : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;

  /// `byHand`: somebody plays here who has to know when. `held`: a lesson has them watch the rival first. `mayStop`:
  /// their scene ends only when they say so.
  void refresh(const BattleModel& battle, const BattlePlayerModel& player, bool byHand, bool held, bool mayStop);
  void showConditions(const std::vector<std::string>& conditions);
  /// What the costs of the running combo have completed, on a strip that unrolls beside its count.
  void noteRecipe(int recipe, bool own, bool isNew);
  /// Numbers and shouts go round what hangs in the corners.
  void keepClear(BattleNumbers& numbers, BattleBubbles& bubbles) const;

 private:
  void refreshTeams(const BattleModel& battle, const BattlePlayerModel& player);
  void refreshTurn(const BattleModel& battle, const BattlePlayerModel& player, bool byHand, bool held, bool mayStop);
  void refreshCombo(const BattlePlayerModel* acting, bool own);
  /// For as long as it takes to read them: they hang before those who stand at the back.
  void openConditions();
  /// Between a combo's count and whatever hangs at the same height.
  float roomBeside(Vec2 count) const;
  /// The count is as wide as its words.
  void placeRecipe();
  /// Of the combo's count: in a corner where no fighter speaks.
  Vec2 comboPlace(bool own);

  int _count = 0;
  // A recipe that the player has never seen is still to be read.
  bool _isRecipeNew = false;
  int _seconds = -1;
  int _wave = 0;
  std::string _turn;
};

}  // namespace qel
