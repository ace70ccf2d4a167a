/*
 * Keeps the club arena's data and makes its requests. They all go through send(), which replaces
 * the whole `_arena` when an answer brings a `main` part, tells the screens by events and only
 * then runs the caller's callback. A fight leaves its theme, rival and rewards here, where the
 * battle setup, the growth tips, a revenge and the tip about earnings find them later. The rest
 * gives AnyArena what differs in this arena, such as prices, report texts and the way back.
 */
#include "qel/gameplay/club/ClubArenaSystem.h"

#include <utility>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "legs/DateText.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "protocol/arena.h"
#include "protocol/club.h"
#include "qel/base/Events.h"
#include "qel/base/Then.h"
#include "qel/gameplay/club/service/ClubService.h"
#include "qel/gameplay/club/view/ClubViews.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/RewardWords.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

using namespace protocol::club;

ClubArenaSystem::ClubArenaSystem(Client& client) : AnyArena(client, ArenaSystemType::kClubArena) {}

RowOf<"ClubArenaSeason"> ClubArenaSystem::getSeasonConfig() const {
  return world().config().row<"ClubArenaSeason">(_arena.season);
}
const ClubArenaThemeRow& ClubArenaSystem::getThemeConfig(std::string_view themeId) const {
  return world().config().row<ClubArenaThemeRow>(themeId);
}

// Read from the player's synced data, so it works before `_arena` has been loaded.
bool ClubArenaSystem::hasNewBattleReport() const {
  return world().get<PlayerSync>().part("playerClubArena")["hasNewBattleReport"].present();
}

bool ClubArenaSystem::hasClub() const {
  // Either is enough: a club now, or a `league` in the synced data, which still covers a player
  // who has left his club during the week.
  return get<ClubSystem>().getHasJoinClub() || world().get<PlayerSync>().part("playerClubArena").has("league");
}

bool ClubArenaSystem::hasRedPoint() const {
  // No red point where tryEnter() wouldn't lead into the arena.
  if (!SystemKeeper(world()).isUnlock("ClubArena") || !hasClub()) return false;
  // Once the week is decided, the player's data shows that a reward waits, before the club arena's own data has come.
  const Value& own = world().get<PlayerSync>().part("playerClubArena");
  // A place with no `extra` beside it is a reward not yet taken: clubRank 3 without `extra` lights
  // the red point, while clubRank 0 doesn't.
  const bool decided = own["clubRank"].integer() > 0 && !own["extra"].present();
  return decided || _arena.canTakeReward || _arena.canTakeExtraReward || hasNewBattleReport();
}

// `done` runs only after a success. On any other answer the caller hears nothing.
void ClubArenaSystem::send(int opcode, Value params, std::function<void(const Value&)> done) {
  get<ClubService>().send(opcode, std::move(params), bind([this, done = std::move(done)](const Value& answer) {
                            const std::int64_t code = answer["resCode"].integer();
                            // After these codes the main data is loaded anew in place of the
                            // answer, and `done` is dropped.
                            if (code == kRivalMoved || code == kClubArenaOver || code == kNotInClubArena)
                              return requestGetMainInfo();
                            // There is no return here: the answer still goes through the check for
                            // success below.
                            if (code == protocol::arena::kFightForgotten)
                              dispatch(EVT_CLUBARENA_BATTLE_REPORT_OUT_TIME);
                            if (!Service::succeeded(answer)) return;
                            if (answer["data"].has("main")) {
                              _arena = readFields<ClubArena>(answer["data"]["main"]);
                              // Themes without a config row are dropped before the events go out,
                              // so listeners don't meet an id that getThemeConfig() can't look up.
                              std::erase_if(_arena.themes, [this](const ClubArenaThemeRecord& theme) {
                                return !world().config().find<ClubArenaThemeRow>(theme.id);
                              });
                              dispatch(EVT_CLUBARENA_REFRESH);
                              dispatch(EVT_REDPOINT_REFRESH);
                            }
                            // Needs no test for an empty function, because ask() wraps the
                            // caller's callback in one that is never empty.
                            done(answer["data"]);
                          }));
}

void ClubArenaSystem::requestGetMainInfo(Done done) { ask(kArenaMain, {}, then(std::move(done))); }

// The lock is tested before the club, so a player below the unlock reads the reason first. The
// view opens only once the main data has come, and not at all if the request fails.
void ClubArenaSystem::tryEnter() {
  if (const auto open = SystemKeeper(world()).isUnlock("ClubArena"); !open) return showTip(open.tip);
  if (!hasClub()) return push(kClubView);
  requestGetMainInfo([this] { push(kClubArenaView); });
}

std::string ClubArenaSystem::getWhyNot() const {
  if (_arena.takesPart) return {};
  // The club has enough members by now, but had too few on Monday.
  if (_arena.members >= membersForClubArena(world())) return text("ClubArena_NextWeek");
  // Here the club still has too few members. A `derbyFrom` of 0 picks ClubArena_Few, any other
  // time ClubArena_Grows.
  const std::int64_t from = get<ClubSystem>().getClubInfoOj().derbyFrom;
  return text(from ? "ClubArena_Grows" : "ClubArena_Few",
              Value::map({{"num", _arena.members}, {"date", TimeUtil::localDate(dates::kDay, from)}}));
}

void ClubArenaSystem::requestRivals(const std::string& themeId) { ask(kArenaRivals, {.themeId = themeId}); }

