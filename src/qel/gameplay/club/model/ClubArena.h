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
  // The player's place in the theme's ranking; 0 for none yet.
  int rank = 0;
  // Points for the player's place, before the themes are weighted.
  int score = 0;
  // Points that the player would gain by beating the highest rival whom he is likely to beat; 0 for none.
  int gain = 0;
  // The combat of the player's team for this theme.
  double combat = 0;
  // The player's team for this theme.
  std::vector<std::string> heroes;
  // Rivals whom the player can fight now, the one with the best place first.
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
  // Server seconds when `state` changes next.
  std::int64_t stateChangeTime = 0;
  // How many members of the player's club may fight. On Mondays a club with too few of them is left out.
  int members = 0;
  // The player's club fights in this week.
  bool takesPart = false;
  // All clubs of the player's league, the best first.
  std::vector<Club> clubs;
  // The place of the player's club among `clubs`.
  int clubRank = 0;
  // Fights that the player has left today, and fights that he has bought today.
  int challengeTimes = 0, buyTimes = 0;
  // The player's weighted points in all themes together.
  std::int64_t totalScore = 0;
  // For how many score steps the player has taken the rewards.
  int stepsTaken = 0;
  // The player has fought this week. Only then can he take the reward box.
  bool hasFought = false;
  // Whether the player can take the reward of a score step; can take only the one for the club's place; or has taken
  // the rewards of all score steps.
  bool canTakeReward = false, canTakeExtraReward = false, rewardFull = false;
  std::vector<ClubArenaThemeRecord> themes;

  FIELDS(season, state, stateChangeTime, members, takesPart, clubs, clubRank, challengeTimes, buyTimes, totalScore,
         stepsTaken, hasFought, canTakeReward, canTakeExtraReward, rewardFull, themes)
  /// Null for a theme that this week doesn't have.
  const ClubArenaThemeRecord* getThemeById(std::string_view id) const;
  /// The theme in which a victory brings the player most points; null without themes.
  const ClubArenaThemeRecord* best() const;
};

/// Whether the hero may fight in a theme: in every column of "HeroBase" that the theme's condition names, the hero must
/// have one of the allowed values.
bool isAllowedIn(World& world, const ClubArenaThemeRow& theme, std::string_view heroId);

/// The strongest team that a theme allows, from all heroes or only from the chosen ones.
Team clubArenaTeam(World& world, const ClubArenaThemeRow& theme, const std::vector<std::string>& chosen = {});

/// The price of one more fight in diamonds, when `bought` were bought today; null when no more are sold.
const Value& priceOfClubArenaTry(World& world, int bought);

/// How many members who may fight a club needs for the club arena.
int membersForClubArena(World& world);

}  // namespace qel
