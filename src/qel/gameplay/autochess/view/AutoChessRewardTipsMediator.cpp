/*
 * Lists the bosses from 1 to getStageCount, each with the icons of its rewards and the odds of
 * three card qualities. The row number doubles as the stage id, so the list needs no index shift.
 */
#include "qel/gameplay/autochess/view/AutoChessRewardTipsMediator.h"

#include <string>

#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void AutoChessRewardTipsMediator::enterWithData() {
  const AutoChessFight& game = get<AutoChessSystem>().getAutoChessFight();
  view()
      .child<TableView>("main.list")
      .show(static_cast<std::size_t>(game.getStageCount()), [this, &game](Node& cell, int stageId) {
        const auto stage = game.getStage(stageId);
        cell.child<Label>("name").setText(text("AutoChess_RewardBoss", Value::map({{"num", stageId}})));
        Node& goods = cell.child("rewards");
        // Starts from an empty node, so a cell that is filled again holds no icons from its
        // earlier stage.
        goods.removeChildren();
        get<IconFactory>().fill(goods, RewardSystem(world()).getContent(stage["Reward"].view()), {.size = 60});
        const Value& odds = stage["CardQuality"];
        for (std::size_t i = 0; i < 3; ++i) {
          Node& quality = cell.child("quality" + std::to_string(i + 1));
          // A share of 0 hides its quality; 25 shows as 25%.
          quality.setVisible(odds.at(i).number() > 0);
          quality.child<Cell>("paper").setQuality(static_cast<int>(i) + 1);
          quality.child<Label>("share").setText(odds.at(i).text() + "%");
        }
      });
}

}  // namespace qel
