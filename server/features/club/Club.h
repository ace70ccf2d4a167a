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
  // Server seconds when the member joined the club.
  std::int64_t joined = 0;
  // How often the member has donated to the club in this week, and in the last one.
  int gifts = 0, giftsBefore = 0;
  FIELDS(position, joined, gifts, giftsBefore)
};

using ClubLine = protocol::club::LogLine;

/// Cheers among the members, which speed up the training of all members' heroes. All but `speeds` is of today.
struct ClubTraining {
  // All cheers of today. Those for the star count twice.
  int cheers = 0;
  // Role id of the member for whom each cheer counts twice, whom the leader chooses; "" for none.
  std::string star;
  // Who has cheered for each member: role ids by role id.
  std::map<std::string, std::vector<std::string>> cheered;
  struct Speed {
    // Server seconds from which on training is faster.
    std::int64_t since = 0;
    // By how many percent training is faster from `since` on.
    int percent = 0;
    FIELDS(since, percent)
  };
  // The speeds of training since yesterday, the newest last.
  std::vector<Speed> speeds;
  FIELDS(cheers, star, cheered, speeds)
};

/// The club boss that all members fight, and the damage that they have dealt to him. The screen calls him Giant.
struct ClubBossRecord {
  // The boss's row of "ClubStagePoint"; "" while the club has none, for example because its level is too low.
  std::string point;
  double hp = 0, hpMax = 0;
  // Server seconds when the boss came.
  std::int64_t since = 0;
  // The damage that neighbours will deal to this boss in all, and what they have dealt so far.
  double neighboursShare = 0;
  double neighboursDealt = 0;
  // Server seconds since when the boss has so little health that one more fight defeats him. Neighbours wait some hours
  // before they do that, so that a real player can. 0 while he has more health.
  std::int64_t lastBlowSince = 0;
  // Damage that real players have dealt to this boss, by role id.
  std::map<std::string, double> damage;
  // How often real players have fought the boss today, by role id.
  std::map<std::string, int> cameToday;
  // Id of the club that races against this one to defeat the same boss first; "" for none.
  std::string rival;
  // Role ids of the neighbours who are shown as the rival's best, if the rival is a club without real players.
  std::vector<std::string> rivalBest;

  /// A boss whom the club has defeated.
  struct Defeat {
    // Server seconds when the boss was defeated.
    std::int64_t time = 0;
    double hpMax = 0, neighboursDealt = 0;
    // Damage that real players have dealt to the boss, by role id.
    std::map<std::string, double> damage;
    // If the rival was a club without real players: its id, and the server seconds when it has defeated its boss, or
    // will have.
    std::string rival;
    std::int64_t rivalTime = 0;
    template <class F>
    void fields(F& f) {
      f("time", time), f("hpMax", hpMax), f("paper", neighboursDealt), f("damage", damage);
      f("rival", rival), f("rivalTime", rivalTime);
    }
  };
  // Bosses that the club has defeated in this round, by row of "ClubStagePoint". Once all are, a new round begins.
  std::map<std::string, Defeat> defeated;
  // Server seconds when this round began.
  std::int64_t roundSince = 0;

  template <class F>
  void fields(F& f) {
    f("point", point), f("hp", hp), f("hpMax", hpMax), f("since", since), f("paper", neighboursShare),
        f("paperTaken", neighboursDealt), f("held", lastBlowSince), f("damage", damage), f("cameToday", cameToday),
        f("rival", rival), f("rivalBest", rivalBest), f("fallen", defeated), f("roundSince", roundSince);
  }
  /// The health that the boss has left, of kFullBossHealth; 0 only when he is defeated.
  int hpPct() const {
    return hp <= 0 || hpMax <= 0 ? 0 : std::max(1, static_cast<int>(hp / hpMax * protocol::club::kFullBossHealth));
  }
};

/// What members do for the tasks of "ActivityClubTask". The values are the types of its conditions.
struct ClubDeed {
  static constexpr const char *kDonate = "clubDonate", *kOrange = "tolvekOrange", *kFight = "clubBossFight",
                              *kPass = "clubBossPass";
  // The stars of stages that the members have now. Unlike the other deeds, these are not counted by week.
  static constexpr const char* kStars = "totalStageStar";
};
/// How often members, real players and neighbours, have done each deed in a week: by ClubDeed and role id.
using ClubWeek = std::map<std::string, std::map<std::string, int>>;
/// The number of the week that a game day belongs to. Weeks begin on Mondays.
inline std::int64_t clubWeekOf(std::int64_t day) {
  // Day 0, the first of 1970, was a Thursday.
  constexpr std::int64_t kThursday = 3;
  return (day + kThursday) / 7;
}

/// All that the server stores of a club, in one record.
struct Club {
  // The manifesto is the notice on the clubhouse's board.
  std::string id, name, icon, manifesto;
  // The conditions for joining the club.
  ClubAuditCondition conditions;
  // Real players and neighbours, by role id.
  std::map<std::string, ClubMember> members;
  // Players who have applied to the club: server seconds when they applied, by role id.
  std::map<std::string, std::int64_t> applicants;
  // Members who have asked to lead the club in place of a neighbour: server seconds when they asked, by role id.
  std::map<std::string, std::int64_t> leadCandidates;
  // The technology points: {branch: {points: {point: {level, exp}}}}.
  Value techs = Value::map();
  // The technology point that the leader recommends for donations; "" for none.
  std::string recommend;
  // Server seconds when the club last called for members in the chat.
  std::int64_t recruitTime = 0;
  // The place of the greeting for new members in "Club_WelcomeMsg", from 1; 0 for the leader's own words in `welcome`.
  int welcomeIndex = 1;
  std::string welcome;

  // The game day to which the record was last brought. expToday, mails and donations are of that day.
  std::int64_t day = 0;
  // Exp that donations have added to technology points.
  std::int64_t expToday = 0;
  // Letters that the leader has sent to all members.
  int mails = 0;
  // How often real players have donated, by technology point and role id.
  std::map<std::string, std::map<std::string, int>> donations;
  // What the members have done since Monday.
  ClubWeek week;
  // How often all members together did each deed in the weeks before, by week number and deed. Members who were away
  // still get rewards for these weeks.
  std::map<std::string, std::map<std::string, int>> weeksBefore;
  // The club's log, the newest line last.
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

  /// The role id of the member who leads the club; "" for none.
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