void ClubArenaSystem::requestFight(const std::string& themeId, const ClubArenaThemeRecord::Rival& rival) {
  // The callbacks hold copies of both arguments. A revenge passes `_theme` and `_rival`
  // themselves, and an answer may replace `_arena`, so references could change or dangle before
  // the fight comes back.
  withChallengeTime(false, [this, themeId, rival] {
    ask(kArenaFight, {.themeId = themeId, .rid = rival.rid, .place = rival.place},
        [this, themeId, rival](const ClubArenaFought& fought) {
          // Set only once the fight has taken place, so a refused request leaves the former rival
          // for a revenge. It must come before enterBattle(), because battleSetup() finds its row
          // by `_theme`.
          _theme = themeId;
          _rival = rival;
          // Merged and not replaced, so that the rewards of several fights before the next
          // showEarned() all count.
          _earned = RewardSystem::mergeRewards({_earned, fought.rewards.read()});
          enterBattle(fought.fight.read(), ArenaBattleFrom::kArenaChallenge);
        });
  });
}

void ClubArenaSystem::showEarned() {
  // The exchange empties `_earned` in the same step, so a second call shows nothing.
  if (!_earned.empty()) tellGoods(*this, "ClubArena_Earned", std::exchange(_earned, {}));
}

void ClubArenaSystem::requestTakeBox() {
  ask(kArenaTakeBox, {}, [this](const ClubArenaBox& box) { popup(kGetRewardView, {.rewards = box.rewards.read()}); });
}

void ClubArenaSystem::requestSelfRankInfo(std::function<void(const ClubArenaScores&)> done) {
  ask(kArenaSelfScore, {}, std::move(done));
}

void ClubArenaSystem::requestSaveTeam(const std::string& themeId, const std::vector<std::string>& heroes, Done done) {
  ask(kArenaTeam, {.themeId = themeId, .heroes = heroes}, then(std::move(done)));
}

// --- what all arenas share

int ClubArenaSystem::getMaxChallengeTime() const {
  return static_cast<int>(world().config().row<ResetRow>("ClubArena_ChallengeTimes").resetValue());
}

int ClubArenaSystem::getBuyChallengeCost(int times) const { return priceOfClubArenaTry(world(), times).asInt(); }

void ClubArenaSystem::requestBuyChallengeTimes(const ArenaTimesChosen&, Done done) {
  // The request has no parameters, so the chosen number isn't part of it.
  ask(kArenaBuyTimes, {}, then(std::move(done)));
}

void ClubArenaSystem::requestArenaReport(Reports done) {
  ask(kArenaReports, {}, [done = std::move(done)](const ClubArenaReports& all) { done(all.reports.read(), {}); });
}

void ClubArenaSystem::requestReport(const std::string& reportId) {
  ask(kArenaReport, {.reportId = reportId}, [this, reportId](const ClubArenaReplay& replay) {
    // A report's id begins with its theme: "3.17" gives "3". Without a dot, the whole id is taken.
    _theme = reportId.substr(0, reportId.find('.'));
    enterBattle(replay.fight.read(), ArenaBattleFrom::kArenaReport);
  });
}

void ClubArenaSystem::enterBattle(const ArenaFight& fight, ArenaBattleFrom from, Route back) {
  // requestFight() and requestReport() have set `_theme` before they come here. A battle from the
  // guesses hasn't passed through them, so its theme is read from the report: an attacker's stage
  // of 4 gives "4".
  if (from == ArenaBattleFrom::kBattleGuess) _theme = std::to_string(fight.report.attacker.stage);
  AnyArena::enterBattle(fight, from, std::move(back));
}

double ClubArenaSystem::combatIn(std::string_view themeId) const {
  const ClubArenaThemeRecord* theme = _arena.getThemeById(themeId);
  // 0 for a theme that the arena's data doesn't hold, as before the first load.
  return theme ? theme->combat : 0;
}

std::string ClubArenaSystem::getHeadImg() const { return world().get<Player>().getHeadId(); }

std::string ClubArenaSystem::reportText(const ArenaReport& report, bool attacked) const {
  const ArenaReport::Side& rival = attacked ? report.defender : report.attacker;
  // `report.won` speaks for the attacker. If it is false, the player has lost as the attacker
  // (false == true) but won as the defender (false == false).
  const bool won = report.won == attacked;
  const auto part = [&](const char* format) { return TimeUtil::localDate(format, report.time); };
  const std::string when =
      text("Club_Arena_Club_Report_Show_Time1",
           Value::map({{"month", part("%m")}, {"day", part("%d")}, {"hour", part("%H")}, {"min", part("%M")}}));
  return text(attacked ? "Club_Arena_Report_Attack_Text" : "Club_Arena_Report_Defend_Text") + ", " + when + ". " +
         text(getThemeConfig(std::to_string(rival.stage)).name) + ", " +
         (rival.club.empty() ? text("Club_Task_UI3") : rival.club) + ". " +
         text(attacked ? (won ? "ClubArenaTheme_BattleReport03" : "ClubArenaTheme_BattleReport04")
                       : (won ? "ClubArenaTheme_BattleReport01" : "ClubArenaTheme_BattleReport02"));
}

std::vector<GrowthTip> ClubArenaSystem::growthTips() const {
  // The way leads to the team of `_theme`, the theme of the last fight.
  return {{.icon = "heroes", .name = "ClubArena_Team", .way = Route::to(kClubArenaTeamView, {_theme})}};
}

// Relies on `_theme` naming a theme, so a fight or a report must have set it first.
const Value& ClubArenaSystem::battleSetup() const { return world().config().row<"ClubArenaTheme">(_theme); }

Route ClubArenaSystem::wayBack(bool toReports) const {
  return Route::to(kClubArenaView, {.pushReportView = toReports});
}

}  // namespace qel
