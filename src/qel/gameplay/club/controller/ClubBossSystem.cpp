/*
 * Runs the fight against the club's boss: it keeps the boss's state, decides whether the player
 * may open the screen or fight, and sends the requests. An answer to requestEnter() loads _boss
 * anew through initSync(), while synced player data and health pushes update it in place, and
 * listeners are told by events afterwards. A fight goes from requestBeginFight() through
 * enterBattle() to showResult(), which asks for the boss again because the fight may have changed
 * him.
 */
#include "qel/gameplay/club/controller/ClubBossSystem.h"

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/battle/view/LeaveQuestion.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/club/service/ClubService.h"
#include "qel/gameplay/club/view/ClubViews.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/RewardWords.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/team/api.h"
#include "qel/utils/Audio.h"

namespace qel {

using namespace protocol::club;

ClubBossSystem::ClubBossSystem(Client& client)
    : Actor(client),
      _rules(client.world()),
      _fight(client, {.name = "ClubBossResult",
                      .finish = ServerFight::by<ClubService>(client, kEndFight),
                      .late =
                          [this](const ServerFight::Verdict& verdict) {
                            // The point id comes back in verdict.params, where enterBattle() put
                            // it with writeFields(OfPoint{id}). The leave callback does nothing
                            // here, unlike the one that enterBattle() passes.
                            showResult(verdict.params["pointId"].text(), readFields<ClubBossFight>(verdict.data),
                                       [] {});
                          },
                      .kind = SettingBattleTypes::kClubBoss}) {
  // The new state must be in _boss before the event goes out, because lookForFirst below listens
  // to the same event and checks hasChallengePoint().
  keep(world().get<PlayerSync>().onChange("playerClub.clubBossInfo", [this](const Value& info) {
    _boss.sync(info);
    dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
  }));
  get<ClubService>().onPush(kPushBossPoint, [this](const ClubBossNow& boss) {
    // Only a change of health of the boss already known is applied directly. With "p3" as the
    // current point, a push of "p3" at 40 updates the percentage, while "p3" at 0 or "p4" at 90
    // means another boss is due, so the whole state is requested.
    if (boss.id == _boss.currPoint.id && boss.hpPct > 0) return refreshCurHpPct(boss.id, boss.hpPct);
    requestBossIfAny();
  });
  mapEvent<None>(EVT_CLUB_ENTER_SUCC, [this](const None&) {
    // The boss known so far belongs to the club that the player was in before.
    _boss.initSync({});
    // Nothing is sent if the new club's level is too low. The cleared state then makes
    // hasChallengePoint() false, which lets lookForFirst below ask again later.
    requestBossIfAny();
  });
  // The club's level may have become known or have risen, so there may be a first boss now.
  const auto lookForFirst = [this](const auto&) {
    // The check keeps these frequent events from causing a request each time once a boss is known.
    // The answer dispatches EVT_CLUBBOSS_GETDATA_SUCC, which isn't one of the three events below,
    // so a club without a boss doesn't cause an endless round of requests.
    if (!hasChallengePoint()) requestBossIfAny();
  };
  mapEvent(EVT_CLUBDONATE_SUCC, lookForFirst);
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, lookForFirst);
  mapEvent(EVT_CLUB_GROWTH, lookForFirst);
  // The new data may have brought rewards to take.
  mapEvent(EVT_CLUBBOSS_GETDATA_SUCC, [this](const auto&) { dispatch(EVT_REDPOINT_REFRESH); });
}

void ClubBossSystem::requestBossIfAny() {
  if (SystemKeeper(world()).isUnlock("ClubStage_System") && getLevelOpenSta())
    requestEnter({}, Service::Waiting::Hidden);
}

std::string ClubBossSystem::filled(std::string wording, int with) {
  // Only the first "%s" is replaced, so "Level %s" with 5 becomes "Level 5". A wording without
  // "%s" comes back unchanged.
  if (const std::size_t at = wording.find("%s"); at != std::string::npos) wording.replace(at, 2, std::to_string(with));
  return wording;
}

