/*
 * Runs a weekly contest between clubs by hooking three kinds of activity into Activities: a
 * player's own tasks, the tasks of his club and the ranking of clubs. A deed of a player changes
 * the record of his club in `_results`, while the shares of neighbours are worked out afresh at
 * each reading. What the client sees is then copied into the player's data. The start of the week,
 * in milliseconds, identifies it everywhere: in the records, the ranking kept in memory and the
 * final places. Those places must be settled before a club's record moves on to a new week,
 * because the record holds scores for one week only.
 */
#include "server/features/myth/MothWeek.h"

#include <algorithm>

#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/myth.h"
#include "qel/gameplay/task/model/TaskGoal.h"
#include "qel/gameplay/task/model/TaskModel.h"
#include "server/core/Goods.h"
#include "server/features/activity/ActivityTasks.h"
#include "server/features/club/Clubs.h"
#include "server/features/myth/LikelyRun.h"
#include "server/features/rank/Ranks.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

/// Where the player's data has both parts of the activity, while there is a Moth Week.
constexpr const char* kRanking = "player.activities.activityMap.Act_MythRank.children.Act_MythRank_Club.";
// Ends with a dot, like `kRanking`, because the handlers append names such as "timeStamp.openTs"
// or "taskList." directly to the path.
constexpr const char* kClubTasks = "player.activities.activityMap.Act_MythRank.children.Act_MythRank_ClubTask.";
// The server's secret with the places of past weeks: {week: {club: place}}
constexpr const char* kPlaces = "myth.weekPlaces";
// The player's secret with the clubs for which a run of his has counted this week: {club: true}
constexpr const char* kClubsWithRuns = "myth.caughtFor";
// In milliseconds, so that it can be added to a week's start and compared with serverMillis().
constexpr std::int64_t kWeek = 7 * TimeUtil::kDaySeconds * 1000;
// How many weeks are remembered, for players who come back late.
constexpr std::size_t kRemembered = 4;
// How many clubs the ranking shows. There are no rewards for lower places.
constexpr std::size_t kShownClubs = 50;

/// What one run of a neighbour adds to the tasks.
const Deed kDeedsOfARun[] = {{"Condi_mythFight", 10}, {"Condi_mythBoss", 1}, {"Condi_mythOpen", 100}};

// The sort is stable: entries with equal scores keep the order in which they were put in. For
// clubs that is the order of byLevel(), for players the stored scores come before the estimated
// ones.
void bestFirst(std::vector<std::pair<std::string, double>>& table) {
  std::ranges::stable_sort(table, [](const auto& a, const auto& b) { return a.second > b.second; });
}

// The result doubles as the week's key in the records. The callers take 0 to mean that there is no
// Moth Week in the player's data.
std::int64_t weekOf(PlayerData& player, const std::string& path) {
  return player.at(path + "timeStamp.openTs").integer();
}

}  // namespace

