// Games that visit for some days, as activities: their plays, tasks and rankings.
#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/develop.h"
#include "protocol/minigame.h"
#include "protocol/rank.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/features/activity/Activities.h"
#include "server/features/activity/ActivityTasks.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/minigame/Games.h"
#include "server/features/rank/Ranks.h"
#include "server/features/task/TaskBook.h"
#include "server/neighbours/Neighbours.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {

using namespace protocol::minigame;

namespace {

constexpr const char* kSarviksRun = "Act_Sarvik";

// The book of a visit's tasks, with their state under taskList. beginVisit starts the final tasks
// in it and act claims from it, so both must use the same path.
TaskBook bookAt(const std::string& path) { return {"ActivityTask", path + "taskList."}; }

// Sets back what an earlier visit may have left: the scores that the ranking reads, the step and
// what was caught. The final tasks are begun one by one here, besides what activitytasks::begin
// does.
void beginVisit(PlayerData& player, const std::string& path, const ActivityRow& row) {
  for (const char* none : {"highestScore", "highestScoreSeconds", "totalScore"}) player.set(path + none, 0);
  player.set(path + "step", 1);
  player.remove(path + "caught");
  activitytasks::begin(player, path, row);
  for (const Value& task : row.activityConfig["finalTasks"].items()) bookAt(path).begin(player, task.text());
}

// Fills up the plays of the day and sets the daily counters back. Each code in MaxReward has its
// own counter under dailyReward, which starts at 0 again.
void newDay(PlayerData& player, const std::string& path, const ActivityRow& row) {
  player.set(path + "curTimes", row.activityConfig["maxTimes"]);
  player.set(path + "buyTimes", 0);
  player.set(path + "isLimitReward", false);
  for (const auto& [code, most] : row.activityConfig["MaxReward"].members())
    player.set(path + "dailyReward." + std::string(code), 0);
}

// Leads a request to the games or to the task book, depending on doActivityType. The path is
// needed just for claiming tasks; the games are asked by the id of the activity.
Answer act(MiniGames& games, PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const std::string id = row.id;
  switch (param["doActivityType"].integer()) {
    case kBegin:
    case kRunnerBegin:
      return games.start(player, id);
    case kBuy:
      return games.buy(player, id);
    case kResult: {
      // A copy, because the field that chose this case is taken out before the rest goes to the
      // games as the report.
      Value report = param;
      report.erase("doActivityType");
      return games.finish(player, id, report);
    }
    case kBuyAndBegin: {
      // The play starts only if the purchase succeeded. Otherwise the refusal of the purchase is
      // the answer.
      const Answer bought = games.buy(player, id);
      return bought.resCode == GS_SUCCESS ? games.start(player, id) : bought;
    }
    case kGetReward:
    case kGetCumulative: {
      const Answer claimed = bookAt(path).claim(player, param["taskId"].text());
      // The goods are passed on as "reward", though the claim calls them "rewards". A refusal goes
      // through unchanged.
      return claimed.resCode == GS_SUCCESS ? Value::map({{"reward", claimed.data["rewards"]}}) : claimed;
    }
    default:
      return Answer::refuse(protocol::develop::kBadRequest);
  }
}

// The score that a neighbour has in the running visit, or 0 while the game is away. The opening
// time is passed on, so the draws belong to this visit, and less than a day after it counts as the
// first day.
double likelyScore(World& world, const std::string& id, const Neighbour& one) {
  const ActivityWindow window = activityWindow(world, id);
  const std::int64_t now = world.get<TimeUtil>().now();
  if (!window.holds(now)) return 0;
  return neighbourBest(world, id, one, window.open, now - window.open < TimeUtil::kDaySeconds);
}

// The ranking is added, filled, read and paged under this key, so these places must all build it
// here.
std::string rankingOf(const std::string& id) { return protocol::rank::listKey(protocol::rank::kMiniGame, id); }

/// Adds what neighbours mention when they talk of a game: {game, gameId, score}.
void addFacts(World& world, const std::string& id, const Neighbour& one, Value& facts) {
  facts.set("game", world.strings().get(world.config().row<ActivityRow>(id).title));
  facts.set("gameId", miniGameSettings(world, id)["MiniGameConfig"]["type"]);
  facts.set("score", likelyScore(world, id, one));
}

/// Whole days since the game's visit began; -1 while the game doesn't visit.
std::int64_t daysOfVisit(World& world, const std::string& id) {
  const ActivityWindow window = activityWindow(world, id);
  const std::int64_t now = world.get<TimeUtil>().now();
  // The division drops the part of a day: a day and a half after the opening gives 1, which is the
  // second day.
  return window.holds(now) ? (now - window.open) / TimeUtil::kDaySeconds : -1;
}

/// On the second day of a visit the neighbour who leads its ranking talks of that, as long as nobody is better.
void tellWhoLeads(Server& server, const std::string& id) {
  if (daysOfVisit(server.world(), id) != 1) return;
  // Asked once now and again by isStillTrue below. It holds its own copy of the id, because the
  // news outlives this call.
  const auto leader = [&server, id] { return server.get<Ranks>().leaderOf(rankingOf(id)); };
  auto& neighbours = server.get<Neighbours>();
  const std::string first = leader();
  const Neighbour* one = neighbours.neighbour(first);
  // The leader may be someone who isn't a neighbour, or there may be none; then there is nothing
  // to tell.
  if (!one) return;
  Value facts = Value::map();
  addFacts(server.world(), id, *one, facts);
  neighbours.addNews({.roleId = first, .occasion = "FairFirst", .facts = facts, .isStillTrue = [leader, first] {
                        return leader() == first;
                      }});
}

void addDebug(Server& server) {
  auto& debug = server.get<DebugOperations>();
  // Shared by two debug operations: 563 always fills the ranking of the one fixed activity, while
  // 568 takes the activity from the typed values.
  const auto fillRanking = [&server](const std::string& id, const Value& values) {
    return server.get<Ranks>().fillWithNeighbours(rankingOf(id), values["count"].asInt(), 1, values["score"].number());
  };
  debug.add(563, [fillRanking](PlayerData&, const Value& values) { return fillRanking(kSarviksRun, values); });
  debug.add(564, [](PlayerData& player, const Value&) {
    return changeRunning(player, "MINIGAME", [&](const std::string& path, const ActivityRow& row) {
      // Other running activities of this kind are passed over, so only the plays of this one are
      // filled up.
      if (row.id == kSarviksRun) player.set(path + "curTimes", row.activityConfig["maxTimes"]);
    });
  });
  debug.add(568, [fillRanking](PlayerData&, const Value& values) {
    return fillRanking(values["activityId"].text(), values);
  });
}

/// Lets neighbours take part in a visit: they have places in its ranking and talk of their scores.
void addNeighbours(Server& server, const std::string& id) {
  // Seconds after 05:00
  constexpr int kEvening = 15 * 3600;
  // 15 hours after 05:00 is 20:00. The task runs each day, and tellWhoLeads itself picks out the
  // second day of the visit.
  every(server, "minigame.first." + id, TimeUtil::kDaySeconds, kEvening,
        [&server, id](std::int64_t) { tellWhoLeads(server, id); });
  // A neighbour talks of a score when it is new: rich ones play on the first day, all others on the second.
  server.get<SmallTalk>().addFacts([&server, id](const Neighbour& one, Value& facts) {
    // While the game is away, daysOfVisit is -1 and fits neither case, so nothing is said.
    if (daysOfVisit(server.world(), id) == (one.rich() ? 0 : 1)) addFacts(server.world(), id, one, facts);
  });
  // Players are ranked by their stored best score together with the seconds it took, neighbours by
  // the score worked out for them. The value of a row is rounded down before it is shown.
  server.get<Ranks>().add(
      rankingOf(id),
      {.person =
           [path = protocol::activity::kActivityMap + id](PlayerData& player) {
             return rankingValue(player.at(path + ".highestScore").number(),
                                 player.at(path + ".highestScoreSeconds").number());
           },
       .neighbour = [&server, id](const Neighbour& one, double) { return likelyScore(server.world(), id, one); },
       .more = [](std::string_view, Value& row) { row.set("value", floorFixed(row["value"].number())); },
       .since = [&server, id] { return activityWindow(server.world(), id).open; }});
}

}  // namespace

