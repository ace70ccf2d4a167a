/*
 * Ranks players by the score of their draws, for the types in LimitRecruitActivity::kTypes, with
 * score boxes and tasks beside the ranking. A draw pays first, then raises the player's own
 * `score`, copies it to the stored run that players share, and calls `refresh`, which writes the
 * list `lb` and the player's place `pr`. Neighbours' scores are computed from the time whenever a
 * standing is needed, and are stored just by the debug operation. `end` mails tasks and boxes,
 * then a prize for the final place.
 */
#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "qel/gameplay/recruit/model/LimitRecruitActivity.h"
#include "server/core/Goods.h"
#include "server/core/StoredRecords.h"
#include "server/features/activity/ActivityTasks.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/develop/Draws.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

/// The scores of players in one run of the activity, by role id. They are kept after the run, because players who come
/// back later still get their prizes.
struct LimitRecruitRun {
  std::map<std::string, int> scores;
  FIELDS(scores)
};

/// A ranking by the number of recruits that players have drawn. Rich neighbours, whom the server plays, take part: each
/// reaches a certain number of draws by the last day. Equal scores share the better place, so that nobody has to draw
/// more than the others.
class LimitRecruitRanking {
 public:
  explicit LimitRecruitRanking(Server& server) : _server(server) {}

  // Expects the time stamps of the run to be set under `path`: the finish is copied to `closeTs`,
  // and the opening becomes part of the run's id. `refresh` comes last, since it shows the score
  // that is reset here.
  void begin(PlayerData& player, const std::string& path, const ActivityRow& row) {
    activitytasks::begin(player, path, row);
    player.set(path + "score", 0);
    player.set(path + "obtainedRewardBoxes", Value::map());
    player.set(path + "closeTs", player.at(path + "timeStamp.finishTs"));
    forgetOldRuns(row, player.world().serverMillis());
    refresh(player, path, row);
  }

  void refresh(PlayerData& player, const std::string& path, const ActivityRow& row) {
    const Run run = runOf(player, path, row);
    const double now = static_cast<double>(player.world().serverMillis());
    const std::vector<Entry> all = standing(run, now);
    Value first = Value::list();
    for (const Entry& entry : all) {
      if (first.size() == static_cast<std::size_t>(row.activityConfig["rankAmount"].integer())) break;
      first.push(Value::map({{"rank", placeOf(all, entry.score)},
                             {"rid", entry.roleId},
                             {"nickname", _server.get<Neighbours>().resident(entry.roleId).name},
                             {"value", entry.score}}));
    }
    const auto score = player.at(path + "score").asInt();
    player.set(path + "lb", first);
    // A player without a score has no place and gets -1.
    player.set(path + "pr", Value::map({{"rank", score > 0 ? placeOf(all, score) : -1}, {"value", score}}));
  }

  /// kDraw draws heroes from the pool {drawCardId}. kTakeBox takes the reward box for a {score}. kClaimTask claims the
  /// reward of a task {taskId}.
  Answer act(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
    switch (param["doActivityType"].integer()) {
      case LimitRecruitActivity::kDraw:
        return draw(player, path, row, param["drawCardId"].text());
      case LimitRecruitActivity::kTakeBox:
        return takeBox(player, path, row, param["score"]);
      case LimitRecruitActivity::kClaimTask:
        // The request's own operation number is kClaimTask, so it is rebuilt with the general
        // kClaim before the tasks see it.
        return activitytasks::claim(
            player, path, row, Value::map({{"doActivityType", BaseActivity::kClaim}, {"taskId", param["taskId"]}}));
      default:
        return Answer::refuse(codes::kBadRequest);
    }
  }

  /// A debug operation: gives the first neighbours this score.
  void pretend(PlayerData& player, const std::string& path, const ActivityRow& row, int count, int score) {
    // A stored score replaces the computed one, because `standing` passes over neighbours that are
    // already in the map. A count above the size of the town is cut.
    auto& scores = _runs.edit(runOf(player, path, row).id).scores;
    for (int number = 1; number <= std::min(count, Neighbours::kPerTown); ++number)
      scores[_server.get<Neighbours>().roleId(number)] = score;
    refresh(player, path, row);
  }

