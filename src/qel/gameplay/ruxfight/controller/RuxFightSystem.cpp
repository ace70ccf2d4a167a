/*
 * Keeps the client's copy of the tournament, asks the server to change or refresh it, and starts
 * the replays of its fights. Answers are written into _ruxFight or _ruxFightReport first; then
 * events or the caller's callback tell screens to read the new state through the getters. The
 * phase of the current round comes from the stage times in _ruxFight, so it needs a request
 * beforehand, while the entrances judge joining, betting and running matches by RuxFightPlan.
 * Replays pass through enterBattle(), which also notes the winner by report id.
 */
#include "qel/gameplay/ruxfight/controller/RuxFightSystem.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/ruxfight.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/debug/api.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/ruxfight/model/RuxBattle.h"
#include "qel/gameplay/ruxfight/view/RuxBattleMediator.h"
#include "qel/gameplay/setting/api.h"

namespace qel {

using namespace protocol::ruxfight;

namespace {

// The key under which prepare() notes today's visit and getNowText() looks for it.
constexpr const char* kSeenToday = "rux_apply_enter_time";

}  // namespace

RuxFightSystem::RuxFightSystem(Client& client) : Actor(client) {
  mapEvent<ResetDone>(EVT_RESET_DONE, [this](const ResetDone& reset) {
    // Other resets come with the same event and must leave the tournament alone.
    if (!reset.has("RuxFight_Reset")) return;
    // Comes before the dispatch, so that listeners don't read the old contest.
    clearOldData();
    dispatch(EVT_RUXFIGHT_RESET);
  });
  for (const char* entry : {"InitRuxFight", "SetRuxFightToApplyEnd", "SetRuxFightToBattleBegin",
                            "SetRuxFightToBattleSpeed", "CheatRuxFight"})
    get<DebugBox>().addFollowUp(entry, [this] {
      // The local copy is dropped after a debug command and fetched anew, without a waiting
      // indicator.
      clearOldData();
      requestData(Service::Waiting::Hidden);
    });
}

// The winners go together with the reports, because they are kept by report id.
void RuxFightSystem::clearOldData() {
  _ruxFight.initData();
  _ruxFightReport.initData();
  _seenWinners.clear();
}

void RuxFightSystem::tryEnter(const ShowRuxFight& data) {
  // The data is copied into the callback, which runs after this call has returned, once the server
  // has answered.
  prepare([this, data] { push(kRuxFightMainView, data); });
}

void RuxFightSystem::prepare(Done go) {
  // What follows waits for the answer, but also runs when the request didn't succeed. If the
  // server says that there is no contest yet, requestData() drops the callback: the visit isn't
  // noted and nothing opens.
  requestData(Service::Waiting::Shown, [this, go = std::move(go)] {
    silenceToday(client(), kSeenToday);
    go();
  });
}

// --- the clock

std::int64_t RuxFightSystem::now() const { return world().get<TimeUtil>().now(); }

// The stage times must ascend, since the first limit not yet passed decides, and each limit still
// belongs to the phase before it. With times 100, 200, 230 and 300, second 200 is kPreEmbattle,
// 201 and 230 are kPreNoEmbattle, 231 is kFighting and 301 is kEnd. An end time of 0 means that
// there is no stage to measure, which counts as kEnd.
RuxTimeStatus RuxFightSystem::getCurRoundTimeStatus() const {
  const RuxStageTime& times = _ruxFight.getCurStageTimeInfo();
  if (_ruxFight.getRound() == RuxFightPlan::kOver || !times.endTime) return RuxTimeStatus::kEnd;
  const std::int64_t now = this->now();
  if (now <= times.startTime) return RuxTimeStatus::kApply;
  if (now <= times.stopFormTime) return RuxTimeStatus::kPreEmbattle;
  if (now <= times.beginFightTime) return RuxTimeStatus::kPreNoEmbattle;
  return now <= times.endTime ? RuxTimeStatus::kFighting : RuxTimeStatus::kEnd;
}

std::string RuxFightSystem::timeText(std::int64_t seconds) {
  constexpr std::int64_t kHour = 3600;
  // 3599 seconds are written as minutes and seconds, 3600 with hours.
  return TimeUtil::formatTime(seconds < kHour ? "${MM}:${SS}" : "${HH}:${MM}:${SS}", static_cast<double>(seconds));
}

// Counts down to the end of the phase asked for, whether or not that phase is the current one;
// isDangerous() relies on this to get the time until the fight during earlier phases. Phases other
// than these two give 0, and so does a limit already passed.
RuxFightSystem::Remains RuxFightSystem::getRemainTime(RuxTimeStatus status) const {
  const RuxStageTime& times = _ruxFight.getCurStageTimeInfo();
  std::int64_t seconds = 0;
  if (status == RuxTimeStatus::kPreEmbattle) seconds = times.stopFormTime - now();
  if (status == RuxTimeStatus::kPreNoEmbattle) seconds = times.beginFightTime - now();
  seconds = std::max<std::int64_t>(seconds, 0);
  return {seconds, timeText(seconds)};
}

std::optional<std::int64_t> RuxFightSystem::getStartRemainTime() const {
  // The tournament follows the server's clock, and so does what is left until then.
  const std::int64_t left = RuxFightPlan(world()).matchesBegin - RuxFightPlan::now(world());
  // At the very second of the start nothing is left, so the result is already empty.
  return left > 0 ? std::optional(left) : std::nullopt;
}

std::string RuxFightSystem::getFinalRoundText(int round) const {
  // Rounds other than 11 and 12 share the last text.
  return text(round == 11 ? "RuxFight_Text10" : round == 12 ? "RuxFight_Text11" : "RuxFight_Text12");
}

std::string RuxFightSystem::getRoundText(int round) const {
  return round > RuxFightPlan::kFristMatchMaxRound ? getFinalRoundText(round)
                                                   : text("RuxFight_Text15", Value::map({{"round", round}}));
}

// Warns when the rival's first combat value exceeds the player's by more than the allowed share of
// the rival's. With a gap of 0.2 and a rival at 1000, an own value of 700 gives 0.3 and warns,
// while 800 gives exactly 0.2 and doesn't.
bool RuxFightSystem::isDangerous() const {
  constexpr std::int64_t kTimeToAct = 30;
  constexpr double kUsualGap = 0.2;
  const int round = _ruxFight.getRound();
  if (round < 1 || round > RuxFightPlan::kFristMatchMaxRound) return false;
  const RuxRival* rival = _ruxFight.getRivalInfoByRound(round);
  const RuxTeam* team = _ruxFight.getTeam(round);
  // Without a known rival or an own team there is nothing to compare, and with less than 30
  // seconds until the fight a warning would come too late to act on.
  if (!rival || rival->rivalRid.empty() || !team || getRemainTime(RuxTimeStatus::kPreNoEmbattle).seconds < kTimeToAct)
    return false;
  const double own = team->combats.empty() ? 0 : team->combats.front();
  const double other = rival->rival.combats.empty() ? 0 : rival->rival.combats.front();
  // The check for a positive value also keeps the division from a zero. A team without combat
  // values counts as 0, so against a rival with a positive value its gap is 1.
  return other > 0 && (other - own) / other > world().config().constant("RUX_WarningGap").number(kUsualGap);
}

// --- what entrances show

bool RuxFightSystem::isUnlock() const { return SystemKeeper(world()).isUnlock("RUX").unlocked; }

const Value& RuxFightSystem::tourData() const { return world().get<PlayerSync>().part("tourData"); }

bool RuxFightSystem::getCanJoin() const {
  const RuxFightPlan plan(world());
  const std::int64_t second = RuxFightPlan::now(world());
  // The second at which applications end is already too late. A player who is listed can't join
  // again, which also puts out the red point.
  return second >= plan.applyBegins && second < plan.applyEnds && !RuxFightPlan::isListed(world());
}

bool RuxFightSystem::getIsBetOpen() const {
  const RuxFightPlan plan(world());
  const std::int64_t second = RuxFightPlan::now(world());
  return second >= plan.betsBegin && second < plan.betsEnd;
}

bool RuxFightSystem::hasRedPoint() const { return isUnlock() && getCanJoin(); }

// The mere presence of "seen" ends the effect, whatever its value.
bool RuxFightSystem::hasNewOpenEffect() const { return isUnlock() && !tourData().has("seen"); }

// Tells whether matches are being played now, regardless of whether the player takes part.
bool RuxFightSystem::isActive() const {
  const RuxFightPlan plan(world());
  const std::int64_t second = RuxFightPlan::now(world());
  return isUnlock() && second >= plan.matchesBegin && plan.roundAt(second) < RuxFightPlan::kOver;
}

// The order of the cases matters: an open application comes before the countdown, which covers the
// rest of the time until the matches begin. Running matches give an empty text. The last case is
// thus left for when they are over or the feature is locked. The constant holds the opening hour
// at index 0 and the closing hour at index 1.
std::string RuxFightSystem::getStateText() const {
  const Value& hours = world().config().constant("RUX_ApplyTime");
  const auto tell = [&](const char* key, std::size_t hour) {
    return text(key, Value::map({{"time", world().get<TimeUtil>().localClock(hours.at(hour).text())}}));
  };
  if (getCanJoin()) return tell("RuxFight_ApplyUntil", 1);
  if (const auto left = getStartRemainTime()) return text("RuxFight_StartsIn", Value::map({{"time", timeText(*left)}}));
  return isActive() ? std::string() : tell("RuxFight_Tomorrow", 0);
}

std::string RuxFightSystem::getNowText() const {
  if (isActive()) return text("RuxFight_Tips48");
  // The hint about bets disappears for the day once prepare() has noted a visit; running matches
  // are announced regardless.
  return getIsBetOpen() && !isSilentToday(client(), kSeenToday) ? text("RuxFight_BetsOpen") : std::string();
}

std::string RuxFightSystem::getHoursText() const {
  const RuxFightPlan plan(world());
  const std::int64_t midnight = RuxFightPlan::midnight(world(), RuxFightPlan::today(world()));
  // The plan counts seconds from midnight, so 36000 becomes the moment ten hours after it before
  // it is written as a clock time.
  const auto clock = [midnight](std::int64_t second) { return TimeUtil::localDate("%H:%M", midnight + second); };
  return text("RuxFight_ApplyFrom", Value::map({{"from", clock(plan.applyBegins)},
                                                {"until", clock(plan.applyEnds)},
                                                {"start", clock(plan.matchesBegin)}}));
}

// One bet on anybody settles it, since -1 marks a player on whom no bet was placed. An empty list
// counts as finished too, because there is nobody to bet on.
bool RuxFightSystem::isBettingFinished() const {
  const std::vector<RuxFightOddPlayer>& odds = _ruxFight.getOddPLayerList();
  return odds.empty() || std::ranges::any_of(odds, [](const RuxFightOddPlayer& one) { return one.bettingType != -1; });
}

bool RuxFightSystem::isWdReportWatched(int index) const {
  const std::vector<int>& watched = _ruxFightReport.getWatchTourList();
  return std::ranges::find(watched, index) != watched.end();
}

// --- heroes

std::vector<std::string> RuxFightSystem::getOwnHeroIds() const { return getHeroIdsByType({}); }

// An empty type takes in all heroes, which is how getOwnHeroIds() uses it.
std::vector<std::string> RuxFightSystem::getHeroIdsByType(std::string_view heroType) const {
  std::vector<std::string> heroes;
  for (const auto& [id, hero] : world().get<HeroList>().getHeros())
    if (heroType.empty() || hero->getType() == heroType) heroes.push_back(id);
  sortHeroList(heroes);
  return heroes;
}

// Puts the strongest first, then the lower number in the id, then the id itself. Ids of heroes
// whom the player doesn't have drop out of the list.
void RuxFightSystem::sortHeroList(std::vector<std::string>& heroes) const {
  // Computing the keys beforehand asks for each hero's combat once instead of at every comparison.
  // The combat is negated because the sort ascends; the number is made of the three characters
  // after the first, so "h012" gives 12.
  std::vector<std::tuple<double, int, std::string>> order;
  for (const std::string& id : heroes)
    if (const Hero* hero = world().get<HeroList>().getHeroById(id))
      order.emplace_back(-hero->getCombat(GameEnvType::kRux), std::atoi(id.substr(1, 3).c_str()), id);
  std::ranges::sort(order);
  heroes.clear();
  for (auto& [combat, number, id] : order) heroes.push_back(std::move(id));
}

// --- requests

void RuxFightSystem::requestData(Service::Waiting waiting, Done done) {
  // Takes the raw answer, because its result code has to be told apart here.
  _service.send(
      kEnter, {},
      [this, done](const Value& answer) {
        // Leaves without calling `done`, so whoever waits to open a screen stays where he is.
        if (answer["resCode"].integer() == kNoContestYet) return;
        if (Service::succeeded(answer)) {
          _ruxFight.synchronize(answer["data"]);
          dispatch(EVT_RUXFIGHT_REQUESTDATA_SUCC);
          dispatch(EVT_RUXFIGHT_UPDATEMATCH_SUCC);
        }
        // Runs after a failed answer too; the state is then the one from before.
        if (done) done();
      },
      {}, waiting);
}

void RuxFightSystem::requestApply() {
  _service.ask(
      kApply, {},
      [this](const Written<RuxFight>& told) {
        const Value& data = told;
        _ruxFight.synchronize(data);
        // Set after synchronize(), so that it stands whatever status the answer brought.
        _ruxFight.setMyStatus(RuxMyStatus::kApply);
        _ruxFight.syncTeam(data["playerInfo"]);
        dispatch(EVT_RUXFIGHT_APPLY_SUCC);
        // Applying ends the reason for the red point, so the entrances have to check it again.
        dispatch(EVT_REDPOINT_REFRESH);
        showTip(text("RuxFight_Text6"));
      },
      {}, Service::Waiting::Late);
}

/// Shows the waiting indicator, because each change of the teams builds on the server's last answer.
void RuxFightSystem::requestTeamUp(Teams form, Done done, bool notShowTips) {
  _service.ask(kTeamUp, {std::move(form)}, [=, this](const OnePlayer& own) {
    // The team is taken from the answer and not from `form`, so the local copy holds what the
    // server accepted. It is stored before the event and `done`, which may read it.
    _ruxFight.syncTeam(own.playerInfo);
    dispatch(EVT_RUXFIGHT_TEAMUP_SUCC);
    if (!notShowTips) showTip(text("RuxFight_Text38"));
    if (done) done();
  });
}

void RuxFightSystem::requestAutoTeamUp() {
  // Sends no teams along. The result arrives by the same event as a change made by hand, so
  // listeners need no second case.
  _service.ask(kAutoTeamUp, {}, [this](const OnePlayer& own) {
    _ruxFight.syncTeam(own.playerInfo);
    dispatch(EVT_RUXFIGHT_TEAMUP_SUCC);
  });
}

// Builds a separate player for the callback and leaves _ruxFight as it is. That player is gone
// when the callback returns, so `got` must copy what it wants to keep.
void RuxFightSystem::askPlayer(const Ask<PlayerId, OnePlayer>& ask, const std::string& rid, GotPlayer got) {
  _service.ask(ask, {rid}, [rid, got = std::move(got)](const OnePlayer& told) {
    RuxFightPlayer player;
    // The id comes from the request, so it is set before the answer's fields are read.
    player.rid = rid;
    player.synchronize(told.playerInfo);
    if (got) got(player);
  });
}

void RuxFightSystem::requestPlayerInfo(const std::string& rid, GotPlayer got) {
  askPlayer(kPlayerInfo, rid, std::move(got));
}

void RuxFightSystem::requestTodayPlayerInfo(const std::string& rid, GotPlayer got) {
  askPlayer(kTodayPlayerInfo, rid, std::move(got));
}

void RuxFightSystem::requestRefreshCurrVsInfo(Done done) {
  _service.ask(
      kRefreshCurrVsInfo, {},
      [this, done = std::move(done)](const Written<RuxFight>& data) {
        _ruxFight.synchronize(data);
        dispatch(EVT_RUXFIGHT_REFRESH_ENEMY_SUC);
        // requestData() sends this event as well, so whoever shows the match hears of both ways to
        // update it.
        dispatch(EVT_RUXFIGHT_UPDATEMATCH_SUCC);
        if (done) done();
      },
      {}, Service::Waiting::Hidden);
}

void RuxFightSystem::requestRefreshTourInfo() {
  _service.ask(
      kRefreshTourInfo, {},
      [this](const Written<RuxFight>& data) {
        _ruxFight.synchronize(data);
        dispatch(EVT_RUXFIGHT_TOURINFO_SUCC);
      },
      {}, Service::Waiting::Hidden);
}

void RuxFightSystem::requestFindCurRoundVsInfo(Done done, Service::Waiting waiting) {
  _service.send(
      kFindCurRoundVsInfo, {},
      [this, done = std::move(done)](const Value& answer) {
        if (Service::succeeded(answer)) _ruxFight.syncFirstSimplifyReport(answer["data"]);
        // Called for a failed answer too, so the caller isn't left waiting; the reports known
        // before then stay.
        if (done) done();
      },
      {}, waiting);
}

void RuxFightSystem::requestRoundBoxReward(int round) {
  _service.ask(kRoundBoxReward, {round}, [this, round](const OpenedBox& box) {
    // A state of -1 marks a box whose rewards have been handed out; requestOneKeyRuxFight() sets
    // the same.
    _ruxFight.syncRoundBoxState(round, -1);
    dispatch(EVT_RUXFIGHT_GETREWARD_SUCC, box.rewards.read());
  });
}

void RuxFightSystem::requestOneKeyRuxFight() {
  _service.ask(kOnekeyReward, {}, [this](const Written<std::map<std::string, Rewards>>& told) {
    const std::map<std::string, Rewards> boxes = told.read();
    // The answer is keyed by the round as text, so "3" marks the box of round 3. The keys must be
    // numbers, because std::stoi throws on other text.
    for (const auto& [round, rewards] : boxes) _ruxFight.syncRoundBoxState(std::stoi(round), -1);
    // Listeners can't take this event as proof that a team has changed, because it also follows
    // the opening of the boxes.
    dispatch(EVT_RUXFIGHT_TEAMUP_SUCC);
    popup(kRuxFightOnekeyRewardView, {boxes});
  });
}

void RuxFightSystem::requestInSystemPulse(const std::string& funcName) {
  _service.ask(kInSystemPulse, {funcName}, {}, {}, Service::Waiting::Hidden);
}

void RuxFightSystem::requestTourVsShow(Done done, Service::Waiting waiting) {
  _service.send(
      kTourVsShow, {},
      [this, done = std::move(done)](const Value& answer) {
        if (Service::succeeded(answer)) {
          const Value& data = answer["data"];
          // Emptied before the three parts are read from the same answer, so that no highlights of
          // an earlier one remain. A failed answer doesn't get here and leaves the old reports in
          // place.
          _ruxFightReport.initData();
          _ruxFightReport.synchronize(data);
          _ruxFightReport.syncWonderfulReport(data);
          _ruxFightReport.syncWatchTour(data);
        }
        if (done) done();
      },
      {}, waiting);
}

void RuxFightSystem::requestWatchTourVsShow(const RuxReplay& record, Service::Waiting waiting) {
  // Checked before asking, so that no request goes out for a replay that couldn't start now.
  if (!mayFight(client())) return;
  _service.ask(
      kWatchTourVsShow, {record.index, record.reportId},
      [this, record](const WatchedHighlight& told) {
        // The watched list is updated before the battle starts, and even if the fight's records
        // can't be restored.
        _ruxFightReport.syncWatchTour(writeFields(told));
        enterBattle(told.fight.read(), record);
      },
      {}, waiting);
}

void RuxFightSystem::requestBattleRecord(const RuxReplay& record, Service::Waiting waiting) {
  if (!mayFight(client())) return;
  // Unlike requestWatchTourVsShow(), this sends just the report's id and leaves the watched list
  // untouched.
  _service.ask(
      kBattleRecord, {record.reportId},
      [this, record](const RecordedFight& told) { enterBattle(told.fight.read(), record); }, {}, waiting);
}

void RuxFightSystem::requestOddPlayerList(Done done) {
  _service.ask(kOddPlayerList, {}, [this, done = std::move(done)](const Odds& told) {
    _ruxFight.syncOddPlayerList(told.odds.read());
    if (done) done();
  });
}

void RuxFightSystem::requestBets(const RuxFightOddPlayer& on, int bettingType, Done done, Done fallen) {
  _service.ask(
      kBets, {on.rid, bettingType, on.odd},
      [this, done = std::move(done)](const Odds& told) {
        showTip(text("RuxFight_Gamble_Tip"));
        // The answer carries the odds along with the new bet, so `done` can already rely on
        // isBettingFinished().
        _ruxFight.syncOddPlayerList(told.odds.read());
        if (done) done();
      },
      std::move(fallen));
}

// --- fights

std::string RuxFightSystem::getSeenWinner(const std::string& reportId) const {
  // Known once a replay of the report has been started in this contest; until then the name is
  // empty.
  const auto seen = _seenWinners.find(reportId);
  return seen == _seenWinners.end() ? std::string() : seen->second;
}

// Turns a recorded fight into a replay that the player watches without steering it. Returns false,
// with nothing started or noted, when the records are missing or can't be restored.
bool RuxFightSystem::enterBattle(const ArenaFight& fight, const RuxReplay& record) {
  // Shared, because the battle goes on using the records after this method has returned.
  const auto restored = std::make_shared<BattleRecorder>();
  if (fight.records.isNull() || !restored->restoreRecords(fight.records)) return false;
  ConfigReader& config = world().config();
  auto& settings = get<SettingSystem>();
  // One hero at most on both sides makes it a 1v1; two on either side are enough for the 3v3
  // configuration.
  const bool preContest = fight.report.attacker.heroes.size() <= 1 && fight.report.defender.heroes.size() <= 1;
  BattlePlay play;
  play.records = restored;
  // Comes before the assignments to the options below, so that place, music and buttons set there
  // prevail over the configuration.
  takeBattleConfig(config.row<"BattleConfig">(
                       makeRuxConfig(world(), preContest ? kRuxMode1V1 : kRuxMode3V3)["StageBattleConfig"].view()),
                   play.options);
  const auto background = config.row<"Background">(config.constant("RUX_Background").view());
  play.options.place = background["BackgroundPic"].text();
  play.options.music = background["BackgroundMusic"].text();
  // A record that names no main player is seen from the player's own side.
  const std::string main = record.mainPlayerId.empty() ? world().get<Player>().getRid() : record.mainPlayerId;
  // If the main player is neither of the two, the attacker's side is shown.
  play.player = (fight.report.defender.rid == main ? fight.report.defender : fight.report.attacker).rid;
  play.options.title = fight.report.title(main);
  // Noted as the replay starts, so the name is there even if the player skips to the end.
  _seenWinners[record.reportId] = (fight.report.won ? fight.report.attacker : fight.report.defender).nickname;
  play.options.speed = settings.getBattleSetting(SettingBattleTypes::kRUX).speed;
  // The remembered speed may be one that this battle doesn't offer; the first offered one replaces
  // it. The list of speeds must not be empty here.
  if (std::ranges::find(play.options.speeds, play.options.speed) == play.options.speeds.end())
    play.options.speed = play.options.speeds.front();
  play.options.autoPlay = true;
  play.options.autoButton.shown = false;
  play.options.pauseButton.shown = false;
  play.options.skipButton.waitTips = "Arean_Text117";
  // Holds the settings by reference, so they must outlive the battle. A speed chosen during a
  // replay is remembered for the next one.
  play.speedChanged = [&settings](double speed) { settings.setBattleSetting(SettingBattleTypes::kRUX, speed); };
  // Without a view to go back to, the replay returns to the main view, opened at the record's view
  // type.
  play.back = record.back.view.empty() ? Route::to(kRuxFightMainView, {record.viewType}) : record.back;
  playBattle(client(), std::move(play), kRuxPlayerView);
  return true;
}

}  // namespace qel
