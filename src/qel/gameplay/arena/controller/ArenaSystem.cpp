#include "qel/gameplay/arena/controller/ArenaSystem.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/arena/controller/ArenaGroupSystem.h"
#include "qel/gameplay/arena/service/ArenaService.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

using namespace protocol::arena;

ArenaSystem& placesArena(Client& client, ArenaSystemType type) {
  if (type == ArenaSystemType::kGroupArena) return client.get<ArenaGroupSystem>();
  return client.get<ArenaSystem>();
}

ArenaSystem::ArenaSystem(Client& client, ArenaSystemType type) : AnyArena(client, type), _arena(client.world(), type) {
  if (type == ArenaSystemType::kArena)
    get<ArenaService>().listenPushArenaBeatenRedPoint([this](const Value&) { dispatch(EVT_REDPOINT_REFRESH); });
}

void ArenaSystem::request(protocol::arena::Opcode opcode, Value params, Taken taken, Service::Waiting waiting) {
  if (type() == ArenaSystemType::kGroupArena) params.set("arenaType", kGroupArenaType);
  get<ArenaService>().send(opcode, std::move(params), bind([this, taken = std::move(taken)](const Value& answer) {
                             const std::int64_t code = answer["resCode"].integer();
                             if (code == kArenaChanged) dispatch(EVT_ARENA_REFRESHARENABYERROR);
                             if (code == kRivalsChanged || code == kArenaChanged) return requestArenaData();
                             if (Service::succeeded(answer) && taken) taken(answer["data"]);
                           }),
                           {}, waiting);
}

void ArenaSystem::take(const Value& data) {
  const bool turned = _data.season.number && (data["season"]["number"].integer() != _data.season.number ||
                                              data["resting"].present() != _data.resting);
  _data = readFields<Data>(data);
  if (turned) dispatch(EVT_ARENA_GETDATACLOSEVIEW);
  dispatch(EVT_ARENA_REFRESHENERY, type());
}

bool ArenaSystem::isOpen() const {
  const bool camp = type() != ArenaSystemType::kGroupArena || !world().get<Player>().getGroupId().empty();
  return camp && SystemKeeper(world()).isUnlock(_arena.kind().unlock);
}

bool ArenaSystem::hasRedPoint() const {
  return isOpen() &&
         (_arena.data().has("beaten") || _arena.hasSeasonReward() ||
          _arena.hasRedPointByType(ArenaRewardType::kScore) || _arena.hasRedPointByType(ArenaRewardType::kRank));
}

void ArenaSystem::tryEnter(ShowArena data) {
  if (const auto unlock = SystemKeeper(world()).isUnlock(_arena.kind().unlock); !unlock) return showTip(unlock.tip);
  if (const auto& configs = world().get<GameConfigs>(); configs.has("forbiddenBattle"))
    return showTip(configs["forbiddenBattleTips"].text());
  data.type = type();
  requestArenaData([this, data] { push(kArenaView, data); });
}

void ArenaSystem::requestArenaData(Done done) {
  request(kArenaData, Value::map(), [this, done = std::move(done)](const Value& data) {
    take(data);
    if (done) done();
  });
}

void ArenaSystem::requestGetMyRank(Done done) {
  if (!isOpen()) return;
  const auto taken = [this, done = std::move(done)](const Value& data) {
    _data.rank = static_cast<int>(data["rank"].integer());
    _data.resting = data["resting"].present();
    if (done) done();
  };
  request(kMyRank, Value::map(), taken, Service::Waiting::Hidden);
}

void ArenaSystem::requestRefreshPlayer() {
  request(kRefreshPlayer, Value::map(), [this](const Value& data) {
    take(data);
    showTip(text("Arean_Text87"));
  });
}

// --- fights

void ArenaSystem::fought(const Value& data, ArenaBattleFrom from) {
  take(data);
  const auto fight = readFields<ArenaFight>(data["fight"]);
  dispatch(EVT_ARENA_CHALLANGE, {.battleReport = data["fight"]["report"]});
  if (fight.records.isNull()) return showResult(fight);
  enterBattle(fight, from);
}

