/*
 * Tells the mini-game system how its visiting games are opened, and ties view names to mediators
 * and layouts. addVisitingGames builds the entries, mostly with addGame, widens some with
 * withStage so that campaign points can open them too, and hands them over. The entries hold
 * lambdas that run later and refer to the client and the view constants, so both must outlive
 * them. findVisit and visitDays read the activity behind a game and its dates.
 */
#include "qel/gameplay/minigame/view/VisitingGames.h"

#include "legs/DateText.h"
#include "legs/TimeUtil.h"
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

/// Registers a game's screen. `startView` opens when the player hasn't asked for a play yet; games without a start view
/// pass the screen itself.
template <class Mediator>
MiniGameSystem::Entry addGame(Client& client, const View<OpenMiniGame>& view, const char* sample,
                              const View<OpenMiniGame>& startView) {
  // The view's name is also the name of its layout file: "ProposalGameView" loads
  // asset/ui/ProposalGameView.csb, so the two must be renamed together.
  client.views().add<Mediator>(view, "asset/ui/" + std::string(view.name) + ".csb", {.activityId = sample});
  MiniGameSystem::Entry entry;
  entry.tryEnterByActivity = [&client, &view, &startView](const OpenMiniGame& how) {
    client.open(Route::to(how.begin ? view : startView, how));
  };
  // This compares addresses, not names. A game without a start view must pass the very same
  // constant twice, since a copy would count as a start view.
  entry.hasStartView = &view != &startView;
  return entry;
}

/// Lets a game open at points of the campaign, too.
MiniGameSystem::Entry withStage(Client& client, const View<OpenMiniGame>& view, MiniGameSystem::Entry entry) {
  // With `begin` set, a campaign point leads straight to the game, even if the game has a start
  // view.
  entry.tryEnterByStage = [&client, &view](const std::string& point) {
    client.open(Route::to(view, {.pointId = point, .begin = true}));
  };
  return entry;
}

}  // namespace

// The cast gives null for an activity of another type too, so one null check covers both cases.
const MiniGameActivity* findVisit(World& world, std::string_view activityId) {
  return dynamic_cast<const MiniGameActivity*>(world.get<ActivityList>().getActivityById(activityId));
}

std::pair<std::string, std::string> visitDays(const MiniGameActivity& visit) {
  // The activity's times are in milliseconds, but dates are made from seconds. A visit that ends
  // at the midnight with which the 8th begins is shown as lasting until the 7th.
  const auto day = [](std::int64_t seconds) { return TimeUtil::localDate(dates::kDay, seconds); };
  // Visits end at midnight, so the last day is the one before.
  return {day(visit.getStartTime() / 1000), day(visit.getEndTime() / 1000 - TimeUtil::kDaySeconds)};
}

void addVisitingGames(Client& client) {
  auto& games = client.get<MiniGameSystem>();
  const auto& bouquets = kProposalGameView;
  games.add(MiniGameType::kProposal,
            withStage(client, bouquets, addGame<ProposalGameMediator>(client, bouquets, "Act_Bouquets", bouquets)));
  const auto& dash = kBreakoutGameView;
  games.add(MiniGameType::kBreakout,
            withStage(client, dash, addGame<BreakoutGameMediator>(client, dash, "Act_Dash", dash)));
  const auto& run = kSarvikGameView;
  MiniGameSystem::Entry street =
      withStage(client, run, addGame<SarvikGameMediator>(client, run, "Act_Sarvik", kSarvikMainView));
  street.hasRedPoint = [&client] {
    // The visit is looked up anew on each call, because it can end while the entry lives on; then
    // there is no red point.
    const BaseActivity* visit = client.get<MiniGameSystem>().getActivityByGameType(MiniGameType::kSarvik);
    return visit && visit->hasRedPoint();
  };
  games.add(MiniGameType::kSarvik, std::move(street));
  const auto& hoops = kCircusGameView;
  MiniGameSystem::Entry ring = addGame<CircusGameMediator>(client, hoops, "Act_Hoops", hoops);
  ring.closedBy = {"closeCircusGame"};
  games.add(MiniGameType::kCircus, std::move(ring));
  games.add(MiniGameType::kPlumber,
            addGame<PlumberGameMediator>(client, kPlumberGameView, "Act_Pipes", kPlumberMainView));
  client.views().add<VisitMediator>(kSarvikMainView, "asset/ui/sarvikActivityMainUiView.csb", {"Act_Sarvik"});
  client.views().add<VisitMediator>(kPlumberMainView, "asset/ui/PlumberMainView.csb", {"Act_Pipes"});
  client.views().add<RfCardMediator>(kRfCardView, "asset/ui/RfCardView.csb");
  // This game has no activity behind it: it is entered through the club, and its red point stays
  // until the card's reward has been taken.
  games.add(MiniGameType::kRfCard,
            {.tryEnterByClub = [&client](const OpenMiniGame&) { client.get<RfCardSystem>().tryEnter(); },
             .state = [&client] { return client.get<RfCardSystem>().state(); },
             .hasRedPoint = [&client] { return !client.get<RfCardSystem>().getRfCard().getHasGet(); }});
  client.views().add<PlumberRuleMediator>(kPlumberRuleView, "asset/ui/MiniGameRuleView.csb");
  client.views().add<PlumberRuleMediator>(kSarvikRuleView, "asset/ui/MiniGameRuleView.csb");
}

}  // namespace qel
