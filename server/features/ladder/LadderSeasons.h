#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/ladder/model/LadderGrade.h"
#include "server/core/StoredRecords.h"

namespace qel {

class Neighbour;
class PlayerData;
class Server;

/// The Ladder's seasons: which one it is, the standing of players and neighbours, and what players keep in the next
/// one. Matches are in LadderHost.
class LadderSeasons {
 public:
  explicit LadderSeasons(Server& server);

  /// What opens the Ladder: a row of "UnlockSystem".
  static constexpr const char* kFunction = "RTPK_System";

  struct Season {
    // Counts the seasons of this server from 1.
    int number = 1;
    std::int64_t begins = 0, ends = 0;
    std::string rule;
  };
  Season current() const;
  LadderStanding standingOf(std::string_view rid) const;
  /// The place that a score makes among all who have reached the last grade. Players who have begun another season
  /// since still count, and so do neighbours, with the last scores that they had in it.
  int placeOf(std::string_view rid, int score, int season);
  /// Begins the present season for the player: pays for the last one, and lets the player begin lower. When the clock
  /// was wrong and comes back to a season, the player goes on there.
  void enterSeason(PlayerData& player);
  /// Called once a day: lets neighbours chat about new grades that they have reached, or about the end of a season.
  void addNeighbourNews() const;

 private:
  /// Scores in the last grade of players who have begun another season since, by role id.
  struct LeftScores {
    std::map<std::string, int> scores;
    FIELDS(scores)
  };
  /// The score of a real player in the last grade.
  struct TopScore {
    int season = 0, score = 0;
  };
  struct NeighbourScores {
    // The hour in which the scores were worked out.
    std::int64_t hour = -1;
    std::vector<int> scores;
  };

  const Value& constant(std::string_view name) const;
  /// Mails the prizes of a season that is over, if the player has not had them.
  void pay(PlayerData& player, const LadderStanding& standing);
  LadderStanding firstStanding(PlayerData& player, const LadderStanding& standing, int season);
  // Days since the season began, with fractions.
  double dayOf(const Season& season) const;
  LadderStanding standingOf(const Neighbour& neighbour, const Season& season, double day) const;
  const std::map<std::string, TopScore>& topPeople();
  /// Scores of the neighbours in the last grade, the lowest first.
  const std::vector<int>& neighbourScores(int season);

  Server& _server;
  // By the number of the season.
  StoredRecords<LeftScores> _left;
  // By role id, read from the database once: see _isTopLoaded.
  std::map<std::string, TopScore> _top;
  // Role ids of players whose standing has to be read again.
  std::set<std::string> _changed;
  bool _isTopLoaded = false;
  // By the number of the season.
  std::map<int, NeighbourScores> _neighbourScores;
};

}  // namespace qel
