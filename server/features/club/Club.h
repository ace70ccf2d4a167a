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
  // Gifts to the club in this week, and in the last one.
  int gifts = 0, giftsBefore = 0;
  FIELDS(position, joined, gifts, giftsBefore)
};

using ClubLine = protocol::club::LogLine;

/// Cheers among the members, which speed up everybody's training. All but `speeds` is of today.
struct ClubTraining {
  int cheers = 0;
  // Role id of the member for whom each cheer counts twice; "" for none. The leader chooses.
  std::string star;
  // Who has cheered for each member: role ids by role id.
  std::map<std::string, std::vector<std::string>> cheered;
  struct Speed {
    // Server seconds
    std::int64_t since = 0;
    // Training runs this many percent faster from `since` on.
    int percent = 0;
    FIELDS(since, percent)
  };
  // The newest last
  std::vector<Speed> speeds;
  FIELDS(cheers, star, cheered, speeds)
};

/// The club boss that all members fight together, and what they have done to it.
struct ClubBossRecord {
  // The boss's row of "ClubStagePoint"; "" while the club has none, for example because its level is too low.
  std::string point;
  double hp = 0, hpMax = 0;
  // Server seconds when the boss came.
  std::int64_t since = 0;
  // Health that neighbours take off this boss in all, and what they have taken of it so far.
  double neighboursShare = 0;
  double neighboursDealt = 0;
  // Server seconds since when only the last blow is left, which real players may deal first; 0 before.
  std::int64_t lastBlowSince = 0;
  // What real players have dealt to this boss, by role id.
  std::map<std::string, double> damage;
  // Fights of real players today, by role id.
  std::map<std::string, int> cameToday;
  // Id of the club that races against this one to fell the same boss; "" for none.
  std::string rival;
  // Role ids of the neighbours who hit hardest for the rival, if that is a club of the town.
  std::vector<std::string> rivalBest;

  struct Defeat {
    // Server seconds when the boss fell.
    std::int64_t time = 0;
    double hpMax = 0, neighboursDealt = 0;
    std::map<std::string, double> damage;
    template <class F>
    void fields(F& f) {
      f("time", time), f("hpMax", hpMax), f("paper", neighboursDealt), f("damage", damage);
    }
  };
  // Bosses that have fallen in this round, by row of "ClubStagePoint". Once all have, a new round begins.
  std::map<std::string, Defeat> defeated;
  // Server seconds
  std::int64_t roundSince = 0;

  template <class F>
  void fields(F& f) {
    f("point", point), f("hp", hp), f("hpMax", hpMax), f("since", since), f("paper", neighboursShare),
        f("paperTaken", neighboursDealt), f("held", lastBlowSince), f("damage", damage), f("cameToday", cameToday),
        f("rival", rival), f("rivalBest", rivalBest), f("fallen", defeated), f("roundSince", roundSince);
  }
  /// Health that is left, in parts of kFullBossHealth; 0 only for a fallen boss.
  int hpPct() const {
    return hp <= 0 || hpMax <= 0 ? 0 : std::max(1, static_cast<int>(hp / hpMax * protocol::club::kFullBossHealth));
  }
};

/// What members do for the tasks of "ActivityClubTask", with the names that its conditions use.
struct ClubDeed {
  static constexpr const char *kDonate = "clubDonate", *kOrange = "tolvekOrange", *kFight = "clubBossFight",
                              *kPass = "clubBossPass";
  // Not something that is done in a week, but the stars that the members have now.
  static constexpr const char* kStars = "totalStageStar";
};
/// What the members have done in a week, people and neighbours: times by deed and role id.
using ClubWeek = std::map<std::string, std::map<std::string, int>>;
/// The number of the week that a game day belongs to. Weeks begin on Mondays.
inline std::int64_t clubWeekOf(std::int64_t day) {
  // Day 0, the first of 1970, was a Thursday.
  constexpr std::int64_t kThursday = 3;
  return (day + kThursday) / 7;
}

/// All that the server keeps of a club, in one record.
struct Club {
  std::string id, name, icon, manifesto;
  ClubAuditCondition conditions;
  // By role id, people and neighbours.
  std::map<std::string, ClubMember> members;
  // Players who have applied, by role id, with server seconds when they did.
  std::map<std::string, std::int64_t> applicants;
  // Members who want to lead in place of a neighbour, by role id, with server seconds when they asked.
  std::map<std::string, std::int64_t> leadCandidates;
  // {branch: {points: {point: {level, exp}}}}
  Value techs = Value::map();
  // The technology point for which the leader asks gifts; "" for none.
  std::string recommend;
  std::int64_t recruitTime = 0;
  // Number of the greeting for new members in "Club_WelcomeMsg"; 0 for the leader's own words in `welcome`.
  int welcomeIndex = 1;
  std::string welcome;

  // The game day that the counts below are of.
  std::int64_t day = 0;
  std::int64_t expToday = 0;
  int mails = 0;
  // Gifts of today, by technology point and role id.
  std::map<std::string, std::map<std::string, int>> donations;
  // What the members have done since Monday.
  ClubWeek week;
  // Sums of the weeks before, by week number and deed, for members who were away.
  std::map<std::string, std::map<std::string, int>> weeksBefore;
  // The newest last
  std::vector<ClubLine> log;
  ClubTraining training;
  ClubBossRecord boss;

  template <class F>
  void fields(F& f) {
    f("id", id), f("name", name), f("icon", icon), f("manifesto", manifesto), f("door", conditions),
        f("members", members), f("asking", applicants), f("askingKey", leadCandidates), f("techs", techs),
        f("recommend", recommend), f("recruitTime", recruitTime), f("welcomeIndex", welcomeIndex),
        f("welcome", welcome), f("day", day), f("expToday", expToday), f("mails", mails), f("givers", donations),
        f("week", week), f("weeksBefore", weeksBefore), f("log", log), f("training", training), f("giant", boss);
  }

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
