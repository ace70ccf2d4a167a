#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "protocol/club.h"
#include "qel/gameplay/club/model/ClubInfo.h"

namespace qel {

struct ClubMember {
  ClubPosition position = ClubPosition::kMember;
  // Server seconds
  std::int64_t joined = 0;
  // Of this week, and of the last one.
  int gifts = 0, giftsBefore = 0;
  FIELDS(position, joined, gifts, giftsBefore)
};

using ClubLine = protocol::club::LogLine;

/// How the members cheer each other on. All but the latest speeds are of today.
struct ClubTraining {
  int cheers = 0;
  // Whose cheers count double.
  std::string star;
  // By whom
  std::map<std::string, std::vector<std::string>> cheered;
  struct Speed {
    // Server seconds
    std::int64_t since = 0;
    // Faster
    int percent = 0;
    FIELDS(since, percent)
  };
  // The newest last
  std::vector<Speed> speeds;
  FIELDS(cheers, star, cheered, speeds)
};

/// The Giant at the window. Health is what all members together have left of him.
struct ClubBossRecord {
  // A row of "ClubStagePoint"; "" until the club is large enough.
  std::string point;
  double hp = 0, hpMax = 0;
  // Server seconds when he came.
  std::int64_t since = 0;
  // What neighbours will take of him in all.
  double paper = 0;
  double paperTaken = 0;
  // Since when only the last blow is left, which people may have first.
  std::int64_t held = 0;
  // Of people, by role id.
  std::map<std::string, double> damage;
  // Fights
  std::map<std::string, int> cameToday;
  // The club that has the same one.
  std::string rival;
  // Who hits hardest there, of a club of the town.
  std::vector<std::string> rivalBest;

  struct Fallen {
    // Server seconds
    std::int64_t time = 0;
    double hpMax = 0, paper = 0;
    std::map<std::string, double> damage;
    FIELDS(time, hpMax, paper, damage)
  };
  // Of this round, by point.
  std::map<std::string, Fallen> fallen;
  std::int64_t roundSince = 0;

  FIELDS(point, hp, hpMax, since, paper, paperTaken, held, damage, cameToday, rival, rivalBest, fallen, roundSince)
  /// Of kWholeGiant; 0 only for a fallen one.
  int hpPct() const {
    return hp <= 0 || hpMax <= 0 ? 0 : std::max(1, static_cast<int>(hp / hpMax * protocol::club::kWholeGiant));
  }
};

/// What clubs count together, as "ActivityClubTask" names it.
struct ClubDeed {
  static constexpr const char *kDonate = "clubDonate", *kOrange = "tolvekOrange", *kFight = "clubBossFight",
                              *kPass = "clubBossPass";
  // No deed: what the members have now.
  static constexpr const char* kStars = "totalStageStar";
};
/// What the members have done in a week, people and neighbours: times by deed and role id.
using ClubWeek = std::map<std::string, std::map<std::string, int>>;
/// Weeks begin on Mondays, with the game day.
inline std::int64_t clubWeekOf(std::int64_t day) {
  // On which 1970 began.
  constexpr std::int64_t kThursday = 3;
  return (day + kThursday) / 7;
}

/// All that the server keeps of a club, in one record.
struct Club {
  std::string id, name, icon, manifesto;
  ClubAuditCondition door;
  // By role id, people and neighbours.
  std::map<std::string, ClubMember> members;
  // Who stands at the door, since when.
  std::map<std::string, std::int64_t> asking;
  // Who would lead in a neighbour's place.
  std::map<std::string, std::int64_t> askingKey;
  // {branch: {points: {point: {level, exp}}}}
  Value techs = Value::map();
  // The point for which the leader asks gifts.
  std::string recommend;
  std::int64_t recruitTime = 0;
  // of "Club_WelcomeMsg"; 0 for the leader's own words.
  int welcomeIndex = 1;
  std::string welcome;

  // The game day that the counts below are of.
  std::int64_t day = 0;
  std::int64_t expToday = 0;
  int mails = 0;
  // By point and role id.
  std::map<std::string, std::map<std::string, int>> givers;
  // From Monday on
  ClubWeek week;
  // By week: times by deed, for members long away.
  std::map<std::string, std::map<std::string, int>> weeksBefore;
  // The newest last
  std::vector<ClubLine> log;
  ClubTraining training;
  ClubBossRecord giant;

  FIELDS(id, name, icon, manifesto, door, members, asking, askingKey, techs, recommend, recruitTime, welcomeIndex,
         welcome, day, expToday, mails, givers, week, weeksBefore, log, training, giant)

  /// "" while nobody leads.
  std::string leader() const {
    for (const auto& [rid, member] : members)
      if (member.position == ClubPosition::kProprieter) return rid;
    return {};
  }
  ClubPosition positionOf(const std::string& rid) const {
    const auto found = members.find(rid);
    return found == members.end() ? ClubPosition::kNone : found->second.position;
  }
  int count(ClubPosition position) const {
    return static_cast<int>(
        std::ranges::count_if(members, [&](const auto& one) { return one.second.position == position; }));
  }
};

}  // namespace qel
