/*
 * Registers the tournament with the client: its system, its views with their layouts, and its
 * entry among the contests. The system is started first, and the callbacks of the main view and of
 * the entry look it up each time they run, so they report its present state. Player data and boxes
 * with fixed values are built here too and go along with the popups that take them.
 */
#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/ruxfight/view/RuxBattleMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightApplyMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightEmbattleMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightFinalMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightFinalPlayInfoMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightFristMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightFristPlayInfoMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightGuessMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightMainMatchMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightMainMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightNoHeroMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightOnekeyMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightReportMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightShowMediator.h"
#include "qel/gameplay/ruxfight/view/RuxFightTeamMediator.h"

namespace qel::features {

namespace {

// The record agrees with the teams: of rounds 1 to 12, those divisible by 4 are lost, which gives
// loses = 3 and leaves wins = 9. Rounds 13 and 14 have win = -1 and count for neither.
RuxFightPlayer samplePlayer() {
  RuxFightPlayer player{.rid = "n1_1", .nickname = "Crumbs", .avatar = "P014"};
  player.wins = 9;
  player.loses = 3;
  RuxTeam team{{{"H014", 30, 4, 30}, {"H035", 30, 3, 30}, {"H012", 29, 3, 20}}, {9410, 8730, 8120}, 1};
  for (int round = 1; round <= RuxFightPlan::kOver; ++round) {
    // The team is copied before it is rotated, so this round keeps its order while the next gets
    // another first hero: H014 in round 1, H035 in round 2, H012 in round 3, then H014 again.
    RuxTeam& sent = player.formInfos[std::to_string(round)] = team;
    std::ranges::rotate(team.heroes, team.heroes.begin() + 1);
    std::ranges::rotate(team.combats, team.combats.begin() + 1);
    if (round % 4 == 0) sent.win = 0;
    // Only heroes is cut, while combats keeps three values: one hero up to round 10, three in
    // rounds 11 and 12, two after that.
    if (round <= RuxFightPlan::kFristMatchMaxRound) sent.heroes.resize(1);
    if (round > 12) {
      sent.win = -1;
      sent.heroes.pop_back();
    }
  }
  return player;
}

}  // namespace

void ruxfight(Client& client) {
  constexpr const char* kFunction = "RUX";
  // Holds the client by reference, so the client must outlive the callbacks that copy this lambda.
  const auto system = [&client]() -> RuxFightSystem& { return client.get<RuxFightSystem>(); };
  // Created at the start, because the system listens for new days.
  client.startWith<RuxFightSystem>();

  ViewRegistry& views = client.views();
  ViewInfo& main = views.add<RuxFightMainMediator>(kRuxFightMainView, "asset/ui/RuxFightMainView.csb");
  main.unlock = kFunction;
  // Hands go over instead of calling it, because the screen opens only after prepare() has asked
  // for the tournament's state.
  main.tryEnter = [system](Client&, const Value&, std::function<void()> go) { system().prepare(std::move(go)); };
  views.add<RuxFightMainMatchMediator>(kRuxFightMainMatchView, "asset/ui/RuxFightMainMatchView.csb");
  views.add<RuxFightApplyMediator>(kRuxFightApplyView, "asset/ui/RuxFightApplyView.csb");
  views.add<RuxFightFristMediator>(kRuxFightFristView, "asset/ui/RuxFightFristView.csb");
  views.add<RuxFightFinalMediator>(kRuxFightFinalView, "asset/ui/RuxFightFinalView.csb");
  views.add<RuxFightShowMediator>(kRuxFightShowView, "asset/ui/RuxFightShowView.csb");
  views.add<RuxFightTeamMediator>(kRuxFightTeamView, "asset/ui/RuxFightTeamView.csb");
  views.add<RuxFightGuessMediator>(kRuxFightGuessView, "asset/ui/RuxFightGuessView.csb");
  views.add<RuxFightEmbattleMediator>(kRuxFightEmbattleView, "asset/ui/RuxFightEmbattleView.csb");
  views.add<RuxFightNoHeroMediator>(kRuxFightNoHeroView, "asset/ui/RuxFightNoHeroView.csb");
  views.add<RuxFightReportMediator>(kRuxFightReportView, "asset/ui/RuxFightReportView.csb");
  views.add<RuxFightFristPlayInfoMediator>(kRuxFristPlayInfoView, "asset/ui/RuxFristPlayInfoView.csb",
                                           {samplePlayer()});
  views.add<RuxFightFinalPlayInfoMediator>(kRuxFinalPlayInfoView, "asset/ui/RuxFinalPlayInfoView.csb",
                                           {samplePlayer()});
  // The keys below are round numbers as text: one of the first ten rounds and two of the last
  // three.
  const Rewards box = {{RewardType::kItem, "IR_RUX", 35}, {RewardType::kItem, "IR_Gold", 9000}};
  views.add<RuxFightOnekeyMediator>(kRuxFightOnekeyRewardView, "asset/ui/RuxFightOnekeyRewardView.csb",
                                    {{{"2", box}, {"11", box}, {"13", box}}});
  views.add<RuxBattleMediator>(kRuxPlayerView, "asset/ui/BattleMainView.csb", {.point = "M01P04"});

  // The new-day effect is asked for only when there is no red point. Opening passes no data, so
  // the tab stays at its default, kMain.
  client.get<ContestDoors>().add(
      {.id = "ruxfight",
       .order = 3,
       .unlock = kFunction,
       .closeSwitch = "closeTournament",
       .icon = "topBilling",
       .scene = "feixu",
       .hero = "H024",
       .state = [system] { return system().getStateText(); },
       .now = [system] { return system().getNowText(); },
       .reward = [&client] { return client.world().config().constant("RUX_Reward_Show").text(); },
       .desc = "Rux_EnterDesc",
       .hasNew = [system] { return system().hasRedPoint() || system().hasNewOpenEffect(); },
       .open = [system] { system().tryEnter(); }});
}

}  // namespace qel::features
