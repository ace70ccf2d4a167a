#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// One of two clubs that race to defeat the same boss first.
class ClubBossPkClubInfo {
 public:
  void clear() { *this = {}; }
  void sync(const Value& data);

  struct TopPlayer {
    int rank = 0, level = 0, like = 0;
    // Damage that the player has dealt to the boss.
    double dps = 0;
    std::string rid, nickname, headImg;
    FIELDS(rank, level, like, dps, rid, nickname, headImg)
  };
  // Server seconds when the server wrote this data.
  std::int64_t timestamp = 0;
  std::string clubName, clubId, icon;
  // Health that the club's boss has left, in ten-thousandths; 0 once he is defeated.
  int hpPct = 0;
  // The number of all members, and of those who have fought the boss today.
  int allMemberCount = 0, attendMemberCount = 0;
  // The players with the most damage, by rank.
  std::map<int, TopPlayer> topPlayers;

  FIELDS(timestamp, clubName, clubId, icon, hpPct, allMemberCount, attendMemberCount)
};

/// The race between the player's club and another one with the same boss.
class ClubBossPkInfo {
 public:
  void clear() { *this = {}; }
  void sync(const Value& data);

  ClubBossPkClubInfo selfPkInfo, rivalPkInfo;
  // The player's club is ahead.
  bool top = false;
  // There is no other club to race against.
  bool firstPoint = false;
  // The boss's row of "ClubStagePoint".
  std::string pkPointId;
};

/// The club boss as the server last sent him, and which fights and rewards the player has left. This class only holds
/// data; the rules are in ClubBossRules.
///
/// The data comes from `playerClub.clubBossInfo` and from the answer when the player opens the boss's screen:
/// {redPointHide, currPoint {id, hpPct, buff}, passedPoints, pointDamageView, pkInfo {firstPoint, top, pkPointId,
/// selfPkInfo, rivalPkInfo}, likeTimes, likedIds, challengeTimes {value, updateTime}, monthStartTime, roundStartTime,
/// rewardTaken, firstPassRewardTaken, fought {id: true}}.
class ClubBoss {
 public:
  /// Takes the fields that `data` has and keeps all others.
  void sync(const Value& data);
  /// Like sync, but first forgets all bosses, the race and all damage. Taken rewards and remaining fights are kept.
  void initSync(const Value& data);
  void syncCurrPointId(std::string id) { currPoint.id = std::move(id); }

  struct Point {
    std::string id;
    // Health that the boss has left, in ten-thousandths; -1 while it is unknown.
    int hpPct = -1;
    Value buff;
    FIELDS(id, hpPct, buff)
  };
  struct Damage {
    std::string rid, headImg, nickname, headFrame;
    double damage = 0;
    FIELDS(rid, headImg, nickname, headFrame, damage)
  };
  struct Times {
    int value = 0;
    std::int64_t updateTime = 0;
    FIELDS(value, updateTime)
  };
  /// Ids of bosses, rewards or players.
  using Ids = std::set<std::string, std::less<>>;
  ClubBossPkInfo pkInfo;
  Point currPoint;
  // Bosses that the club has defeated in this round.
  Ids passedPoints;
  // Damage of players. The keys are those of the server's data; for a list, the places from 1.
  std::map<std::string, Damage> pointDamageView;
  // How many players the player can still like today.
  int likeTimes = 0;
  // Fights that the player has left today.
  Times challengeTimes;
  // Server seconds when the month and the present round of bosses began.
  std::int64_t monthStartTime = 0, roundStartTime = 0;
  // Other than 0 when no red point shall tell that the boss can be fought.
  int redPointHide = 0;
  // Rewards that the player has taken: "CB01" for defeating the boss CB01, "CB01_2" for the second reward on the way
  // there. firstPassRewardTaken has the bosses whose larger first reward he got.
  Ids rewardTaken, firstPassRewardTaken;
  // Role ids of players whom the player has liked.
  Ids likedIds;
  // Bosses that the player has fought by hand. Only against these may his team fight by itself.
  Ids fought;

 private:
  void initMember();
};

}  // namespace qel