MothWeek::MothWeek(Server& server) : _server(server), _results(server, "mothWeek") {
  // Wraps a private method in a lambda, so that it can stand in the tables of handlers below. The
  // lambda holds `this`, so the MothWeek has to live as long as Activities may call it.
  const auto with = [this](auto work) {
    return [this, work](PlayerData& player, const std::string& path, const ActivityRow& row) {
      (this->*work)(player, path, row);
    };
  };
  const auto counting = [this](auto work) {
    return [this, work](PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed) {
      (this->*work)(player, path, row, deed);
    };
  };
  const auto post = [](PlayerData& player, const std::string& path, const ActivityRow&) {
    // The letter names the whole week, not the tab on which the tasks stood.
    const auto& whole = player.world().config().row<ActivityRow>("Act_MythRank");
    mailUnclaimed(player, whole, activitytasks::takeUnclaimed(player, path));
  };
  Activities& activities = server.get<Activities>();
  // These tasks belong to one player alone, so the common task functions do all the work and
  // `_results` is not touched.
  activities.add(
      "MythRankPlayerTask",
      {.begin = activitytasks::begin, .deed = activitytasks::count, .act = activitytasks::claim, .end = post});
  // A club's progress changes through other members too, so it is copied into the player's data on
  // each new day and each refresh, not only after his own deeds.
  activities.add("MythRankClubTask",
                 {.begin = activitytasks::begin,
                  .newDay = with(&MothWeek::showTasks),
                  .deed = counting(&MothWeek::countTasks),
                  .refresh = with(&MothWeek::showTasks),
                  .act = activitytasks::claim,
                  .end = [this, post](PlayerData& player, const std::string& path, const ActivityRow& row) {
                    // Brings the tasks up to date, because the others have gone on until the last minute.
                    showTasks(player, path, row);
                    post(player, path, row);
                  }});
  activities.add("MythRankClubRankReward",
                 {.begin = with(&MothWeek::beginRanking),
                  .newDay = with(&MothWeek::showRanking),
                  .deed = counting(&MothWeek::countRun),
                  .refresh = with(&MothWeek::showRanking),
                  .act = [this](PlayerData& player, const std::string& path, const ActivityRow&,
                                const Value& param) { return showPlayers(player, path, param); },
                  .lists = {"clubs"},
                  .end = with(&MothWeek::payPlace)});
  // showTasks() finds the club through clubOf(), so this works only while the player still belongs
  // to the club that he is leaving. Afterwards it returns early for him and the copied values
  // stay.
  server.get<Clubs>().onLeaving([this](PlayerData& player, Club&) {
    // The player keeps what the club's tasks have reached until now.
    if (weekOf(player, kClubTasks) > 0)
      showTasks(player, kClubTasks, _server.world().config().row<ActivityRow>("Act_MythRank_ClubTask"));
  });
}

// --- what clubs have reached

MothWeek::ClubResults MothWeek::resultsOf(const std::string& club, std::int64_t week) const {
  // Returns a copy and stores nothing; a caller that changes it has to write it back with edit().
  // For another week than the stored one, `best` comes back empty and only the tasks' progress is
  // carried over. If week A is stored and B is asked for, A's progress moves into `weeksBefore`
  // and B starts from nothing.
  const ClubResults* kept = _results.find(club);
  if (!kept) return {.week = week};
  if (kept->week == week) return *kept;
  ClubResults other{.week = week, .weeksBefore = kept->weeksBefore};
  other.weeksBefore[std::to_string(kept->week)] = kept->done;
  // Taking the entry out, rather than copying it, keeps a week from standing in both `done` and
  // `weeksBefore`.
  if (const auto known = other.weeksBefore.extract(std::to_string(week))) other.done = known.mapped();
  while (other.weeksBefore.size() > kRemembered) other.weeksBefore.erase(other.weeksBefore.begin());
  return other;
}

double MothWeek::bestRun(const Neighbour& one) const {
  const auto& town = _server.get<Neighbours>();
  const double level = town.level(town.roleId(one.number()));
  double best = 0;
  // The neighbour is taken to play the map that suits him best. Closed maps give 0, so with all of
  // them closed the result is 0 as well.
  for (const std::string& map : _server.world().config().getKeysOfTable("MythMap"))
    best = std::max(best, likelyScore(_server, map, one, level));
  return best;
}

std::vector<const Neighbour*> MothWeek::neighboursWithRuns(const std::string& club, std::int64_t week) const {
  // The share of the week that is over. After three and a half days it is 0.5: a neighbour whose
  // number is 0.3 has had his run, one with 0.8 has not. So runs trickle in over the week, and
  // from its end on the share is at least 1.
  const auto passed = static_cast<double>(_server.world().serverMillis() - week) / static_cast<double>(kWeek);
  const auto& town = _server.get<Neighbours>();
  std::vector<const Neighbour*> out;
  const auto known = _server.get<Clubs>().read(club);
  if (!known) return out;
  for (const auto& [rid, member] : known->members)
    if (const Neighbour* one = town.neighbour(rid);
        one && town.canUse(rid, "Myth_System") && one->randomFor("mothWeek", week) < passed)
      out.push_back(one);
  return out;
}

