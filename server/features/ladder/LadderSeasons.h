#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/ladder/model/LadderGrade.h"
#include "server/core/Kept.h"

namespace qel {

class Neighbour;
class PlayerData;
class Server;

/// The Ladder's seasons: which one it is, where people and neighbours hang in it, and what everybody takes over into
/// the next. Matches are LadderHouse's.
class LadderSeasons {
 public:
  explicit LadderSeasons(Server& server);

  /// What opens the Ladder: a row of "UnlockSystem".
  static constexpr const char* kFunction = "RTPK_System";

  struct Season {
    // From 1: no two seasons of a town share it.
    int order = 1;
    std::int64_t begins = 0, ends = 0;
    std::string rule;
  };
  Season current() const;
  LadderStanding standingOf(std::string_view rid) const;
  /// Among all who have reached the last grade. Whoever has begun another season since still counts for this one, and
  /// neighbours stand where they stood at its end.
  int placeOf(std::string_view rid, int score, int season);
  /// A new season gives what the last one has earned, and lets the player begin lower. After a wrong date he goes on
  /// where he was.
  void turn(PlayerData& player);
  /// Once a day: neighbours who have reached a new grade are proud of it.
  void tellTheTown() const;

 private:
  /// The scores with which people have left a season, among the best, when they began another.
  struct LeftScores {
    std::map<std::string, int> scores;
    FIELDS(scores)
  };
  /// Of a person in the last grade.
  struct TopScore {
    int season = 0, score = 0;
  };
  struct NeighbourScores {
    // In which they were worked out.
    std::int64_t hour = -1;
    std::vector<int> scores;
  };

  const Value& constant(std::string_view name) const;
  /// The prizes of a season that is over, if the player has not had them.
  void pay(PlayerData& player, const LadderStanding& standing);
  LadderStanding goOn(PlayerData& player, const LadderStanding& standing, int season);
  // The day of the season, with the part of it that has passed.
  double dayOf(const Season& season) const;
  LadderStanding standingOf(const Neighbour& neighbour, const Season& season, double day) const;
  const std::map<std::string, TopScore>& topPeople();
  /// Those of neighbours in the last grade, the lowest first.
  const std::vector<int>& neighbourScores(int season);

  Server& _server;
  // By season
  Kept<LeftScores> _left;
  std::map<std::string, TopScore> _top;
  // Whose standing has to be read again.
  std::set<std::string> _changed;
  bool _knowsTop = false;
  // By season
  std::map<int, NeighbourScores> _neighbourScores;
};

}  // namespace qel
