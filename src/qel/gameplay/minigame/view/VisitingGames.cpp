#include "qel/gameplay/minigame/view/VisitingGames.h"

#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/minigame/controller/RfCardSystem.h"
#include "qel/gameplay/minigame/model/rfCard/RfCard.h"
#include "qel/gameplay/minigame/view/BreakoutGameMediator.h"
#include "qel/gameplay/minigame/view/CircusGameMediator.h"
#include "qel/gameplay/minigame/view/PlumberGameMediator.h"
#include "qel/gameplay/minigame/view/PlumberRuleMediator.h"
#include "qel/gameplay/minigame/view/ProposalGameMediator.h"
#include "qel/gameplay/minigame/view/RfCardMediator.h"
#include "qel/gameplay/minigame/view/SarvikGameMediator.h"
#include "qel/gameplay/minigame/view/VisitMediator.h"

namespace qel {
namespace {

/// From the wheel's card a play begins at once; another way leads to the stall first.
void enterBy(Client& client, std::string_view type, const View<OpenMiniGame>& game, const View<OpenMiniGame>& stall) {
  client.get<MiniGameSystem>().add(type, {.tryEnterByActivity = [&client, &game, &stall](const OpenMiniGame& how) {
                                     client.open(Route::to(how.begin ? game : stall, how));
                                   }});
}

/// A game that opens its screen for the activity that it is.
template <class Mediator>
void addGame(Client& client, std::string_view type, const View<OpenMiniGame>& view, const char* sample) {
  client.views().add<Mediator>(view, "asset/ui/" + std::string(view.name) + ".csb", {.activityId = sample});
  enterBy(client, type, view, view);
}

}  // namespace

const MiniGameActivity* findVisit(World& world, std::string_view activityId) {
  return dynamic_cast<const MiniGameActivity*>(world.get<ActivityList>().getActivityById(activityId));
}

void addVisitingGames(Client& client) {
  addGame<ProposalGameMediator>(client, MiniGameType::kProposal, kProposalGameView, "Act_Bouquets");
  addGame<BreakoutGameMediator>(client, MiniGameType::kBreakout, kBreakoutGameView, "Act_Dash");
  addGame<CircusGameMediator>(client, MiniGameType::kCircus, kCircusGameView, "Act_Hoops");
  addGame<SarvikGameMediator>(client, MiniGameType::kSarvik, kSarvikGameView, "Act_Sarvik");
  addGame<PlumberGameMediator>(client, MiniGameType::kPlumber, kPlumberGameView, "Act_Pipes");
  client.views().add<VisitMediator>(kSarvikMainView, "asset/ui/sarvikActivityMainUiView.csb", {"Act_Sarvik"});
  client.views().add<VisitMediator>(kPlumberMainView, "asset/ui/PlumberMainView.csb", {"Act_Pipes"});
  enterBy(client, MiniGameType::kSarvik, kSarvikGameView, kSarvikMainView);
  enterBy(client, MiniGameType::kPlumber, kPlumberGameView, kPlumberMainView);
  client.views().add<RfCardMediator>(kRfCardView, "asset/ui/RfCardView.csb");
  client.get<MiniGameSystem>().add(
      MiniGameType::kRfCard,
      {.tryEnterByClub = [&client](const OpenMiniGame&) { client.get<RfCardSystem>().tryEnter(); },
       .stall = [&client] { return client.get<RfCardSystem>().stall(); },
       .hasRedPoint = [&client] { return !client.get<RfCardSystem>().getRfCard().getHasGet(); }});
  client.views().add<PlumberRuleMediator>(kPlumberRuleView, "asset/ui/MiniGameRuleView.csb");
  client.views().add<PlumberRuleMediator>(kSarvikRuleView, "asset/ui/MiniGameRuleView.csb");
}

}  // namespace qel