void ArenaSystem::requestChallenge(const ArenaReport::Side& rival) {
  withChallengeTime(false, [this, rival] {
    request(kChallenge, Value::map({{"rival", rival.rank}, {"rid", rival.rid}}), [this](const Value& data) {
      get<StoryDirector>().getGuideAgent().saveGuideStep({"guide_arena"});
      fought(data, ArenaBattleFrom::kArenaChallenge);
    });
  });
}

void ArenaSystem::requestArenaWipe(const ArenaReport::Side& rival) {
  withChallengeTime(true, [this, rival] {
    request(kArenaWipe, Value::map({{"rival", rival.rank}, {"rid", rival.rid}}),
            [this](const Value& data) { fought(data, ArenaBattleFrom::kArenaChallenge); });
  });
}

bool ArenaSystem::canWipeUpwards() const {
  return std::any_of(_data.rivals.begin(), _data.rivals.end(),
                     [this](const auto& rival) { return rival.rank < _data.own.rank && canWipe(rival); });
}

void ArenaSystem::requestGetAllOnekeyStronger() {
  request(kGetAllOnekeyStronger, Value::map(), [this](const Value& data) {
    dispatch(EVT_ARENA_ONEKEY_STRONG_SUCC);
    showTip(text("Arena_WipedAll", Value::map({{"num", data["wins"]}})));
    fought(data, ArenaBattleFrom::kArenaChallenge);
  });
}

void ArenaSystem::requestArenaRevenge(const std::string& reportId, ArenaBattleFrom from) {
  withChallengeTime(false, [this, reportId, from] {
    request(kArenaRevenge, Value::map({{"reportId", reportId}}),
            [this, from](const Value& data) { fought(data, from); });
  });
}

void ArenaSystem::requestBuyChallengeTimes(const ArenaTimesChosen& chosen, Done done) {
  request(kBuyChallengeTimes, Value::map({{"times", chosen.times}, {"useTicket", chosen.useTicket}}),
          [this, done = std::move(done)](const Value&) {
            dispatch(EVT_ARENA_BUYCHALLANGETIME);
            if (done) done();
          });
}

// --- rewards

void ArenaSystem::showRewards(const Value& data, const Done& done) {
  get<StoryDirector>().getGuideAgent().saveGuideStep({"arenaGuide"});  // whoever takes a prize knows the way to it
  popup(kGetRewardView, {.rewards = readFields<Rewards>(data["rewards"])});
  dispatch(EVT_REDPOINT_REFRESH);
  if (done) done();
}

void ArenaSystem::requestGetReward(const ArenaRewardEntry& entry, Done done) {
  const bool score = entry.type == ArenaRewardType::kScore;
  request(score ? kGetScoreReward : kGetRankReward, Value::map({{score ? "score" : "rank", entry.goal}}),
          [this, done = std::move(done)](const Value& data) { showRewards(data, done); });
}

void ArenaSystem::requestGetAllScoreReward(Done done) {
  request(kGetAllScoreReward, Value::map(),
          [this, done = std::move(done)](const Value& data) { showRewards(data, done); });
}

void ArenaSystem::requestGetSeasonReward(Done done) {
  const std::int64_t rank = _arena.data()["prize"]["rank"].integer();
  request(kGetSeasonReward, Value::map(), [this, rank, done = std::move(done)](const Value& data) {
    popup(kGetRewardView, {.rewards = readFields<Rewards>(data["rewards"]),
                           .title = text("Arena_SeasonOver"),
                           .desc = text("ArenaCurRank_Text", Value::map({{"rank", rank}}))});
    dispatch(EVT_REDPOINT_REFRESH);
    if (done) done();
  });
}

void ArenaSystem::requestArenaWorship(const ArenaReport::Side& member, Done done) {
  const auto bowed = [this, done = std::move(done)](const Value& data) {
    showTip(text("Arena_Rank_Worship_Succ", Value::map({{"num", data["rewards"].at(0)["amount"]}})));
    if (done) done();
  };
  request(kArenaWorship, Value::map({{"rank", member.rank}, {"rid", member.rid}}), bowed);
}

void ArenaSystem::requestOnekeyWorship(Done done) {
  request(kGetAllOnekeyWorship, Value::map(),
          [this, done = std::move(done)](const Value& data) { showRewards(data, done); });
}

