/*
 * Runs the Arena and the Camp Arena for their screens: it sends the player's actions to the server
 * and turns the replies into state, events and views. All traffic goes through request(), which
 * marks the Camp Arena's calls and reloads the arena when a reply says that the rivals or the
 * season have changed. Replies with the whole state go to setData(), which replaces _data and
 * tells the screens. Fights end in showFight(), and most claimed rewards in showRewards(). _data
 * holds the last reply, while _arena reads tries, claims and season from the player's own data.
 */
#include "qel/gameplay/arena/controller/ArenaSystem.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/arena/controller/ArenaGroupSystem.h"
#include "qel/gameplay/arena/service/ArenaService.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

using namespace protocol::arena;

// Every type except kGroupArena gives the Arena's system, so check the type first where other
// arenas can occur.
ArenaSystem& arenaSystemOf(Client& client, ArenaSystemType type) {
  if (type == ArenaSystemType::kGroupArena) return client.get<ArenaGroupSystem>();
  return client.get<ArenaSystem>();
}

// Only the plain Arena listens for the push. ArenaGroupSystem runs this constructor too, and a
// second listener would only repeat the event for a door that has no red point.
ArenaSystem::ArenaSystem(Client& client, ArenaSystemType type) : AnyArena(client, type), _arena(client.world(), type) {
  if (type == ArenaSystemType::kArena)
    get<ArenaService>().listenPushArenaBeatenRedPoint([this] { dispatch(EVT_REDPOINT_REFRESH); });
}

template <class Params, class Reply>
void ArenaSystem::request(const Ask<Params, Reply>& ask, std::type_identity_t<Params> params,
                          std::type_identity_t<std::function<void(const Reply&)>> taken, Service::Waiting waiting,
                          Service::Failed failed) {
  // Callers leave arenaType at its default and it is set here, so each Params type used with
  // request() needs that field, or the template doesn't compile.
  if (type() == ArenaSystemType::kGroupArena) params.arenaType = kGroupArenaType;
  // `failed` is often empty. This wrapper can be called in both places below without a check.
  const Service::Failed lost = bind([failed = std::move(failed)] {
    if (failed) failed();
  });
  get<ArenaService>().send(ask, params, bind([this, taken = std::move(taken), lost](const Value& answer) {
                             // On a refusal `failed` runs first, and only then the reload starts,
                             // so `failed` still sees the old _data.
                             if (!Service::succeeded(answer)) lost();
                             const std::int64_t code = answer["resCode"].integer();
                             if (code == kArenaChanged) dispatch(EVT_ARENA_REFRESHARENABYERROR);
                             // Both codes end here, so `taken` doesn't run for them. The caller's
                             // action is not repeated after the reload.
                             if (code == kRivalsChanged || code == kArenaChanged) return requestArenaData();
                             if (Service::succeeded(answer) && taken) taken(readFields<Reply>(answer["data"]));
                           }),
                           lost, waiting);
}

void ArenaSystem::setData(const ArenaNow& now) {
  // Compared before _data is overwritten. Season number 0 means that nothing is loaded yet, so the
  // first load closes no views: 0 to 12 is no turn, but 12 to 13 is, and so is a change of
  // `resting` within season 12.
  const bool turned = _data.season.number && (now.season.number != _data.season.number || now.resting != _data.resting);
  _data = now;
  if (turned) dispatch(EVT_ARENA_GETDATACLOSEVIEW);
  dispatch(EVT_ARENA_REFRESHENERY, type());
}

bool ArenaSystem::isOpen() const {
  // The Camp Arena needs a camp as well as the unlocked system. A player without a group id finds
  // it closed at any level.
  const bool camp = type() != ArenaSystemType::kGroupArena || !world().get<Player>().getGroupId().empty();
  return camp && SystemKeeper(world()).isUnlock(_arena.kind().unlock);
}

bool ArenaSystem::hasRedPoint() const {
  return isOpen() &&
         (_arena.data().has("beaten") || _arena.hasSeasonReward() ||
          _arena.hasRedPointByType(ArenaRewardType::kScore) || _arena.hasRedPointByType(ArenaRewardType::kRank));
}

// The screen is pushed only after the data has arrived, so it never opens on an empty state, and a
// failed request leaves the player where he was. The type in `data` is overwritten with this
// system's own, whatever the caller passed.
void ArenaSystem::tryEnter(ShowArena data) {
  if (const auto unlock = SystemKeeper(world()).isUnlock(_arena.kind().unlock); !unlock) return showTip(unlock.tip);
  if (!mayFight(client())) return;
  data.type = type();
  requestArenaData([this, data] { push(kArenaView, data); });
}

