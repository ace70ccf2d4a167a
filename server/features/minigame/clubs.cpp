/*
 * Ties the club games to club technology, rankings among members and rewards for tasks and weekly
 * sums. Technology effects are copied into the player's data, and clubRanking reads each member's
 * best of the current week. clubTasks registers the handlers for a new day, a new week, leaving a
 * club and deeds, while claimClubReward answers claims made by the player. Both ways of paying a
 * weekly step share one mark in the player's data. Where progress is reset, earned rewards are
 * taken and mailed first.
 */
#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/minigame.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/task/model/TaskTableRow.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/features/club/ClubFacts.h"
#include "server/features/club/Clubs.h"
#include "server/features/minigame/Games.h"
#include "server/features/rank/Ranks.h"
#include "server/features/task/TaskBook.h"

namespace qel {
namespace {

using namespace protocol::minigame;
namespace codes = protocol::develop;

const TaskBook kTasks{"Task", "player.taskCenter.clubPlayerTaskManager.workingTasks."};

std::vector<std::string> planeTasks(PlayerData& player) {
  std::vector<std::string> ids = player.world().config().getKeysOfTable("Task");
  std::erase_if(ids, [](const std::string& id) { return !id.starts_with("Club_PlaneTask"); });
  return ids;
}

/// Technology points of clubs that make a game better.
constexpr struct {
  const char *game, *times, *limit, *score;
} kTechPoints[] = {{"ClubGame_Plane", "Club_Plane_Times", "", "Club_Plane_Score"},
                   {"ClubGame_Jump", "Club_Jump_5", "Club_Jump_2", ""}};

/// Writes what a club's technology points add to each game; nothing without a club.
void storeGains(PlayerData& player, const ClubTechnologyList* club) {
  const auto effect = [club](std::string_view point, std::string_view name) {
    // A missing club and an unknown point both give 0.
    const ClubTechPoint* found = club ? club->getPointById(point) : nullptr;
    return found ? found->getTechPointParameter(name) : 0;
  };
  // Each game in the table is written even without a club, so zeros replace the gains of a club
  // that the player has left.
  for (const auto& point : kTechPoints)
    player.set(kClubGames + point.game + ".club",
               Value::map({{"times", effect(point.times, "times")},
                           {"scoreBuff", effect(point.score, "scoreBuff")},
                           {"limit", Value::map({{"IR_Gold", effect(point.limit, "limit.IR_Gold")}})}}));
}

// Returns the value that clubRanking sorts by, or 0 for a member without a score this week, who
// then gets no place. Neighbours are asked through neighbourBest, other members through their
// stored data.
double scoreOf(Server& server, const std::string& game, std::string_view roleId) {
  const std::int64_t monday = rankingMonday(server.world());
  if (const Neighbour* one = server.get<Neighbours>().neighbour(roleId)) {
    const auto& time = server.world().get<TimeUtil>();
    return neighbourBest(server.world(), game, *one, monday, time.getWeek(time.now()) == 1);
  }
  // A player who has stayed away still has the best score of an earlier week.
  const Value played = server.read(roleId, kClubGames + game);
  if (played["week"].integer() != monday) return 0;
  // For example, 120 points in 360 seconds give 120 + 0.999 * 0.9 = 120.8991, and in 1800 seconds
  // 120.4995, so the quicker play ranks higher.
  return rankingValue(played["weeklyHighScore"].number(), played["weeklyHighScoreSeconds"].number());
}

// The steps lie under one common key, so the weekly reset clears all their marks by removing
// "weeklyRewardedScore".
std::string takenPath(const BasicClubGame& kites, double step) {
  return kClubGames + kites.getId() + ".weeklyRewardedScore." + numberText(step);
}

Rewards contentOf(PlayerData& player, std::string_view reward) {
  return RewardSystem(player.world()).getContent(reward);
}

/// Returns the rewards of the club's daily tasks that the player has earned and not claimed, and marks them as claimed.
std::vector<Rewards> takeTasks(PlayerData& player) {
  std::vector<Rewards> left;
  for (const std::string& id : planeTasks(player))
    if (kTasks.take(player, id) == GS_SUCCESS)
      left.push_back(contentOf(player, player.world().config().row<TaskTableRow>(id).reward));
  return left;
}
/// Returns the rewards for the week's sum of scores that the player has earned and not claimed, and marks them as
/// claimed.
std::vector<Rewards> takeSteps(PlayerData& player) {
  std::vector<Rewards> left;
  const auto& kites = *dynamic_cast<const ClubPlaneGame*>(
      player.world().get<ClubMiniGameList>().getGameByType(MiniGameType::kPlaneWar));
  for (const ClubPlaneGameScore& step : kites.getReadySteps()) {
    // The same mark that claimClubReward checks, so a step that was mailed can't be claimed again
    // in that week, even from another club.
    player.set(takenPath(kites, step.amount), true);
    left.push_back(contentOf(player, step.rewardId));
  }
  return left;
}

// Merges everything into a single mail, and sends none when nothing is left.
void mailRewards(PlayerData& player, const std::vector<Rewards>& left) {
  if (!left.empty()) sendMail(player, "Mail_Task_Left", {}, writeFields(RewardSystem::mergeRewards(left)));
}

}  // namespace

// Stores a copy of the gains: the written values stay as they are until this or storeGains runs
// again.
void storeClubGains(Server& server, PlayerData& player) {
  const auto club = server.get<Clubs>().of(player);
  if (!club) return storeGains(player, nullptr);
  const ClubTechnologyList technology = technologyOf(server, *club);
  storeGains(player, &technology);
}

// Ranks count from 1, and `from` and `to` are both included. The player's own row is returned as
// "self" even outside that range: with 1 to 10 and the player in place 14, there are ten rows and
// a "self" of rank 14. "self" stays empty without a score, and "total" counts all places, not just
// the rows returned.
Value clubRanking(Server& server, PlayerData& player, const std::string& game, int from, int to) {
  struct Place {
    double score;
    std::string roleId;
  };
  std::vector<Place> places;
  if (const auto club = server.get<Clubs>().of(player))
    for (const auto& [roleId, member] : club->members)
      if (const double score = scoreOf(server, game, roleId); score > 0) places.push_back({score, roleId});
  // Stable, so members with equal values keep their order in the club's list.
  std::ranges::stable_sort(places, [](const Place& one, const Place& other) { return one.score > other.score; });
  Value rows = Value::list(), self;
  const auto& town = server.get<Neighbours>();
  for (std::size_t i = 0; i < places.size(); ++i) {
    const int rank = static_cast<int>(i) + 1;
    const bool own = places[i].roleId == player.roleId();
    if (!own && (rank < from || rank > to)) continue;
    Value row = rankRow(rank, town.resident(places[i].roleId));
    // Drops the fraction for the time, which serves only the sorting.
    row.set("value", floorFixed(places[i].score));
    if (own) self = row;
    if (rank >= from && rank <= to) rows.push(row);
  }
  return Value::map({{"rows", rows}, {"self", self}, {"total", places.size()}});
}

void clubTasks(Server& server) {
  server.onNewDay([&server](PlayerData& player) {
    storeClubGains(server, player);
    if (server.get<Clubs>().of(player)) mailRewards(player, takeTasks(player));
    // Comes after takeTasks, so that yesterday's earned rewards are mailed before the tasks start
    // again. It also runs for players without a club.
    for (const std::string& id : planeTasks(player)) kTasks.beginAnew(player, id);
  });
  resetBy(server, "WeeklyReward_Activity", [&server](PlayerData& player) {
    // Must precede the loop, which removes the weekly sums and the marks of steps already taken.
    if (server.get<Clubs>().of(player)) mailRewards(player, takeSteps(player));
    for (const auto& [id, game] : player.world().get<ClubMiniGameList>().getList())
      for (const char* sum : {"weeklyHighScore", "weeklyHighScoreSeconds", "weeklyTotalScore", "weeklyRewardedScore"})
        player.remove(kClubGames + id + "." + sum);
  });
  // Claims are refused without a club, so what was earned is mailed on leaving. Tasks and steps go
  // out as separate mails.
  server.get<Clubs>().onLeaving([](PlayerData& player, Club&) {
    mailRewards(player, takeTasks(player));
    mailRewards(player, takeSteps(player));
    storeGains(player, nullptr);
  });
  server.onDeed([](PlayerData& player, const Deed& deed) { kTasks.count(player, deed); });
}

Answer claimClubReward(Server& server, PlayerData& player, const ClubPlaneGame& kites, const Value& params) {
  if (!server.get<Clubs>().of(player)) return Answer::refuse(codes::kLocked);
  if (params["op"].view() == "task") {
    const Answer claimed = kTasks.claim(player, params["taskId"].text());
    return claimed.resCode == GS_SUCCESS ? Value::map({{"reward", claimed.data["rewards"]}}) : claimed;
  }
  // The client's score only selects a step; whether it was reached is decided by the stored weekly
  // sum.
  const ClubPlaneGameScore* step = kites.getScoreList().getDataByScore(params["score"].number());
  if (!step || kites.getWeeklyTotalScore() < step->amount) return Answer::refuse(kNotReached);
  // Built from the step's own amount rather than the number sent, so that the key matches the one
  // in takeSteps.
  const std::string taken = takenPath(kites, step->amount);
  if (player.at(taken).present()) return Answer::refuse(codes::kAlreadyDone);
  player.set(taken, true);
  return Value::map({{"reward", give(player, step->rewardId)}});
}

}  // namespace qel