Rewards ArenaSystem::waiting() const {
  std::vector<Rewards> all;
  for (const ArenaRewardEntry& entry : _arena.getArenaRewardList(ArenaRewardType::kScore))
    if (entry.status == ArenaRewardStatus::kFinishNotGet) all.push_back(_arena.getRewards(entry));
  return RewardSystem::mergeRewards(all);
}

std::string ArenaSystem::usualWords() const {
  return world().config().constant(_arena.kind().constants + std::string("Slogan_Default")).text();
}

// --- reports

void ArenaSystem::requestArenaReport(Reports done) {
  request(kArenaReport, Value::map(), [this, done = std::move(done)](const Value& data) {
    dispatch(EVT_REDPOINT_REFRESH);
    done(readFields<std::vector<ArenaReport>>(data["reports"]), readFields<std::vector<ArenaReport>>(data["great"]));
  });
}

void ArenaSystem::requestReport(const std::string& reportId) {
  request(kReport, Value::map({{"reportId", reportId}}), [this](const Value& data) {
    enterBattle(readFields<ArenaFight>(data["fight"]), ArenaBattleFrom::kArenaReport);
  });
}

void ArenaSystem::requestGiveThumbsUp(const std::string& reportId, std::function<void(int hearts)> done) {
  request(kGiveThumbsUp, Value::map({{"reportId", reportId}}),
          [done = std::move(done)](const Value& data) { done(static_cast<int>(data["hearts"].integer())); });
}

std::string ArenaSystem::seasonRule() const {
  const Value& layout = world().config().getRecordById("BattleMatrix", _arena.data()["matrix"].view());
  if (layout["Martrix"].size() > 1) return text("Arena_Rule_Waves");
  if (const std::int64_t bench = layout["Substitution"].integer(); bench > 0)
    return text("Arena_Rule_Bench", Value::map({{"num", bench}}));
  return {};
}

bool ArenaSystem::hasArenaTips() const {
  const Value& data = _arena.data();
  return data.has("season") && data["tip"].integer() != data["season"].integer() && !seasonRule().empty();
}

void ArenaSystem::requestOffTip() { request(kOffTip, Value::map(), {}, Service::Waiting::Hidden); }

bool ArenaSystem::isFirstWeek() const {
  return world().get<TimeUtil>().now() - world().get<Player>().getCreateTime() / 1000 < 7 * TimeUtil::kDaySeconds;
}

bool ArenaSystem::lacksHeroes() const {
  auto free = -static_cast<std::int64_t>(world().get<HeroList>().getHeroCount());
  for (const Value& places : TeamRules(world()).layout(_arena.kind().team)["Martrix"].items()) free += places.integer();
  return free > 0;
}

void ArenaSystem::arenaToRecruit() {
  if (const auto unlock = SystemKeeper(world()).isUnlock("Draw_Hero"); !unlock) return showTip(unlock.tip);
  push(kRecruitHeroView);
}

// --- how the player appears

std::string ArenaSystem::getHeadImg() const {
  const std::string own = _arena.data()["headImg"].text();
  return own.empty() ? world().get<Player>().getHeadId() : own;
}

void ArenaSystem::requestChangePlayerImage(const std::string& headImg) {
  request(kChangePlayerImage, Value::map({{"headImg", headImg}}), [this](const Value&) {
    showTip(text("Arean_New_Player_Change_Success"));
    requestArenaData([this] { dispatch(EVT_ARENA_CHOOSE_HEAD_SUCC); });
  });
}

void ArenaSystem::requestChangeDeclare(const std::string& words, Done done) {
  request(kChangeDeclare, Value::map({{"declareText", words}}), [this, done = std::move(done)](const Value& data) {
    _data.own.declareText = data["declareText"].text();
    dispatch(EVT_ARENA_CHANGEDECLARE);
    showTip(text("Arean_Text131"));
    if (done) done();
  });
}

void ArenaSystem::requestAutoEmbattleTeam(Done done) {
  request(kAutoEmbattleTeam, Value::map(), [this, done = std::move(done)](const Value&) {
    showTip(text("Arean_Text84"));
    if (done) done();
  });
}

Route ArenaSystem::home(bool toReports) const {
  return Route::to(kArenaView, {.type = type(), .pushReportView = toReports});
}

}  // namespace qel
