#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// What the player knows of the club's Giant: who stands there, what is left of him, what was taken. It only keeps; the
/// rules are ClubBossRules'. Health is counted in ten-thousandths, 0 is a fallen Giant.
///
/// Its data is `playerClub.clubBossInfo` and the answer when the player comes to the Giant: {redPointHide, currPoint
/// {id, hpPct, buff}, passedPoints, pointDamageView, pkInfo {firstPoint, top, pkPointId, selfPkInfo, rivalPkInfo},
/// likeTimes, likedIds, challengeTimes {value, updateTime}, monthStartTime, roundStartTime, rewardTaken,
/// firstPassRewardTaken, fought {id: true}}.
class ClubBossPkClubInfo {
 public:
  void clear() { *this = {}; }
  void sync(const Value& data);

  struct TopPlayer {
    int rank = 0, level = 0, like = 0;
    double dps = 0;
    std::string rid, nickname, headImg;
    FIELDS(rank, level, like, dps, rid, nickname, headImg)
  };
  std::int64_t timestamp = 0;
  std::string clubName, clubId, icon;
  int hpPct = 0, allMemberCount = 0, attendMemberCount = 0;
  // By rank
  std::map<int, TopPlayer> topPlayers;

  FIELDS(timestamp, clubName, clubId, icon, hpPct, allMemberCount, attendMemberCount)
};

/// Which of two clubs is faster with the same Giant.
class ClubBossPkInfo {
 public:
  void clear() { *this = {}; }
  void sync(const Value& data);

  ClubBossPkClubInfo selfPkInfo, rivalPkInfo;
  // The own club is ahead.
  bool top = false;
  // There is no race yet.
  bool firstPoint = false;
  std::string pkPointId;
};

/// The Giant at the club's window as the server has told of it, and what the player may still do and take there.
class ClubBoss {
 public:
  /// Merges what is there.
  void sync(const Value& data);
  /// The same from a fresh start; what the player has taken and has left is his for good.
  void initSync(const Value& data);
  void syncCurrPointId(std::string id) { currPoint.id = std::move(id); }

  struct Point {
    std::string id;
    // -1 while nobody has told.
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
  using Ids = std::set<std::string, std::less<>>;

  ClubBossPkInfo pkInfo;
  Point currPoint;
  Ids passedPoints;
  // By the server's keys.
  std::map<std::string, Damage> pointDamageView;
  int likeTimes = 0;
  Times challengeTimes;
  std::int64_t monthStartTime = 0, roundStartTime = 0;
  int redPointHide = 0;
  /// A point for its own reward, "CB01_2" for the second on the way there.
  Ids rewardTaken, firstPassRewardTaken;
  Ids likedIds;
  // Giants whom the player's team knows: it may go alone.
  Ids fought;

 private:
  void initMember();
};

}  // namespace qel
