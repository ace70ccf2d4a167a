#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "server/core/StoredRecords.h"

namespace qel {

struct ActivityRow;
class Neighbour;

/// The Moth Week, a contest of clubs on the Moth Map: each member's best run counts for the club, and the club's tasks
/// count what all members do. For real players this is stored. Neighbours count as if each made one run a week, whose
/// score follows from their combat.
class MothWeek {
 public:
  /// The deed of ending a run. Its `times` is the run's score.
  static constexpr std::string_view kRunEnded = "mothHome";

  explicit MothWeek(Server& server);

  // --- debug operations. They return a message to show.
  /// Counts a run for so many neighbours in each of so many clubs, the player's own club among them.
  std::string endRuns(PlayerData& player, std::size_t clubs, std::size_t members);
  /// Deletes the results of a club; "" stands for the player's own club.
  std::string deleteResults(PlayerData& player, std::string club);

 private:
  struct ClubResults {
    using Done = std::map<std::string, double>;
    // When the week began, in server milliseconds.
    std::int64_t week = 0;
    // Scores of real players' best runs, by role id.
    std::map<std::string, double> best;
    // How much real players have done for each task.
    Done done;
    // How much real players had done for each task in earlier weeks, by week: for members who were away.
    std::map<std::string, Done> weeksBefore;
    FIELDS(week, best, done, weeksBefore)
  };
  /// Scores by club id, or by role id.
  using Scores = std::vector<std::pair<std::string, double>>;

  /// What a club has reached in the week that began at `week`, in server milliseconds.
  ClubResults resultsOf(const std::string& club, std::int64_t week) const;
  /// An estimate of the score of a neighbour's run.
  double bestRun(const Neighbour& one) const;
  /// The best runs of all members who have been on the map in this week, by role id.
  Scores bestRunsOf(const std::string& club, std::int64_t week) const;
  /// The neighbours of a club who have been on the map in this week.
  std::vector<const Neighbour*> neighboursWithRuns(const std::string& club, std::int64_t week) const;
  /// All clubs with a score, the best first. Works it out anew after ten minutes.
  const Scores& ranking(std::int64_t week);
  /// The club's place in a week. The first call after the week's end makes it final.
  int placeOf(const std::string& club, std::int64_t week);

  void beginRanking(PlayerData& player, const std::string& path, const ActivityRow& row);
  void countRun(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed);
  void showRanking(PlayerData& player, const std::string& path, const ActivityRow& row);
  Answer showPlayers(PlayerData& player, const std::string& path, const Value& param);
  void payPlace(PlayerData& player, const std::string& path, const ActivityRow& row);
  void countTasks(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed);
  void showTasks(PlayerData& player, const std::string& path, const ActivityRow& row);

  Server& _server;
  StoredRecords<ClubResults> _results;
  Scores _ranking;
  std::int64_t _rankingWeek = 0, _rankingTime = 0;
};

}  // namespace qel