  void end(PlayerData& player, const std::string& path, const ActivityRow& row) {
    const auto& recruiting = modelOf<LimitRecruitActivity>(player, row);
    Value left = activitytasks::takeUnclaimed(player, path);
    const std::vector<LimitRecruitActivity::Box> boxes = recruiting.getScoreRewardList();
    for (const LimitRecruitActivity::Box& box : boxes) {
      if (box.status != ActivityTaskStatus::kFinishNotGet) continue;
      addReward(left, player, box.rewardId);
      player.set(path + "obtainedRewardBoxes." + std::to_string(box.score), 1);
    }
    mailUnclaimed(player, row, left);
    // Without a score there is no prize for a place, but tasks and boxes have been mailed by now.
    if (recruiting.getCurScore() == 0) return;
    const Run run = runOf(player, path, row);
    // Judged at the finish and not at the time of the call, so a player who comes back late meets
    // neighbours with their full number of draws. A place that the reward list doesn't contain
    // brings nothing.
    const int place = placeOf(standing(run, run.finish), recruiting.getCurScore());
    const auto prize = recruiting.getRewardList().find(place);
    if (prize == recruiting.getRewardList().end()) return;
    Value rewards = Value::list();
    addReward(rewards, player, prize->second.rewardId);
    mailPlacePrize(player, path, row, place, rewards);
  }

 private:
  struct Run {
    std::string id;
    // Server ms
    double open = 0, finish = 0;
    // The score for one draw, and the largest number of draws that a neighbour makes.
    int once = 0, most = 0;
  };
  struct Entry {
    std::string roleId;
    int score = 0;
  };

  // The opening time is part of the id, so two runs of one activity row keep separate scores.
  // `forgetOldRuns` reads the time back out of the id, so both have to agree on its form.
  static Run runOf(PlayerData& player, const std::string& path, const ActivityRow& row) {
    const Value& settings = row.activityConfig;
    const double open = player.at(path + "timeStamp.openTs").number();
    return {row.id + "." + numberText(open), open, player.at(path + "timeStamp.finishTs").number(),
            settings["OnceScore"].asInt(), settings["most"].asInt()};
  }

  /// Everybody who has a score at the time `now`, in server milliseconds, the highest first.
  std::vector<Entry> standing(const Run& run, double now) const {
    constexpr int kFewest = 5;
    std::vector<Entry> all;
    const LimitRecruitRun* people = _runs.find(run.id);
    if (people)
      for (const auto& [roleId, score] : people->scores) all.push_back({roleId, score});
    const auto& town = _server.get<Neighbours>();
    // The share of the run that is over: with open 1000 and finish 5000, a `now` of 2000 gives
    // 0.25. The clamp holds it at 0 before the opening and at 1 after the finish, and the lower
    // limit of 1.0 prevents a division by zero.
    const double passed = std::clamp((now - run.open) / std::max(run.finish - run.open, 1.0), 0.0, 1.0);
    for (int number = 1; number <= Neighbours::kPerTown; ++number) {
      const std::string roleId = town.roleId(number);
      const Neighbour* one = town.neighbour(roleId);
      if (!one || !one->rich() || (people && people->scores.contains(roleId))) continue;
      // The target for the whole run, starting from 5: with `most` 20 and a random number of 0.5
      // it is 5 + 0.5 * 16 = 13 draws. The key is the opening time and not `now`, so that the
      // target belongs to the run and not to the moment of asking.
      const double draws =
          kFewest + one->randomFor("casting", static_cast<std::int64_t>(run.open)) * (run.most - kFewest + 1);
      // Rounded before and after scaling, so scores move in whole draws: 13 * 0.25 = 3.25 counts
      // as 3. Neighbours still at 0 are left out.
      const int drawn = static_cast<int>(floorFixed(floorFixed(draws) * passed));
      if (drawn > 0) all.push_back({roleId, drawn * run.once});
    }
    std::ranges::stable_sort(all, [](const Entry& a, const Entry& b) { return a.score > b.score; });
    return all;
  }

  // Counts the higher scores: with 50, 30, 30 and 10, both 30s are second and 10 is fourth. The
  // score itself need not be in the list.
  static int placeOf(const std::vector<Entry>& all, int score) {
    return 1 + static_cast<int>(std::ranges::count_if(all, [score](const Entry& one) { return one.score > score; }));
  }

