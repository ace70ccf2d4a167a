#include "qel/base/ViewRegistry.h"
#include "qel/battle/view/BattleMainMediator.h"
#include "qel/battle/view/BattlePauseMediator.h"
#include "qel/battle/view/BattleResultMediator.h"
#include "qel/battle/view/BattleSceneMediator.h"

namespace qel::features {

void battle(Client& client) {
  ViewRegistry& views = client.views();
  views.addScene<BattleSceneMediator>("battleScene");
  views.add<BattleMainMediator>(kBattleView, "asset/ui/BattleMainView.csb", {.point = "M01P04"});
  views.add<BattlePauseMediator>(
      kBattlePauseView, "asset/ui/BattlePauseView.csb",
      {.stars = {"Win", "Fewer than 2 fold"},
       .recipes = std::vector<std::string>(16, "Cards for 3-2-1: Their strongest may turn Dizzy")});
  views.add<BattleResultMediator>(
      kBattleResultView, "asset/ui/BattleResultView.csb",
      {.won = true,
       .reason = "WIPE_OUT",
       .stars = {{"Win", true}, {"Fewer than 2 fold", true}, {"Win in 60 seconds", false}}});
}

}  // namespace qel::features