// `done` runs after setData(), so it can read the new state through getData(). It doesn't run when
// the request fails.
void ArenaSystem::requestArenaData(Done done) {
  request(kArenaData, {}, [this, done = std::move(done)](const ArenaNow& now) {
    setData(now);
    if (done) done();
  });
}

// Updates only the place and the rest in _data. Rivals and season stay as they were, so
// EVT_ARENA_REFRESHENERY is not sent. While the arena is closed nothing is asked and `done`
// doesn't run.
void ArenaSystem::requestGetMyRank(Done done) {
  if (!isOpen()) return;
  const auto taken = [this, done = std::move(done)](const OwnPlace& own) {
    // As in setData(), the old `resting` must be compared before it is replaced below.
    const bool turned = _data.season.number && own.resting != _data.resting;
    _data.rank = own.rank;
    _data.resting = own.resting;
    if (turned) dispatch(EVT_ARENA_GETDATACLOSEVIEW);
    if (done) done();
  };
  request(kMyRank, {}, taken, Service::Waiting::Hidden);
}

// The reply is only judged and not stored, so open screens keep their rivals and get no event. A
// player with no rival above him counts as having a fair fight.
void ArenaSystem::askIfFair(std::function<void(bool fair)> tell) {
  const auto taken = [tell = std::move(tell)](const ArenaNow& now) {
    const ArenaReport::Side* rival = firstRival(now);
    tell(!rival || !isHopeless(now.own.combat, *rival));
  };
  request(kArenaData, {}, taken, Service::Waiting::Hidden);
}

// With an own place of 50 and strength 1000, take rivals at 30, 40 and 45 with strengths 900, 780
// and 700. The first needs 1125, the second 975, so the one at 40 is returned. If none were weak
// enough, `next` would end at 45, the nearest above. The pointer leads into now.rivals and lasts
// only as long as that list.
const ArenaReport::Side* ArenaSystem::firstRival(const ArenaNow& now) {
  // With kSure times the rival's strength the player wins nearly always.
  constexpr double kSure = 1.25;
  const ArenaReport::Side* next = nullptr;
  // Rivals begin with the highest place.
  for (const ArenaReport::Side& rival : now.rivals) {
    // A smaller number is a better place. The list is sorted by place, so nobody after this one is
    // above the player.
    if (rival.rank >= now.own.rank) break;
    if (rival.combat * kSure <= now.own.combat) return &rival;
    next = &rival;
  }
  return next;
}

void ArenaSystem::requestRefreshPlayer() {
  request(kRefreshPlayer, {}, [this](const ArenaNow& now) {
    setData(now);
    showTip(text("Arean_Text87"));
  });
}

// --- fights

void ArenaSystem::showFight(const ArenaAfterFight& now, ArenaBattleFrom from) {
  // The state is replaced before the event, so listeners already find the new places and rivals.
  setData(now);
  dispatch(EVT_ARENA_CHALLANGE, {.battleReport = writeFields(now.fight.report)});
  // Without records there is no battle to play, so the result is shown at once.
  if (now.fight.records.isNull()) return showResult(now.fight);
  enterBattle(now.fight, from);
}

void ArenaSystem::requestChallenge(const ArenaReport::Side& rival) {
  // The rival is captured by copy, because setData() replaces the list that the reference may
  // point into.
  withChallengeTime(false, [this, rival] {
    request(kChallenge, {{}, rival.rank, rival.rid}, [this](const ArenaAfterFight& now) {
      // The tutorial step is saved only once the server has accepted the fight, so a refused
      // challenge doesn't use it up.
      get<StoryDirector>().getGuideAgent().saveGuideStep({"guide_arena"});
      showFight(now, ArenaBattleFrom::kArenaChallenge);
    });
  });
}

void ArenaSystem::requestArenaWipe(const ArenaReport::Side& rival) {
  withChallengeTime(true, [this, rival] {
    request(kArenaWipe, {{}, rival.rank, rival.rid},
            [this](const ArenaAfterFight& now) { showFight(now, ArenaBattleFrom::kArenaChallenge); });
  });
}

bool ArenaSystem::canWipeUpwards() const {
  // canWipe() looks only at strength and neighbourhood and would accept rivals below too, hence
  // the comparison of places.
  return std::ranges::any_of(_data.rivals,
                             [this](const auto& rival) { return rival.rank < _data.own.rank && canWipe(rival); });
}

void ArenaSystem::requestGetAllOnekeyStronger() {
  request(kGetAllOnekeyStronger, {}, [this](const ArenaAfterFight& now) {
    dispatch(EVT_ARENA_ONEKEY_STRONG_SUCC);
    // A reply without a number of wins is shown as 0.
    showTip(text("Arena_WipedAll", Value::map({{"num", now.wins.value_or(0)}})));
    showFight(now, ArenaBattleFrom::kArenaChallenge);
  });
}