// --- whether the player may visit and fight the boss

bool ClubBossSystem::getLevelOpenSta() const { return get<ClubSystem>().hasClubBoss(); }

bool ClubBossSystem::getOverTimeSta() const {
  const ClubInfo& info = get<ClubSystem>().getClubInfoOj();
  return _rules.isWaitOver(info.lastJoinTime, info.joinedClubCount);
}

bool ClubBossSystem::isUiLock() const {
  // These are the same three conditions that tryEnter() checks one by one to choose a tip. A
  // change to one place needs the same change in the other.
  return SystemKeeper(world()).isUnlock("ClubStage_System") && getLevelOpenSta() && getOverTimeSta();
}

std::string ClubBossSystem::getRealShowTimeStr(std::string_view clock) const {
  return world().get<TimeUtil>().localClock(clock) + ":00";
}

// Plays the error sound and shows the tip itself, so callers just return on false. For a silent
// check, such as for a red point, getChallengeOpenState() reads the same window.
bool ClubBossSystem::getTimeOpenSta() const {
  const ClubBossRules::Window window = _rules.getWindow();
  if (window.open) return true;
  get<Audio>().play("Se_Ty_Error");
  const Value& hours = world().config().constant("ClubBossOpenTime");
  // With window.day set, the tip names the opening and closing times on the player's clock.
  // Otherwise a text without times is shown.
  showTip(window.day ? text("Club_Boss_UI51", Value::map({{"time1", getRealShowTimeStr(hours.at(0).view())},
                                                          {"time2", getRealShowTimeStr(hours.at(1).view())}}))
                     : text("Club_Boss_UI50"));
  return false;
}

void ClubBossSystem::tryEnter() {
  // The first condition that fails chooses the tip, so the player hears of the locked function
  // before the club's level, and of the level before the wait.
  if (const auto open = SystemKeeper(world()).isUnlock("ClubStage_System"); !open) return showTip(open.tip);
  if (!getLevelOpenSta()) return showTip(filled(text("Club_Boss_UI52"), _rules.getOpenLevel()));
  if (!getOverTimeSta()) return showTip(text("Club_Boss_UI54"));
  // The screen is pushed from the callback, after requestEnter() has stored the answer in _boss,
  // so it opens with current data. If the request doesn't succeed, it stays closed.
  requestEnter([this] {
    push(kClubBossView);
    dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
  });
}

bool ClubBossSystem::isVisibleCondition() const {
  // The comparison holds only while no fight of today has been used: with 2 daily fights, 2 left
  // gives true and 1 left gives false. A redPointHide other than 0 turns the result off.
  return openCondition() && _boss.redPointHide == 0 && _rules.getDailyTimes() <= getChallengeTimes() &&
         get<ClubSystem>().getHasJoinClub() && hasChallengePoint();
}

bool ClubBossSystem::isCanEmbattle() const {
  const std::vector<Team::Places>& waves = world().get<TeamBook>().activeTeam(TeamType::kClubBoss).getWaves();
  // Only the first wave counts, and it must be empty for a true result. The check for no waves
  // comes first because front() on an empty vector is undefined.
  return waves.empty() || waves.front().empty();
}

// --- requests

void ClubBossSystem::requestEnter(Done done, Service::Waiting waiting) {
  // A player who was removed from the club during his fight has already been told.
  if (!get<ClubSystem>().getHasJoinClub()) return;
  const auto take = [this, done = std::move(done)](const Written<ClubBoss>& boss) {
    // The state is replaced before the event and before done(), since both the listeners and the
    // callback may read getClubBoss().
    _boss.initSync(boss.value);
    dispatch(EVT_CLUBBOSS_GETDATA_SUCC);
    if (done) done();
  };
  get<ClubService>().ask(kBossEnter, {}, bind(take), {}, waiting);
}