// Works out a neighbour's score without any play. If the last reward step is at 1000, the highest
// possible score is 1200 and the draws are 0.9 and 0, the wish is 1140, but the hand allows 1200 *
// 0.925 * 0.85 = 943.5. In steps of 10 that becomes 940. On the first day, neighbours who aren't
// rich have 0.
double neighbourBest(World& world, const std::string& id, const Neighbour& one, std::int64_t since, bool firstDay) {
  if (firstDay && !one.rich()) return 0;
  // The share of the highest possible score that a neighbour reaches at most.
  constexpr double kBestShare = 0.925;
  const Value& settings = miniGameSettings(world, id);
  const Value& steps = settings["ScoreReward"];
  // The last entry counts as the top, so ScoreReward must not be empty and its scores must rise.
  const double top = steps.at(steps.size() - 1)["score"].number();
  // Different for each neighbour, so that the best ones don't all have the same score.
  const double share = kBestShare * (0.85 + 0.15 * one.randomFor(id + ".hand", since));
  const double score =
      std::min(top * (0.15 + 1.1 * one.randomFor(id, since)), settings["MaxScore"]["most"].number() * share);
  // Scores are rounded down to a multiple of the step, which is 10 if the settings name none.
  const double step = settings["MaxScore"]["step"].number(10);
  return floorFixed(score / step) * step;
}

