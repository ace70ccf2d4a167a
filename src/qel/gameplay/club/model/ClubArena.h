#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/club/model/ClubArenaThemeRow.h"
#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

class Hero;
class World;

enum class ClubArenaSeasonType { kFight = 1, kEnded = 2 };

/// One of the week's themes, each with its own rule for teams, and how the player stands in it.
struct ClubArenaThemeRecord {
  struct Rival {
    std::string rid, nickname, headImg, hero, clubName;
    int place = 0, level = 1;
    double combat = 0;
    FIELDS(rid, nickname, headImg, hero, clubName, place, level, combat)
  };
  std::string id;
  // 0 for none yet.
  int rank = 0;
  // Points for the player's rank.
  int score = 0;
  // Points that the next likely victory adds to the club's score.
  int gain = 0;
  double combat = 0;
  // The player's team for this theme.
  std::vector<std::string> heroes;
  // The highest first
  std::vector<Rival> matchRivals;
  FIELDS(id, rank, score, gain, combat, heroes, matchRivals)
};

/// The club arena as the server told it last: clubs of similar strength compete in three themes a week, and a reward
/// box fills with the player's points.
struct ClubArena {
  struct Club {
    std::string clubId, clubName, icon;
    int rank = 0;
    std::int64_t score = 0;
    FIELDS(clubId, clubName, icon, rank, score)
  };
  // A row of "ClubArenaSeason"
  std::string season;
  ClubArenaSeasonType state = ClubArenaSeasonType::kEnded;
  // Server seconds
  std::int64_t stateChangeTime = 0;
  // Members of the own club who may fight. With too few of them the club takes no part.
  int members = 0;
  bool takesPart = false;
  // By rank
  std::vector<Club> clubs;
  int clubRank = 0;
  int challengeTimes = 0, buyTimes = 0;
  std::int64_t totalScore = 0;
  // Steps of the reward box that the player has taken.
  int stepsTaken = 0;
  // The player has fought this week. Only then can he take the reward box.
  bool hasFought = false;
  // Whether the reward box has a step to take, has only the prize for the club's rank, or has no steps left.
  bool canTakeReward = false, canTakeExtraReward = false, rewardFull = false;
  std::vector<ClubArenaThemeRecord> themes;

  FIELDS(season, state, stateChangeTime, members, takesPart, clubs, clubRank, challengeTimes, buyTimes, totalScore,
         stepsTaken, hasFought, canTakeReward, canTakeExtraReward, rewardFull, themes)
  /// Null for a theme that this week doesn't have.
  const ClubArenaThemeRecord* getThemeById(std::string_view id) const;
  /// The theme in which a victory adds most to the club's score; null without themes.
  const ClubArenaThemeRecord* best() const;
};

/// Whether a theme takes the hero: every field of "HeroBase" that its condition names must have one of the values.
bool isAllowedIn(World& world, const ClubArenaThemeRow& theme, std::string_view heroId);

/// The strongest team that a theme allows, from all heroes or only from the chosen ones.
Team clubArenaTeam(World& world, const ClubArenaThemeRow& theme, const std::vector<std::string>& chosen = {});

/// The price of one more fight in diamonds, after so many bought today; null when no more are sold.
const Value& priceOfClubArenaTry(World& world, int bought);

/// How many members who may fight a club needs to take part.
int membersForClubArena(World& world);

}  // namespace qel
