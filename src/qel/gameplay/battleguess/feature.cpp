#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/battleguess/view/BattleGuessViews.h"

namespace qel::features {

void battleguess(Client& client) {
  client.startWith<BattleGuessSystem>();  // hears of new days
  client.get<ActivityPages>().add("Bet", kBattleGuessMainView);
  ViewRegistry& views = client.views();
  const OpenActivity sample{BattleGuessActivity::kId};
  views.add<BattleGuessMainMediator>(kBattleGuessMainView, "asset/ui/BattleGuessMainView.csb", sample);
  views.add<BattleGuessReportMediator>(kBattleGuessReportView, "asset/ui/BattleGuessReportView.csb", sample);
  views.add<BattleGuessRewardMediator>(kBattleGuessRewardView, "asset/ui/BattleGuessRewardView.csb", sample);
  views.add<BattleGuessBuyMediator>(kBattleGuessBuyView, "asset/ui/BattleGuessBuyView.csb", sample);
  views.add<BattleGuessBetMediator>(kBattleGuessBetView, "asset/ui/BattleGuessBetView.csb",
                                    {BattleGuessActivity::kId, "2_1", "n5_1"});
}

}  // namespace qel::features
