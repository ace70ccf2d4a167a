/*
 * Turns what the World Stage's screens ask for into server requests and keeps the last answer in
 * `_data`, while the rules for season, tries and prizes are asked of `_arena`. Requests go through
 * request(), which hands a successful answer to a callback. The callbacks first store what
 * changed, then dispatch an event or show a tip, and then run the caller's `done`, so `done`
 * already sees the new state. Word of new reports and lost places comes in through two listeners
 * set up in the constructor.
 */
#include "qel/gameplay/crossarena/controller/CrossArenaSystem.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "protocol/arena.h"
#include "qel/base/Events.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/crossarena/service/CrossArenaService.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/launch/login/LoginSystem.h"

namespace qel {

using namespace protocol::crossarena;

namespace {

/// The server's number in a role id: 1 for "12_1" and "n12_1", 0 for an empty id.
int serverOf(std::string_view rid) { return static_cast<int>(parseNumber(rid.substr(rid.find('_') + 1)).value_or(0)); }

}  // namespace

std::string townOf(Client& client, std::string_view rid) {
  // The own server is needed as well, because a town without a known name is told by its distance
  // from it.
  const int server = serverOf(rid), own = serverOf(client.world().get<Player>().getRid());
  // An empty role id has no town.
  if (server == 0) return {};
  // An empty name means that the login system doesn't know the server. The text is then chosen by
  // the difference: for a player on server 3, server 5 gives "CrossArena_Town_2" and server 1
  // gives "CrossArena_Town_-2".
  const std::string known = client.get<LoginSystem>().getSecNameById(server);
  return known.empty() ? client.world().strings().get("CrossArena_Town_" + std::to_string(server - own)) : known;
}

CrossArenaSystem::CrossArenaSystem(Client& client)
    : AnyArena(client, ArenaSystemType::kCrossArena), _arena(client.world()) {
  auto& service = get<CrossArenaService>();
  // Both listeners capture `this` and work without any screen being open, so attacks are noticed
  // from the moment this object exists.
  service.listenNewReport([this](const Nothing&) { dispatch(EVT_REDPOINT_REFRESH); });
  service.listenRankChange([this](const NewPlace& place) { onRankChange(place.stage, place.rankInStage); });
}

void CrossArenaSystem::onRankChange(int stage, int rankInStage) {
  ArenaReport::Side& own = _data.own;
  // Has to be worked out before `own` is overwritten below. A higher stage is better, but a lower
  // rank is: from stage 3, rank 10 to stage 3, rank 12 is a fall, and so is any move to stage 2.
  // An unchanged place is none.
  const bool fell = stage < own.stage || (stage == own.stage && rankInStage > own.rank);
  own.stage = stage;
  own.rank = rankInStage;
  // Sent even if the player kept his place, so that screens can update; `fell` only decides about
  // the tip.
  dispatch(EVT_CROSSARENA_RANKCHANGE, {fell});
}

// Template arguments are deduced from `ask` alone. std::type_identity_t keeps the other two
// parameters out of the deduction, which lets callers pass `{}` and plain lambdas.
template <class Params, class Reply>
void CrossArenaSystem::request(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params,
                               std::type_identity_t<std::function<void(const Reply&)>> taken) {
  const auto answered = [this, taken = std::move(taken)](const Value& answer) {
    const std::int64_t code = answer["resCode"].integer();
    // With these two codes `taken` is not called, and so neither is the `done` inside it. The
    // caller's action is dropped and the reload brings the screens up to date through setData().
    if (code == protocol::arena::kRivalsChanged || code == protocol::arena::kArenaChanged) {
      // Popups and screens above the main screen close.
      dispatch(EVT_ARENA_REFRESHARENABYERROR);
      return requestCrossArenaData();
    }
    // After any other failure nothing is stored and no callback runs. `taken` may be empty, so it
    // is tested before the call.
    if (Service::succeeded(answer) && taken) taken(readFields<Reply>(answer["data"]));
  };
  get<CrossArenaService>().send(ask, params, bind(answered));
}

// Replaces the whole of `_data`, so references into the old rivals or ranking must not be kept
// across a request. The event comes after the assignment, because its listeners read getData().
void CrossArenaSystem::setData(const CrossArenaNow& now) {
  _data = now;
  dispatch(EVT_CROSSARENA_REFRESHDATA_SUCC);
}

bool CrossArenaSystem::hasRedPoint() const {
  if (!SystemKeeper(world()).isUnlock("CrossArena")) return false;
  // Before the first visit all fights of today are left, so there is a red point.
  if (!_arena.data().has("season")) return true;
  // A day counts as fresh while no try is used: with a maximum of 5, having 5 left gives a red
  // point and 4 doesn't. Outside the fights unused tries don't matter, but a defeat or a waiting
  // prize still does.
  const bool fresh = _arena.getSeasonStatus() == CrossArenaState::kChallenge &&
                     _arena.getChallengeTimes() >= _arena.getMaxChallengeTimes();
  return fresh || _arena.data().has("beaten") || _arena.haveRewardRedPoint();
}

/// Whether the season is still being prepared. Then a tip tells when the fights begin.
bool CrossArenaSystem::isPreparing() {
  if (_arena.getSeasonStatus() != CrossArenaState::kPrepare) return false;
  showTip(text("CrossArena_Tips_5", Value::map({{"time", getStartTimeStr()}})));
  return true;
}

// The earliest moment from `time` on at which fights can take place, as far as the current season
// tells.
std::int64_t CrossArenaSystem::getNextFights(std::int64_t time) const {
  const ArenaSeason season = _arena.getSeason();
  // The preparation of the next season is taken to be as long as this one's was.
  const std::int64_t next = season.ends + CrossArena::startOf(world(), season) - season.begins;
  // Before the rest `time` itself is returned, even during the preparation. From the rest on it is
  // moved to `next`, unless it is later already.
  return time < season.rests ? time : std::max(time, next);
}

std::string CrossArenaSystem::getStartTimeStr() const {
  return TimeUtil::localDate("%H:%M", CrossArena::startOf(world(), _arena.getSeason()));
}

// The checks run from the local ones to the request, and the first that fails ends the attempt.
// The closing switch does so without a tip, while a locked system and a season in preparation
// explain themselves.
void CrossArenaSystem::tryEnter(ShowCrossArena data) {
  if (world().get<GameConfigs>().has("closeCrossArena")) return;
  if (const auto unlock = SystemKeeper(world()).isUnlock("CrossArena"); !unlock) return showTip(unlock.tip);
  if (!mayFight(client())) return;
  if (isPreparing()) return;
  // The screen is pushed from the callback, so it opens with loaded data. If the request fails, it
  // doesn't open.
  requestCrossArenaData([this, data] {
    // On the first visit the client has learned only now which season it is.
    if (!isPreparing()) push(kCrossArenaView, data);
  });
}

// `done` runs after setData(), which means after the listeners of the refresh event. It is skipped
// if the request fails.
void CrossArenaSystem::requestCrossArenaData(Done done) {
  request(kCrossArenaData, {}, [this, done = std::move(done)](const CrossArenaNow& now) {
    setData(now);
    if (done) done();
  });
}

void CrossArenaSystem::requestRefreshRivals() {
  request(kRefreshRivals, {}, [this](const CrossArenaNow& now) { setData(now); });
}

// --- fights

void CrossArenaSystem::fight(const ChallengedRival& rival, ArenaBattleFrom from) {
  // The request is sent from the callback given to withChallengeTime(), not directly. `rival` and
  // `from` are captured by value because the answer arrives after this method has returned.
  withChallengeTime(false, [this, rival, from] {
    request(kEnterBattle, rival, [this, from](const CrossArenaAfterFight& now) {
      // The new standing is stored first, so whoever handles the event or returns from the battle
      // finds the ranking as it is after the fight.
      setData(now);
      dispatch(EVT_ARENA_CHALLANGE, {.battleReport = writeFields(now.fight.report)});
      enterBattle(now.fight, from);
    });
  });
}

void CrossArenaSystem::requestEnterBattle(const ArenaReport::Side& rival) {
  // A challenge names the rival and the rank at which the player saw him, and leaves the report
  // empty. A revenge does the reverse, and both share the same request.
  fight({.rivalId = rival.rid, .rivalRank = rival.rank, .reportId = {}}, ArenaBattleFrom::kArenaChallenge);
}

void CrossArenaSystem::requestArenaRevenge(const std::string& reportId, ArenaBattleFrom from) {
  fight({.rivalId = {}, .rivalRank = {}, .reportId = reportId}, from);
}

void CrossArenaSystem::requestBuyChallengeTimes(const ArenaTimesChosen&, Done done) {
  // The chosen number isn't sent, as this request has no parameters.
  request(kBuyChallengeTimes, {}, [this, done = std::move(done)](const Nothing&) {
    dispatch(EVT_ARENA_BUYCHALLANGETIME);
    if (done) done();
  });
}

// --- rewards

std::function<void(const Given&)> CrossArenaSystem::rewardHandler(Done done) {
  // Shared by the requests for prizes. `done` runs before the popup is opened, so the screen below
  // is updated first and the popup ends up above whatever `done` shows.
  return [this, done = std::move(done)](const Given& given) {
    dispatch(EVT_REDPOINT_REFRESH);
    if (done) done();
    popup(kGetRewardView, {.rewards = given.rewards.read()});
  };
}

void CrossArenaSystem::requestScoreReward(int score, Done done) {
  // 0 is free to mean "all" and goes out as a request of its own, without a score.
  if (score == 0) return request(kAllScoreRewards, {}, rewardHandler(std::move(done)));
  request(kScoreReward, {score}, rewardHandler(std::move(done)));
}

void CrossArenaSystem::requestRankReward(int stage, Done done) {
  if (stage == 0) return request(kAllRankRewards, {}, rewardHandler(std::move(done)));
  request(kRankReward, {stage}, rewardHandler(std::move(done)));
}

void CrossArenaSystem::requestServerReward(Done done) { request(kServerReward, {}, rewardHandler(std::move(done))); }

void CrossArenaSystem::requestBoost(const std::string& cheeredId, Done done) {
  // No event is dispatched for the new popularity, so a screen that shows it has to update itself
  // in `done`.
  request(kBoost, {cheeredId}, [this, done = std::move(done)](const Cheered& cheered) {
    _data.popularity = cheered.popularity;
    // The tip names the amount of the first reward only, so the answer to a cheer has to contain
    // one.
    showTip(text("CrossArena_Tips_1",
                 Value::map({{"num1", world().config().constant("CrossArena_BoostCount")},
                             {"num2", GameStyle::amountText(cheered.rewards.value.at(0)["amount"].integer())}})));
    if (done) done();
  });
}

// Gathers the score and grade prizes that are reached but not yet taken, and merges their contents
// into one list. The prize that requestServerReward() takes is not part of it.
Rewards CrossArenaSystem::claimableRewards() const {
  std::vector<Rewards> all;
  for (const std::vector<CrossArenaPrize>& prizes : {_arena.getListRewardIntegral(), _arena.getListRewardLevel()})
    for (const CrossArenaPrize& prize : prizes)
      if (prize.state == CrossArenaRewardState::kRewardTrue)
        all.push_back(RewardSystem(world()).getContent(prize.reward));
  return RewardSystem::mergeRewards(all);
}

// --- reports

void CrossArenaSystem::requestArenaReport(Reports done) {
  // Unlike the other callbacks, `done` is called without a test, so it must not be empty.
  request(kReports, {}, [this, done = std::move(done)](const ArenaReportLists& lists) {
    dispatch(EVT_REDPOINT_REFRESH);
    done(lists.own, lists.great);
  });
}

void CrossArenaSystem::requestReport(const std::string& reportId) {
  request(kReportData, {reportId}, [this](const protocol::arena::ShownFight& shown) {
    enterBattle(shown.fight.read(), ArenaBattleFrom::kArenaReport);
  });
}

// --- texts about the players of a fight

std::string CrossArenaSystem::nameOf(const ArenaReport::Side& side) const {
  return text("CrossArena_Name", Value::map({{"name", side.nickname}, {"town", getTownName(side.rid)}}));
}

// `before` picks stage and rank from the same moment, since a rank means something only within its
// grade. Stage 0 stands for no grade and gets the text for "none".
std::string CrossArenaSystem::standingText(const ArenaReport::Side& side, bool before) const {
  const int stage = before ? side.stageBefore : side.stage;
  if (stage == 0) return text("Common_None");
  return text("CrossArena_Standing",
              Value::map({{"grade", _arena.grades().getName(stage)}, {"rank", before ? side.before : side.rank}}));
}

// Also names the grade after a descent; it is empty only if the grade stayed the same.
std::string CrossArenaSystem::newGrade(const ArenaReport::Side& side) const {
  return side.stage == side.stageBefore ? std::string() : _arena.grades().getName(side.stage);
}

std::string CrossArenaSystem::gradeText(const ArenaReport::Side& side) const {
  // Without a grade this is empty, where standingText() gives a word.
  if (side.stage == 0) return {};
  return text("CrossArena_About", Value::map({{"grade", _arena.grades().getName(side.stage)}, {"rank", side.rank}}));
}

std::string CrossArenaSystem::rankChangeText(const ArenaReport::Side& side) const {
  // Ranks of different grades can't be compared, so after a change of grade its name takes the
  // place of the difference.
  return side.stage == side.stageBefore ? AnyArena::rankChangeText(side) : _arena.grades().getName(side.stage);
}

bool CrossArenaSystem::hasRisen(const ArenaReport::Side& side) const {
  // The grade decides before the rank: from stage 3, rank 5 to stage 4, rank 40 is a rise. Within
  // one grade a smaller number is better, and an equal one is no rise.
  return side.stage == side.stageBefore ? side.rank < side.before : side.stage > side.stageBefore;
}

std::string CrossArenaSystem::defaultMotto() const {
  return world().config().constant("CrossArena_SlogenDefault").text();
}

std::string CrossArenaSystem::getHeadImg() const {
  // The picture chosen for the arena comes first; without one the player's general head is used.
  const std::string own = _arena.data()["headImg"].text();
  return own.empty() ? world().get<Player>().getHeadId() : own;
}

void CrossArenaSystem::requestChangePlayerImage(const std::string& headImg) {
  request(kChangeHeadImg, {headImg}, [this](const Nothing&) {
    showTip(text("Arean_New_Player_Change_Success"));
    // The event waits for the reload, so screens that react to it draw from fresh data. If the
    // reload fails, the tip has been shown but the event isn't sent.
    requestCrossArenaData([this] { dispatch(EVT_ARENA_CHOOSE_HEAD_SUCC); });
  });
}

void CrossArenaSystem::requestChangeDeclare(const std::string& words, Done done) {
  request(kChangeSlogan, {words}, [this, done = std::move(done)](const protocol::arena::MottoNow& now) {
    // Keeps the words from the answer, not those that were sent, so the client shows what the
    // server stored.
    _data.own.declareText = now.declareText;
    dispatch(EVT_ARENA_CHANGEDECLARE);
    showTip(text("Arean_Text131"));
    if (done) done();
  });
}

const Value& CrossArenaSystem::battleSetup() const {
  // The season's row in the config also describes its battles, so the setup changes with the
  // season id.
  return world().config().row<"CrossArenaSeason">(_arena.getSeason().id);
}

Route CrossArenaSystem::wayBack(bool toReports) const {
  return Route::to(kCrossArenaView, {.pushReportView = toReports});
}

}  // namespace qel