  Answer draw(PlayerData& player, const std::string& path, const ActivityRow& row, const std::string& pool) {
    const Recruit recruit(player.world());
    if (recruit.pool(pool)["OfActivity"].view() != row.id) return Answer::refuse(codes::kBadRequest);
    Answer answer = develop::payAndDraw(player, pool);
    if (answer.resCode != GS_SUCCESS) return answer;
    const auto& recruiting = modelOf<LimitRecruitActivity>(player, row);
    // At getMostScore the score stops growing, though draws are still paid for and made.
    const int score = std::min(recruiting.getCurScore() + recruit.timesOfDraw(pool) * recruiting.getOnceScore(),
                               recruiting.getMostScore());
    player.set(path + "score", score);
    // The run holds the total and not the increase, so the entry is overwritten. This has to
    // happen before `refresh` builds the standing, or the list would lag one draw behind.
    _runs.edit(runOf(player, path, row).id).scores[player.roleId()] = score;
    refresh(player, path, row);
    return answer;
  }

  static Answer takeBox(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& score) {
    for (const LimitRecruitActivity::Box& box : modelOf<LimitRecruitActivity>(player, row).getScoreRewardList()) {
      if (box.score != countOf(score)) continue;
      if (box.status == ActivityTaskStatus::kGet) return Answer::refuse(codes::kAlreadyDone);
      if (box.status != ActivityTaskStatus::kFinishNotGet) return Answer::refuse(codes::kConditionMissing);
      player.set(path + "obtainedRewardBoxes." + std::to_string(box.score), 1);
      return Value::map({{"rewards", give(player, box.rewardId)}});
    }
    return Answer::refuse(codes::kBadRequest);
  }

  /// Deletes the scores of runs that began more than 120 days ago. For players who come back even later, the places are
  /// worked out among neighbours alone.
  void forgetOldRuns(const ActivityRow& row, std::int64_t now) {
    // In milliseconds, like the opening times in the ids: 120 days of seconds, times 1000.
    constexpr double kRemembered = 120'000.0 * TimeUtil::kDaySeconds;
    // The dot belongs to the prefix, so that a row 7 does not match the runs of a row 70.
    const std::string prefix = row.id + ".";
    for (const std::string& id : _runs.ids())
      if (id.starts_with(prefix) && Value(id.substr(prefix.size())).number() < static_cast<double>(now) - kRemembered)
        _runs.erase(id);
  }

  Server& _server;
  StoredRecords<LimitRecruitRun> _runs{_server, "casting"};
};

}  // namespace

namespace kinds {

void limitRecruit(Server& server) {
  auto& recruiting = server.get<LimitRecruitRanking>();
  // Turns a member function into a handler. The ranking is captured by reference, so it has to
  // live as long as the handlers.
  const auto with = [&recruiting](auto work) {
    return [&recruiting, work](PlayerData& player, const std::string& path, const ActivityRow& row) {
      (recruiting.*work)(player, path, row);
    };
  };
  const Activities::Kind kind = {
      .begin = with(&LimitRecruitRanking::begin),
      .newDay = with(&LimitRecruitRanking::refresh),
      .deed = activitytasks::count,
      .refresh = with(&LimitRecruitRanking::refresh),
      .act = [&recruiting](PlayerData& player, const std::string& path, const ActivityRow& row,
                           const Value& param) { return recruiting.act(player, path, row, param); },
      .end = with(&LimitRecruitRanking::end)};
  // The types share one ranking object; their runs are told apart by the row id at the start of
  // the run id.
  for (const std::string_view type : LimitRecruitActivity::kTypes)
    server.get<Activities>().add(std::string(type), kind);
  server.get<DebugOperations>().add(373, [&recruiting](PlayerData& player, const Value& values) {
    return changeRunning(player, LimitRecruitActivity::kTypes[0], [&](const std::string& path, const ActivityRow& row) {
      recruiting.pretend(player, path, row, countOf(values["count"]), countOf(values["score"]));
    });
  });
}

}  // namespace kinds
}  // namespace qel
