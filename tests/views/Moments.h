/*
 * Brings a test client into the state that a screen needs, mostly by setting up the server or
 * sending the requests a player would cause, and then opens the screen. The helpers are gathered
 * in a table by view name, which find searches. A caller runs come to get there and, if it is set,
 * leave when done with the screen. Time passes only through run, so the helpers call it wherever
 * an answer or a popup has to arrive before the next step.
 */
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "config/ConfigReader.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/arena/controller/ArenaSystem.h"
#include "qel/gameplay/arena/keys.h"
#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"
#include "qel/gameplay/ladder/controller/LadderController.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"
#include "qel/gameplay/luckybag/api.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"
#include "qel/gameplay/ruxfight/api.h"
#include "server/features/ruxfight/RuxFightHouse.h"
#include "support/TestClient.h"

/// Some screens belong to a moment and are empty at any other: how somebody far into the game gets there.
namespace qel::moments {

// An entry such as {signUp} sets come alone and leaves the other function empty. Test it before
// the call, because calling an empty std::function throws.
struct Moment {
  std::function<void(TestClient&)> come;
  // What would go on behind the next screens.
  std::function<void(TestClient&)> leave = {};
};

// --- Top Billing

/// Her evening at this second of the day, and the page that it shows.
inline void evening(TestClient& ann, std::int64_t second, RuxViewType tab = RuxViewType::kMain, bool listed = true) {
  // The order counts: the evening is drawn first, then she applies, then the clock moves. The
  // client asks for the data only after that, and gets a run to receive it before the view opens.
  auto& house = ann.server().get<RuxFightHouse>();
  house.drawAnew(ann.player());
  if (listed) house.apply(ann.player());
  house.moveTo(ann.player(), second);
  ann.client().get<RuxFightSystem>().requestData(Service::Waiting::Hidden);
  ann.run(1).open(kRuxFightMainView, {tab}).run(1);
}
inline const RuxFightPlan& plan(TestClient& ann) { return ann.server().get<RuxFightHouse>().plan(); }
// The same second as in listed below; the two differ only in whether she has applied.
inline void signUp(TestClient& ann) { evening(ann, plan(ann).betsBegin, RuxViewType::kMain, false); }
inline void listed(TestClient& ann) { evening(ann, plan(ann).betsBegin); }
inline void results(TestClient& ann) { evening(ann, plan(ann).timesOf(5).startTime, RuxViewType::kReport); }
inline void ownFights(TestClient& ann) { evening(ann, plan(ann).timesOf(5).startTime, RuxViewType::kMyMatch); }
inline void finals(TestClient& ann) { evening(ann, plan(ann).timesOf(RuxFightPlan::kLastRound).startTime); }
inline void winners(TestClient& ann) { evening(ann, plan(ann).timesOf(RuxFightPlan::kLastRound).endTime); }

inline void tooFewHeroes(TestClient& ann) {
  ConfigReader& config = ann.client().world().config();
  // Kept so that the limit can be put back. The view opens and runs while the raised limit holds,
  // and later screens find the old one again.
  const Value least = config.constant("RUX_ApplyLimit");
  constexpr int kMore = 5;
  config.setField("ConfigValue", "RUX_ApplyLimit", "content", kMore);
  ann.open(kRuxFightNoHeroView).run(1);
  config.setField("ConfigValue", "RUX_ApplyLimit", "content", least);
}

// --- the Ladder

inline void match(TestClient& ann, std::string_view until) {
  ann.open("RTPvpEntranceView").client().get<LadderMatchSystem>().requestMatch();
  auto& match = ann.client().get<LadderController>();
  constexpr int kPatience = 300;
  // Waits at most 300 * 0.5 = 150 and then returns without a word, so the caller has to check
  // which view it got. If the goal is "ladderBanpick" itself, the loop ends before anything is
  // picked.
  for (int i = 0; i < kPatience && ann.viewName() != until; ++i) {
    ann.run(0.5);
    if (ann.viewName() != "ladderBanpick" || match.choice().left == 0) continue;
    const std::vector<std::string>& heroes = match.choice().heroes;
    // The index moves on with each round, so one hero that can't be taken doesn't block the
    // choice: with 5 heroes, round 7 tries number 2 and round 8 number 3.
    match.pick(heroes[static_cast<std::size_t>(i) % heroes.size()]);
  }
}
// The lambda keeps the bare pointer, so the name must outlive the Moment, as a literal does.
inline Moment ofMatch(const char* view) {
  return {[view](TestClient& ann) { match(ann, view); },
          [](TestClient& ann) {
            ann.client().get<RTPVPController>().leave();
            ann.run(1);
          }};
}

// --- others

inline void fought(TestClient& ann) {
  ann.open(kArenaView).run(1);
  ann.client().scene().popups().closeAllPopups();
  auto& arena = ann.client().get<ArenaSystem>();
  // Without a rival there is no fight, and the report opens all the same.
  if (!arena.getData().rivals.empty()) arena.requestArenaWipe(arena.getData().rivals.front());
  ann.run(2).client().scene().popups().closeAllPopups();
  ann.run(1).open(kArenaReportView);
}

/// Within the Moth Map, with its company and pockets.
inline Moment onTheMothMap(const char* view) {
  return {[view](TestClient& ann) {
    ann.client().get<MythSystem>().requestEnter();
    ann.run(1).open(view);
  }};
}

/// What a sweep brings, for somebody who knows already that Wexlo is in town.
inline void swept(TestClient& ann) {
  // The tip comes first and is closed again, so that it doesn't lie over the sweep.
  ann.client().get<LuckBagSystem>().showTip();
  ann.run(1).client().scene().popups().closeAllPopups();
  ann.run(1).open("mainStageWipeView").run(3);
}

/// Ten cards on the table, once everybody among them has come in.
inline void called(TestClient& ann) {
  ann.open("recruitHeroDiamondResultView").run(3);
  constexpr int kMost = 10;
  // Each round takes 3 + 3 = 6, so ten heroes need 60 at most. It ends early as soon as another
  // view is in front.
  for (int i = 0; i < kMost && ann.viewName() == "recruitShowHeroView"; ++i) ann.run(3).tap("btn_ok").run(3);
}

/// Null for a screen that can be opened at any time.
inline const Moment* find(std::string_view view) {
  // Built once, at the first call, and kept until the program ends, so the pointers handed out
  // stay valid. std::less<> allows a search by string_view without making a string.
  static const std::map<std::string, Moment, std::less<>> kMoments{
      {"RuxFightMainMatchView", {signUp}},
      {"RuxFightApplyView", {listed}},
      {"RuxFightFristView", {results}},
      {"RuxFightFinalView", {finals}},
      {"RuxFightShowView", {winners}},
      {"RuxFightTeamView", {ownFights}},
      {"RuxFightGuessView", {[](TestClient& ann) { signUp(ann), ann.open(kRuxFightGuessView); }}},
      {"RuxFightEmbattleView", {[](TestClient& ann) { listed(ann), ann.open(kRuxFightEmbattleView); }}},
      {"RuxFightReportView", {[](TestClient& ann) { winners(ann), ann.open(kRuxFightReportView); }}},
      {"RuxFightNoHeroView", {tooFewHeroes}},
      {"ladderBanpick", ofMatch("ladderBanpick")},
      {"ladderLoading", ofMatch("ladderLoading")},
      {"ladderEmbattle", ofMatch("ladderEmbattle")},
      {"FriendPvpView", {[](TestClient& ann) { ann.client().get<FriendPvpSystem>().tryEnter(), ann.run(1); }}},
      {"ArenaReportView", {fought}},
      {"mainStageWipeView", {swept}},
      {"mythBagView", onTheMothMap("mythBagView")},
      {"mythEmbattleView", onTheMothMap("mythEmbattleView")},
      {"recruitHeroDiamondResultView", {called}},
  };
  const auto found = kMoments.find(view);
  return found == kMoments.end() ? nullptr : &found->second;
}

}  // namespace qel::moments
