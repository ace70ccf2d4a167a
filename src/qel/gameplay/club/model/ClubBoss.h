#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// One of two clubs that compete for who defeats the same boss first. In this file health is counted in
/// ten-thousandths; 0 is a defeated boss.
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

/// The race between the player's club and another one with the same boss.
class ClubBossPkInfo {
 public:
  void clear() { *this = {}; }
  void sync(const Value& data);

  ClubBossPkClubInfo selfPkInfo, rivalPkInfo;
  // The own club is ahead.
  bool top = false;
  // The boss is the first one, for which there is no race.
  bool firstPoint = false;
  std::string pkPointId;
};

/// The club boss as the server has told of him, and what the player may still do and take there. Only data: the rules
/// are in ClubBossRules.
///
/// The data comes from `playerClub.clubBossInfo` and from the answer when the player opens the boss's screen:
/// {redPointHide, currPoint {id, hpPct, buff}, passedPoints, pointDamageView, pkInfo {firstPoint, top, pkPointId,
/// selfPkInfo, rivalPkInfo}, likeTimes, likedIds, challengeTimes {value, updateTime}, monthStartTime, roundStartTime,
/// rewardTaken, firstPassRewardTaken, fought {id: true}}.
class ClubBoss {
 public:
  /// Takes the fields that `data` has and keeps all others.
  void sync(const Value& data);
  /// Like sync, but first forgets all bosses, the race and all damage. What the player has taken and has left stays.
  void initSync(const Value& data);
  void syncCurrPointId(std::string id) { currPoint.id = std::move(id); }

  struct Point {
    std::string id;
    // -1 while it is unknown.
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
  // By the keys of the server's data, or by place from 1.
  std::map<std::string, Damage> pointDamageView;
  int likeTimes = 0;
  Times challengeTimes;
  std::int64_t monthStartTime = 0, roundStartTime = 0;
  int redPointHide = 0;
  /// "CB01" for the reward of the defeated boss CB01, "CB01_2" for the second one on the way there.
  Ids rewardTaken, firstPassRewardTaken;
  Ids likedIds;
  // Bosses that the player has fought already. There the team may fight by itself.
  Ids fought;

 private:
  void initMember();
};

}  // namespace qel