// Keeps one week's table at a time and returns a reference to it, which the next call may refill.
// Setting `_rankingWeek` to 0 forces a new table, which is needed after each change to stored
// scores.
const MothWeek::Scores& MothWeek::ranking(std::int64_t week) {
  constexpr std::int64_t kAge = 600'000;
  const std::int64_t now = _server.world().serverMillis();
  // The check against `_rankingTime` also drops the table when the server's clock has been set
  // back; otherwise it might stay for much longer than its age allows.
  if (_rankingWeek == week && now >= _rankingTime && now < _rankingTime + kAge) return _ranking;
  _ranking.clear();
  _rankingWeek = week;
  _rankingTime = now;
  // A club's score is the sum of its members' best runs: 480 and 240 make 720. Clubs with a sum of
  // 0 are left out and so have no place.
  for (const auto& [level, club] : _server.get<Clubs>().byLevel()) {
    double score = 0;
    for (const auto& [rid, best] : bestRunsOf(club, week)) score += best;
    if (score > 0) _ranking.emplace_back(club, score);
  }
  bestFirst(_ranking);
  return _ranking;
}

// A stored score takes precedence over the estimate, even when it is lower, so nobody is counted
// twice. endRuns() relies on this when it stores scores for neighbours.
MothWeek::Scores MothWeek::bestRunsOf(const std::string& club, std::int64_t week) const {
  const ClubResults all = resultsOf(club, week);
  Scores players(all.best.begin(), all.best.end());
  for (const Neighbour* one : neighboursWithRuns(club, week))
    if (const std::string rid = _server.get<Neighbours>().roleId(one->number()); !all.best.contains(rid))
      players.emplace_back(rid, bestRun(*one));
  return players;
}

// Returns 0 for a club without a place, which payPlace() passes over.
int MothWeek::placeOf(const std::string& club, std::int64_t week) {
  const auto placed = [&](const Value& places) {
    // Players who had runs for a club that was closed since get the place after the last one.
    const bool hasClosed = _results.find(club) && _server.get<Clubs>().nameOf(club).empty();
    return hasClosed && !places.contains(club) ? static_cast<int>(places.size()) + 1 : places[club].asInt();
  };
  const std::string key = std::to_string(week);
  const Value& known = std::as_const(_server).secret(kPlaces)[key];
  if (known.isMap()) return placed(known);
  Value places = Value::map();
  // The size before the insertion gives the place: the first club gets 1, the second 2. Equal
  // scores still get different places.
  for (const auto& [id, score] : ranking(week)) places.set(id, static_cast<int>(places.size()) + 1);
  // While the week runs the places can still change, so they are only returned, not stored.
  if (_server.world().serverMillis() < week + kWeek) return placed(places);
  Value& all = _server.secret(kPlaces);
  if (!all.isMap()) all = Value::map();
  all.set(key, places);
  tree::keepLast(all, kRemembered);
  return placed(places);
}

// --- the ranking

/// The last week's places are settled before anything of this one can change them.
void MothWeek::beginRanking(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const std::int64_t week = weekOf(player, path);
  const std::string club = _server.get<Clubs>().clubOf(player);
  // The first run stored for the new week replaces the club's old scores, and the old ranking
  // could not be worked out after that. One call to placeOf() fixes the places of all clubs for
  // that week.
  if (const ClubResults* last = _results.find(club); last && last->week != week) placeOf(club, last->week);
  showRanking(player, path, row);
}

