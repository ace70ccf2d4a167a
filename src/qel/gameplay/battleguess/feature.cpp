/*
 * Registers the battle guessing with the client: its system, its page among the activities, and
 * its views, each with a layout and a sample of the data it is opened with.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/battleguess/api.h"
#include "qel/gameplay/battleguess/controller/BattleGuessSystem.h"
#include "qel/gameplay/battleguess/view/BattleGuessBetMediator.h"
#include "qel/gameplay/battleguess/view/BattleGuessBuyMediator.h"
#include "qel/gameplay/battleguess/view/BattleGuessMainMediator.h"
#include "qel/gameplay/battleguess/view/BattleGuessReportMediator.h"
#include "qel/gameplay/battleguess/view/BattleGuessRewardMediator.h"

namespace qel::features {

void battleguess(Client& client) {
  // Created at the start, because it has to notice when a new day begins.
  client.startWith<BattleGuessSystem>();
  client.get<ActivityPages>().add("Bet", kBattleGuessMainView);
  ViewRegistry& views = client.views();
  // One sample serves four of the views, since they need only the id of the activity.
  const OpenActivity sample{BattleGuessActivity::kId};
  views.add<BattleGuessMainMediator>(kBattleGuessMainView, "asset/ui/BattleGuessMainView.csb", sample);
  views.add<BattleGuessReportMediator>(kBattleGuessReportView, "asset/ui/BattleGuessReportView.csb", sample);
  views.add<BattleGuessRewardMediator>(kBattleGuessRewardView, "asset/ui/BattleGuessRewardView.csb", sample);
  views.add<BattleGuessBuyMediator>(kBattleGuessBuyView, "asset/ui/BattleGuessBuyView.csb", sample);
  // The bet popup takes a GuessOn: activity, fight and player. The fight has to exist with this
  // player on one of its sides, or enterWithData() closes the popup at once.
  views.add<BattleGuessBetMediator>(kBattleGuessBetView, "asset/ui/BattleGuessBetView.csb",
                                    {BattleGuessActivity::kId, "2_1", "n5_1"});
}

}  // namespace qel::features