/// The Camp Arena takes no ticket for another fight with the same rival.
void ArenaSystem::requestArenaRevenge(const std::string& reportId, ArenaBattleFrom from) {
  const auto fight = [this, reportId, from] {
    request(kArenaRevenge, {{}, reportId}, [this, from](const ArenaAfterFight& now) { showFight(now, from); });
  };
  withChallengeTime(false, fight, type() != ArenaSystemType::kGroupArena);
}

void ArenaSystem::requestBuyChallengeTimes(const ArenaTimesChosen& chosen, Done done) {
  // The reply carries nothing to store. The screens read the tries from _arena, not from _data.
  request(kBuyChallengeTimes, {{}, chosen.times, chosen.useTicket}, [this, done = std::move(done)](const Nothing&) {
    dispatch(EVT_ARENA_BUYCHALLANGETIME);
    if (done) done();
  });
}

// --- rewards

std::function<void(const Given&)> ArenaSystem::rewardHandler(Done done) {
  return [this, done = std::move(done)](const Given& given) { showRewards(given.rewards.read(), done); };
}

void ArenaSystem::showRewards(const Rewards& rewards, const Done& done) {
  // A player who has claimed a reward needs no tutorial for it.
  get<StoryDirector>().getGuideAgent().saveGuideStep({"arenaGuide"});
  popup(kGetRewardView, {.rewards = rewards});
  dispatch(EVT_REDPOINT_REFRESH);
  if (done) done();
}

void ArenaSystem::requestGetReward(const ArenaRewardEntry& entry, Done done) {
  if (entry.type == ArenaRewardType::kScore)
    request(kGetScoreReward, {{}, entry.goal}, rewardHandler(std::move(done)));
  else
    request(kGetRankReward, {{}, entry.goal}, rewardHandler(std::move(done)));
}

void ArenaSystem::requestGetAllRewards(ArenaRewardType type, Done done) {
  // Scores have one request for all rewards. Places don't, so they are claimed step by step.
  if (type == ArenaRewardType::kScore)
    request(kGetAllScoreReward, {}, rewardHandler(std::move(done)));
  else
    claimRankRewards({}, std::move(done));
}

/// Claims the rewards for places one at a time, and shows them together. If one is refused, the earlier ones are shown.
void ArenaSystem::claimRankRewards(Rewards before, Done done) {
  // The list is read anew in each round. A claimed step must have left kFinishNotGet by the time
  // its reply is handled, or the same step would be found again.
  const std::vector<ArenaRewardEntry> steps = _arena.getArenaRewardList(ArenaRewardType::kRank);
  const auto next = std::ranges::find(steps, ArenaRewardStatus::kFinishNotGet, &ArenaRewardEntry::status);
  // Ends the chain in both cases, when no step is left and when one is refused. If nothing was
  // claimed, no popup appears and `done` doesn't run.
  const auto show = [this, before, done] {
    if (!before.empty()) showRewards(before, done);
  };
  if (next == steps.end()) return show();
  // Three open steps make three requests. The fourth round finds none and shows the sum of all
  // three. If the second is refused, `show` runs with the first reward alone.
  const auto given = [this, before, done](const Given& step) {
    claimRankRewards(RewardSystem::mergeRewards({before, step.rewards.read()}), done);
  };
  request(kGetRankReward, {{}, next->goal}, given, Service::Waiting::Shown, show);
}

void ArenaSystem::requestGetSeasonReward(Done done) {
  // Read before the request, so that the popup names the place that the prize was for, whatever
  // the claim does to the player's data.
  const std::int64_t rank = _arena.data()["prize"]["rank"].integer();
  request(kGetSeasonReward, {}, [this, rank, done = std::move(done)](const Given& given) {
    popup(kGetRewardView, {.rewards = given.rewards.read(),
                           .title = text("Arena_SeasonOver"),
                           .desc = text("ArenaCurRank_Text", Value::map({{"rank", rank}}))});
    dispatch(EVT_REDPOINT_REFRESH);
    if (done) done();
  });
}

void ArenaSystem::requestArenaWorship(const ArenaReport::Side& member, Done done) {
  const auto bowed = [this, done = std::move(done)](const Given& given) {
    // The tip names only the amount of the first reward.
    showTip(text("Arena_Rank_Worship_Succ", Value::map({{"num", given.rewards.value.at(0)["amount"]}})));
    if (done) done();
  };
  request(kArenaWorship, {{}, member.rank, member.rid}, bowed);
}

void ArenaSystem::requestOnekeyWorship(Done done) { request(kGetAllOnekeyWorship, {}, rewardHandler(std::move(done))); }

