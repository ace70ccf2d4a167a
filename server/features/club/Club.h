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
  std::int64_t joined = 0;         // server seconds
  int gifts = 0, giftsBefore = 0;  // of this week, and of the last one
  FIELDS(position, joined, gifts, giftsBefore)
};

using ClubLine = protocol::club::LogLine;

/// How the members cheer each other on. All but the latest speeds are of today.
struct ClubTraining {
  int cheers = 0;
  std::string star;                                         // whose cheers count double
  std::map<std::string, std::vector<std::string>> cheered;  // by whom
  struct Speed {
    std::int64_t since = 0;  // server seconds
    int percent = 0;         // faster
    FIELDS(since, percent)
  };
  std::vector<Speed> speeds;  // the newest last
  FIELDS(cheers, star, cheered, speeds)
};

/// The Giant at the window. Health is what all members together have left of him.
struct ClubGiant {
  std::string point;  // a row of "ClubStagePoint"; "" until the club is large enough
  double hp = 0, hpMax = 0;
  std::int64_t since = 0;  // server seconds when he came
  double paper = 0;        // what neighbours will take of him in all
  double paperTaken = 0;
  std::int64_t held = 0;                 // since when only the last blow is left, which people may have first
  std::map<std::string, double> damage;  // of people, by role id
  std::map<std::string, int> cameToday;  // fights
  std::string rival;                     // the club that has the same one
  std::vector<std::string> rivalBest;    // who hits hardest there, of a club of the town

  struct Fallen {
    std::int64_t time = 0;  // server seconds
    double hpMax = 0, paper = 0;
    std::map<std::string, double> damage;
    FIELDS(time, hpMax, paper, damage)
  };
  std::map<std::string, Fallen> fallen;  // of this round, by point
  std::int64_t roundSince = 0;

  FIELDS(point, hp, hpMax, since, paper, paperTaken, held, damage, cameToday, rival, rivalBest, fallen, roundSince)
  /// In ten-thousandths; 0 only for a fallen one.
  int hpPct() const { return hp <= 0 || hpMax <= 0 ? 0 : std::max(1, static_cast<int>(hp / hpMax * 10000)); }
};

/// What clubs count together, as "ActivityClubTask" names it.
struct ClubDeed {
  static constexpr const char *kDonate = "clubDonate", *kOrange = "tolvekOrange", *kFight = "clubBossFight",
                              *kPass = "clubBossPass";
  static constexpr const char* kStars = "totalStageStar";  // no deed: what the members have now
};
/// What the members have done in a week, people and neighbours: times by deed and role id.
using ClubWeek = std::map<std::string, std::map<std::string, int>>;
/// Weeks begin on Mondays, with the game day.
inline std::int64_t clubWeekOf(std::int64_t day) {
  constexpr std::int64_t kThursday = 3;  // on which 1970 began
  return (day + kThursday) / 7;
}

/// All that the server keeps of a club, in one record.
struct Club {
  std::string id, name, icon, manifesto;
  ClubAuditCondition door;
  std::map<std::string, ClubMember> members;      // by role id, people and neighbours
  std::map<std::string, std::int64_t> asking;     // who stands at the door, since when
  std::map<std::string, std::int64_t> askingKey;  // who would lead in a neighbour's place
  Value techs = Value::map();                     // {branch: {points: {point: {level, exp}}}}
  std::string recommend;                          // the point for which the leader asks gifts
  std::int64_t recruitTime = 0;
  int welcomeIndex = 1;  // of "Club_WelcomeMsg"; 0 for the leader's own words
  std::string welcome;

  std::int64_t day = 0;  // the game day that the counts below are of
  std::int64_t expToday = 0;
  int mails = 0;
  std::map<std::string, std::map<std::string, int>> givers;       // by point and role id
  ClubWeek week;                                                  // from Monday on
  std::map<std::string, std::map<std::string, int>> weeksBefore;  // by week: times by deed, for members long away
  std::vector<ClubLine> log;                                      // the newest last
  ClubTraining training;
  ClubGiant giant;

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
    return static_cast<int>(std::count_if(members.begin(), members.end(),
                                          [&](const auto& one) { return one.second.position == position; }));
  }
};

}  // namespace qel
