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

/// One rule that a week brings, and how the player stands in it.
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
  // That the place brings.
  int score = 0;
  // What the next likely victory adds to the club.
  int gain = 0;
  double combat = 0;
  // Who would fight now.
  std::vector<std::string> heroes;
  // The highest first
  std::vector<Rival> matchRivals;
  FIELDS(id, rank, score, gain, combat, heroes, matchRivals)
};

/// The Derby as the server told it last: clubs of like strength, three odd rules a week, and a box that fills.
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
  // Of the own club who may fight; too few take no part.
  int members = 0;
  bool takesPart = false;
  // By place
  std::vector<Club> clubs;
  int clubRank = 0;
  int challengeTimes = 0, buyTimes = 0;
  std::int64_t totalScore = 0;
  int stepsTaken = 0;
  // Since the week's themes came; the box is for fighters.
  bool hasFought = false;
  bool canTakeReward = false, canTakeExtraReward = false, rewardFull = false;
  std::vector<ClubArenaThemeRecord> themes;

  FIELDS(season, state, stateChangeTime, members, takesPart, clubs, clubRank, challengeTimes, buyTimes, totalScore,
         stepsTaken, hasFought, canTakeReward, canTakeExtraReward, rewardFull, themes)
  /// Null for one that this week does not bring.
  const ClubArenaThemeRecord* getThemeById(std::string_view id) const;
  /// Where a victory helps the club most; null without themes.
  const ClubArenaThemeRecord* best() const;
};

/// Whether a theme takes the hero: every field of "HeroBase" that its condition names must have one of the values.
bool isAllowedIn(World& world, const ClubArenaThemeRow& theme, std::string_view heroId);

/// The strongest team that a theme takes, of all heroes or of some.
Team clubArenaTeam(World& world, const ClubArenaThemeRow& theme, const std::vector<std::string>& chosen = {});

/// In Prisms, for one more fight when so many were bought today; null when no more are sold.
const Value& priceOfClubArenaTry(World& world, int bought);

/// So many members who may fight there a club needs to take part.
int membersForClubArena(World& world);

}  // namespace qel