void ClubBossSystem::refreshCurHpPct(const std::string& pointId, int hpPct) {
  // A percentage for any point but the current one is dropped, and an unchanged one causes no
  // event, so callers may pass on whatever they receive.
  if (pointId.empty() || pointId != _boss.currPoint.id || _boss.currPoint.hpPct == hpPct) return;
  // The percentage is held in two places, which have to stay equal.
  _boss.currPoint.hpPct = _boss.pkInfo.selfPkInfo.hpPct = hpPct;
  dispatch(EVT_CLUBBOSS_GETDATA_SUCC, {"hp"});
}

void ClubBossSystem::requestPointInfo(const std::string& pointId, std::function<void(const BossDamageRanking&)> done) {
  const auto take = [this, pointId, done = std::move(done)](const BossDamageRanking& hitters) {
    // A missing percentage counts as 0, so a point that isn't among the passed ones is then
    // treated as defeated. In that case done waits for the answer to requestEnter(), and hitters
    // is copied because the reference wouldn't outlive this callback.
    const int hpPct = hitters.hpPct.value_or(0);
    // Others have defeated the boss in the meantime, so the next boss is asked for.
    if (hpPct <= 0 && !_boss.passedPoints.contains(pointId)) return requestEnter([done, hitters] { done(hitters); });
    refreshCurHpPct(pointId, hpPct);
    done(hitters);
  };
  get<ClubService>().ask(kBossPointInfo, {.pointId = pointId}, bind(take));
}

void ClubBossSystem::showRewards(const TakenRewards& got) {
  popup(kGetRewardView, {.rewards = got.rewards.read()});
  dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
}

void ClubBossSystem::requestTakePassReward(const std::string& pointId) {
  get<ClubService>().ask(kTakePassReward, {.pointId = pointId},
                         bind([this](const TakenRewards& got) { showRewards(got); }));
}

void ClubBossSystem::requestPointProgressReward(const std::string& pointId, int index) {
  get<ClubService>().ask(kTakeProgressReward, {.pointId = pointId, .index = index},
                         bind([this](const TakenRewards& got) { showRewards(got); }));
}

void ClubBossSystem::requestOneKeyTakeReward(Done done) {
  get<ClubService>().ask(kTakeAllRewards, {}, bind([this, done = std::move(done)](const AllRewards& got) {
                           // The callback is called unchecked and must be set, unlike the one of
                           // requestEnter(). It runs before the popup opens, and an answer without
                           // a reward opens no popup.
                           done();
                           if (got.reward) popup(kGetRewardView, {.rewards = got.reward->read()});
                           dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
                         }));
}

void ClubBossSystem::requestAddLikeNum(const std::string& rid, const std::string& clubId, Done done) {
  get<ClubService>().ask(kAddLike, {.rid = rid, .clubId = clubId},
                         bind([this, done = std::move(done)](const TakenRewards& got) {
                           tellGoods(*this, "Club_Pleased", got.rewards.read());
                           done();
                         }));
}

// --- fights

void ClubBossSystem::requestBeginFight(const std::string& pointId) {
  // The hours are checked first, so outside them the player gets the tip before mayBegin() is
  // consulted.
  if (!getTimeOpenSta() || !_fight.mayBegin()) return;
  // The raw answer is needed here because two refusals have their own reaction: a defeated boss
  // leads to a request for the next one, and a team error to an event. Any other code is ignored
  // here.
  get<ClubService>().send(kBeginFight, {.pointId = pointId}, bind([this](const Value& answer) {
                            const std::int64_t code = answer["resCode"].integer();
                            if (code == GS_SUCCESS) return enterBattle(answer["data"]);
                            if (code == GS_ClubBossKilled) showAlreadyDefeated();
                            if (code == GS_CLUBBOSS_TEAM_ERROR) dispatch(EVT_CLUBBOSS_OPEN_BATTLETEAM_SUCC);
                          }));
}