void MothWeek::countRun(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed) {
  const std::string club = _server.get<Clubs>().clubOf(player);
  if (deed.kind != kRunEnded || club.empty()) return;
  ClubResults all = resultsOf(club, weekOf(player, path));
  // Creates an entry of 0 in the copy for a player without a run. A run that is no better leaves
  // before edit(), so neither the record nor the ranking changes: after 500, a run of 300 has no
  // effect.
  double& best = all.best[player.roleId()];
  if (best >= deed.times) return;
  best = deed.times;
  _results.edit(club) = all;
  // Remembered per club, because a player who changes clubs may have counted for several.
  // payPlace() picks the best of them.
  player.secret(kClubsWithRuns).set(club, true);
  _rankingWeek = 0;
  showRanking(player, path, row);
}

void MothWeek::showRanking(PlayerData& player, const std::string& path, const ActivityRow&) {
  const std::int64_t week = weekOf(player, path);
  const Clubs& clubs = _server.get<Clubs>();
  const std::string own = clubs.clubOf(player);
  Value first = Value::list(), mine = Value::map();
  int place = 0;
  // Goes through the whole table, even beyond the clubs shown, so that the player's own club is
  // found at place 80, too. Without a score it stays an empty map.
  for (const auto& [club, score] : ranking(week)) {
    const Value row = Value::map({{"rank", ++place}, {"id", club}, {"name", clubs.nameOf(club)}, {"score", score}});
    if (first.size() < kShownClubs) first.push(row);
    if (club == own) mine = row;
  }
  player.set(path + "clubs", first);
  player.set(path + "own", mine);
}

Answer MothWeek::showPlayers(PlayerData& player, const std::string& path, const Value& param) {
  if (param["doActivityType"].integer() != protocol::myth::kShowPlayers)
    return Answer::refuse(protocol::develop::kBadRequest);
  Scores players = bestRunsOf(param["club"].text(), weekOf(player, path));
  bestFirst(players);
  Value rows = Value::list(), own = Value::map();
  for (std::size_t i = 0; i < players.size(); ++i) {
    const auto rank = static_cast<int>(i) + 1;
    Value row = rankRow(rank, _server.get<Neighbours>().resident(players[i].first));
    row.set("score", players[i].second);
    // Has to come before the row is moved into `rows`. The player's own row is returned even when
    // his rank lies outside the range asked for, which includes both its ends.
    if (players[i].first == player.roleId()) own = row;
    if (rank >= param["start"].integer() && rank <= param["end"].integer()) rows.push(std::move(row));
  }
  return Value::map({{"lb", rows}, {"pr", own}});
}

/// Pays for the best place among the clubs for which a run of the player has counted. Without any run, the club counts
/// in which the player was at the week's end.
void MothWeek::payPlace(PlayerData& player, const std::string& path, const ActivityRow& row) {
  // clubAt() is given the end in seconds, while `week` stays in milliseconds as the key for
  // placeOf().
  const std::int64_t week = weekOf(player, path), end = player.at(path + "timeStamp.finishTs").integer() / 1000;
  // Empties the secret at once, so that these clubs don't count again next week, even if no prize
  // follows.
  Value clubs = std::exchange(player.secret(kClubsWithRuns), Value::map());
  if (clubs.size() == 0) clubs = Value::map({{_server.get<Clubs>().clubAt(player, end), true}});
  int place = 0;
  for (const auto& [club, caught] : clubs.members())
    if (const int other = placeOf(std::string(club), week); other > 0 && (place == 0 || other < place)) place = other;
  if (place == 0) return;
  // Takes the first step that reaches down to the place, so the steps have to be in ascending
  // order. With steps 1, 3 and 10, place 4 gets the reward of 10, and place 11 gets nothing.
  for (const Value& step : row.activityConfig["ranks"].items()) {
    if (place > step["rank"].integer()) continue;
    Value rewards = Value::list();
    addReward(rewards, player, step["reward"].view());
    return mailPlacePrize(player, path, row, place, rewards);
  }
}

// --- tasks