// Claims nothing, only adds up what is open for scores and places. The season's prize is not part
// of it.
Rewards ArenaSystem::claimableRewards() const {
  std::vector<Rewards> all;
  for (const ArenaRewardType type : {ArenaRewardType::kScore, ArenaRewardType::kRank})
    for (const ArenaRewardEntry& entry : _arena.getArenaRewardList(type))
      if (entry.status == ArenaRewardStatus::kFinishNotGet) all.push_back(_arena.getRewards(entry));
  return RewardSystem::mergeRewards(all);
}

std::string ArenaSystem::defaultMotto() const {
  return world().config().constant(_arena.kind().constants + std::string("Slogan_Default")).text();
}

// --- reports

void ArenaSystem::requestArenaReport(Reports done) {
  request(kArenaReport, {}, [this, done = std::move(done)](const ArenaReportLists& lists) {
    dispatch(EVT_REDPOINT_REFRESH);
    // Called without a check, so `done` must not be empty.
    done(lists.own, lists.great);
  });
}

void ArenaSystem::requestReport(const std::string& reportId) {
  request(kReport, {{}, reportId},
          [this](const ShownFight& shown) { enterBattle(shown.fight.read(), ArenaBattleFrom::kArenaReport); });
}

void ArenaSystem::requestGiveThumbsUp(const std::string& reportId, std::function<void(int hearts)> done) {
  request(kGiveThumbsUp, {{}, reportId},
          [done = std::move(done)](const Hearts& now) { done(static_cast<int>(now.hearts)); });
}

std::string ArenaSystem::seasonRule() const {
  // Several waves take precedence over a bench: two waves with one substitute give the text about
  // waves, one wave with two substitutes the text about the bench with num 2.
  const BattleMatrixRow& layout = world().config().row<BattleMatrixRow>(_arena.data()["matrix"].view());
  if (layout.waves() > 1) return text("Arena_Rule_Waves");
  if (const std::int64_t bench = layout.substitution; bench > 0)
    return text("Arena_Rule_Bench", Value::map({{"num", bench}}));
  return {};
}

bool ArenaSystem::hasArenaTips() const {
  const Value& data = _arena.data();
  // `tip` holds the season whose rule was read last. With season 12 and tip 11 the rule is new,
  // with tip 12 it is not. Without a season in the data there is nothing to announce yet.
  return data.has("season") && data["tip"].integer() != data["season"].integer() && !seasonRule().empty();
}

void ArenaSystem::requestOffTip() { request(kOffTip, {}, {}, Service::Waiting::Hidden); }

bool ArenaSystem::isFirstWeek() const {
  // The creation time is in milliseconds and now() in seconds, hence the division. The week is
  // counted from the moment of creation, not in calendar days.
  return world().get<TimeUtil>().now() - world().get<Player>().getCreateTime() / 1000 < 7 * TimeUtil::kDaySeconds;
}

bool ArenaSystem::lacksHeroes() const {
  return world().get<HeroList>().getHeroCount() < TeamRules(world()).layout(_arena.kind().team).places();
}

void ArenaSystem::arenaToRecruit() {
  if (const auto unlock = SystemKeeper(world()).isUnlock("Draw_Hero"); !unlock) return showTip(unlock.tip);
  push(kRecruitHeroView);
}

// --- how the player appears

std::string ArenaSystem::getHeadImg() const {
  const std::string own = _arena.data()["headImg"].text();
  // Without an image chosen for the arena, the player's usual head is shown.
  return own.empty() ? world().get<Player>().getHeadId() : own;
}

void ArenaSystem::requestChangePlayerImage(const std::string& headImg) {
  request(kChangePlayerImage, {{}, headImg}, [this](const Nothing&) {
    showTip(text("Arean_New_Player_Change_Success"));
    // The event waits for the reload, so screens that redraw on it find the new image.
    requestArenaData([this] { dispatch(EVT_ARENA_CHOOSE_HEAD_SUCC); });
  });
}

void ArenaSystem::requestChangeDeclare(const std::string& words, Done done) {
  request(kChangeDeclare, {{}, words}, [this, done = std::move(done)](const MottoNow& now) {
    // Takes the text from the reply rather than `words`, so getDeclareText() gives what the server
    // has kept, without a full reload.
    _data.own.declareText = now.declareText;
    dispatch(EVT_ARENA_CHANGEDECLARE);
    showTip(text("Arean_Text131"));
    if (done) done();
  });
}

void ArenaSystem::requestAutoEmbattleTeam(Done done) {
  request(kAutoEmbattleTeam, {}, [this, done = std::move(done)](const protocol::develop::TeamReply&) {
    showTip(text("Arean_Text84"));
    if (done) done();
  });
}

Route ArenaSystem::wayBack(bool toReports) const {
  return Route::to(kArenaView, {.type = type(), .pushReportView = toReports});
}

}  // namespace qel