/// Tells the player that others have just defeated the boss, and asks the server for the next one.
void ClubBossSystem::showAlreadyDefeated() {
  showTip(text("Club_Boss_UI57"));
  requestEnter();
}

void ClubBossSystem::enterBattle(const Value& battle) {
  // The point comes from the server's answer. The same id then selects the row of the rules, the
  // way back and the parameters of the result.
  const std::string id = battle["stageId"].text();
  const auto row = _rules.getPoint(id);
  BattlePlay screen = _fight.screen(row["StageBattleConfig"].view(), row["Background"].view());
  screen.options.title = text(row["EnemyName"].view());
  screen.back = Route::to(kClubBossView, {id});
  screen.leaving = askBeforeLeaving(*this, text("ClubBoss_Leave"));
  screen.options.chain = get<EventPointsSystem>().beginCombo(battle["comboArt"]);
  _fight.play({.screen = std::move(screen),
               .setup = clubBossBattle(world(), battle, battle["playerData"]),
               .battle = battle,
               .params = writeFields(OfPoint{id}),
               .done = [this, id](const Value& data, auto leave) {
                 showResult(id, readFields<ClubBossFight>(data), [this, leave = std::move(leave)] {
                   // The records are read from the session only when the result's popup calls
                   // this. The actual leave goes along to checkComboEvent() instead of being
                   // called here.
                   get<EventPointsSystem>().checkComboEvent(_fight.session()->records(), leave);
                 });
               }});
}

void ClubBossSystem::showResult(const std::string& pointId, const ClubBossFight& fight, Done leave) {
  // killedByOther wins over battleExpired. Without either, lost stays null and the player has won.
  // An expired value of 0 gives "Club_Boss_UI70" and any other value "Club_Boss_UI71".
  const char* lost = fight.killedByOther        ? "Club_Boss_UI57"
                     : !fight.battleExpired     ? nullptr
                     : fight.battleExpired == 0 ? "Club_Boss_UI70"
                                                : "Club_Boss_UI71";
  if (!lost)
    popup(kClubBossBattleWinView, {.fight = fight, .pointId = pointId, .closed = leave});
  else
    popup(kAlertView, {.title = text("Common_Notice"), .content = text(lost), .sureBtn = true},
          [this, leave, gone = fight.battleExpired.value_or(0) != 0](const AlertAnswer&) {
            // Only a battleExpired other than 0 leaves the battle directly. If others killed the
            // boss and battleExpired is missing, value_or(0) makes gone false and the normal
            // leave() runs.
            gone ? leaveBattle(client()) : leave();
          });
  requestEnter({}, Service::Waiting::Hidden);
  dispatch(EVT_CLUB_PUSHREDPOINT_SUCC);
}

void ClubBossSystem::requestOneKeyClubBossFight(const std::string& pointId) {
  if (!getTimeOpenSta()) return;
  get<ClubService>().send(
      kQuickFight, {.pointId = pointId}, bind([this, pointId](const Value& answer) {
        const std::int64_t code = answer["resCode"].integer();
        // A team error returns at once, without a new request for the boss. A success shows its
        // popup and goes on to the request at the end, as does any unknown code.
        if (code == GS_CLUBBOSS_TEAM_ERROR) return dispatch(EVT_CLUBBOSS_OPEN_BATTLETEAM_SUCC);
        if (code == GS_SUCCESS)
          popup(kClubBossOneKeyFightResultView,
                {.fight = readFields<ClubBossFight>(answer["data"]), .pointId = pointId, .closed = {}});
        // showAlreadyDefeated() asks for the boss itself, so returning here avoids a second
        // request.
        if (code == GS_ClubBossKilled) return showAlreadyDefeated();
        requestEnter({}, Service::Waiting::Hidden);
      }));
}

}  // namespace qel