void visits(Server& server) {
  auto& games = server.get<MiniGames>();
  server.get<Activities>().add(
      "MINIGAME",
      {.begin = beginVisit,
       .newDay = newDay,
       .deed = activitytasks::count,
       .act = [&games](PlayerData& player, const std::string& path, const ActivityRow& row,
                       const Value& param) { return act(games, player, path, row, param); },
       .actAfterEnd = [&games](PlayerData& player, const ActivityRow& row, const Value& param) -> Answer {
         // A play may outlast the visit, so its result is still taken after the end, while other
         // requests are refused. The empty path does no harm, because the case for results doesn't
         // use it.
         const bool played = param["doActivityType"].integer() == kResult;
         return played ? act(games, player, "", row, param) : Answer::refuse(kGameGone);
       },
       .end = [](PlayerData& player, const std::string& path,
                 const ActivityRow& row) { mailUnclaimed(player, row, activitytasks::takeUnclaimed(player, path)); }});
  // Brings this game's own report into the general form that finish takes.
  server.handle(kCircusResult, [&games](PlayerData& player, const HoopsReport& asked) {
    return games.finish(player, asked.activityId, Value::map({{"score", asked.score}, {"ended", asked.ended}}));
  });
  server.handle(kCircusRank, [&server](PlayerData& player, const HoopsPage& asked) -> Answer {
    const std::string board = rankingOf(asked.activityId);
    auto& ranks = server.get<Ranks>();
    // A reversed range or an activity without a ranking is refused before a page is asked for.
    if (asked.end < asked.start || !ranks.has(board)) return Answer::refuse(protocol::develop::kBadRequest);
    return ranks.page(player, board, static_cast<int>(asked.start), static_cast<int>(asked.end));
  });
  addDebug(server);
  // Games with a row in ClubGame are left out here: they get no visit ranking and no talk of
  // neighbours.
  for (const std::string& id : miniGameIds(server.world()))
    if (!server.world().config().row<"ClubGame">(id).isMap()) addNeighbours(server, id);
}

}  // namespace qel