void MothWeek::countTasks(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed) {
  const std::string club = _server.get<Clubs>().clubOf(player);
  if (club.empty()) return;
  ClubResults all = resultsOf(club, weekOf(player, path));
  bool ours = false;
  // One deed may count for several tasks. Amounts add up over all members, unlike the runs in
  // countRun(), where just the best one stays.
  for (const Value& task : row.activityConfig["tasks"].items()) {
    const Value& goal = _server.world().config().row<"ActivityTask">(task.view())["Condition"].at(0);
    if (!TaskGoal(goal).counts(deed.kind, deed.with)) continue;
    all.done[task.text()] += deed.times;
    ours = true;
  }
  if (!ours) return;
  _results.edit(club) = all;
  showTasks(player, path, row);
}

void MothWeek::showTasks(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const std::string club = _server.get<Clubs>().clubOf(player);
  if (club.empty()) return;
  const std::int64_t week = weekOf(player, path);
  const ClubResults all = resultsOf(club, week);
  const auto out = static_cast<double>(neighboursWithRuns(club, week).size());
  for (const Value& id : row.activityConfig["tasks"].items()) {
    const std::string task = path + "taskList." + id.text();
    const Value& goal = _server.world().config().row<"ActivityTask">(id.view())["Condition"].at(0);
    const auto kept = all.done.find(id.text());
    double done = kept == all.done.end() ? 0 : kept->second;
    // Neighbours' deeds are added on top of the stored sum and never saved. With three neighbours
    // back from a run, a goal that counts "Condi_mythFight" gains 3 * 10 = 30.
    for (const Deed& deed : kDeedsOfARun)
      if (TaskGoal(goal).counts(deed.kind, deed.with)) done += out * deed.times;
    const double target = TaskGoal(goal).target();
    player.set(task + ".taskValues.0.currentValue", std::min(done, target));
    player.set(task + ".taskValues.0.targetValue", target);
    // Only an unfinished task changes its status, so a reward already claimed is not offered
    // again. A finished task also stays finished if the club's sum is lower later.
    if (done >= target && player.at(task + ".taskStatus").integer() == static_cast<int>(TaskStatus::kUnfinish))
      player.set(task + ".taskStatus", static_cast<int>(TaskStatus::kFinishNotGet));
  }
}

// --- debug operations

std::string MothWeek::endRuns(PlayerData& player, std::size_t clubs, std::size_t members) {
  const std::int64_t week = weekOf(player, kRanking);
  if (week == 0) return "There is no Moth Week now.";
  Clubs& all = _server.get<Clubs>();
  const auto& town = _server.get<Neighbours>();
  std::vector<std::string> chosen;
  if (const std::string own = all.clubOf(player); !own.empty()) chosen.push_back(own);
  // The player's own club is already in the list and counts towards the number, so `clubs` = 3
  // adds two others.
  for (const auto& [level, club] : all.byLevel())
    if (chosen.size() < clubs && club != all.clubOf(player)) chosen.push_back(club);
  for (const std::string& club : chosen) {
    ClubResults home = resultsOf(club, week);
    std::size_t left = members;
    const auto known = all.read(club);
    if (!known) continue;
    for (const auto& [rid, member] : known->members)
      if (const Neighbour* one = town.neighbour(rid); one && left > 0) home.best[rid] = bestRun(*one), --left;
    // From here on the estimates are stored like real scores and no longer follow the neighbours'
    // combat during this week.
    _results.edit(club) = home;
  }
  _rankingWeek = 0;
  showRanking(player, kRanking, {});
  return {};
}

std::string MothWeek::deleteResults(PlayerData& player, std::string club) {
  if (club.empty()) club = _server.get<Clubs>().clubOf(player);
  if (!_results.find(club)) return "This club has caught nothing.";
  // Removes the progress of earlier weeks as well, but not the places that are already final.
  _results.erase(club);
  _rankingWeek = 0;
  if (weekOf(player, kRanking) != 0) showRanking(player, kRanking, {});
  return {};
}

}  // namespace qel
