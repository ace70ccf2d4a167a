#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/club/model/ClubInfo.h"

namespace qel {

struct ClubMember {
  ClubPosition position = ClubPosition::kMember;
  std::int64_t joined = 0;         // server seconds
  int gifts = 0, giftsBefore = 0;  // of this week, and of the last one
  template <class F>
  void fields(F& f) {
    f("position", position), f("joined", joined), f("gifts", gifts), f("giftsBefore", giftsBefore);
  }
};

/// Something that the members will remember for a while.
struct ClubLine {
  std::int64_t time = 0;  // server seconds
  std::string key;        // of a text
  Value params;
  template <class F>
  void fields(F& f) {
    f("time", time), f("key", key), f("params", params);
  }
};

/// All that the server keeps of a club, in one record.
struct Club {
  std::string id, name, icon, manifesto;
  ClubAuditCondition door;
  std::map<std::string, ClubMember> members;  // by role id, people and neighbours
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
  std::map<std::string, std::map<std::string, int>> givers;  // by point and role id
  std::vector<ClubLine> log;                                 // the newest last

  template <class F>
  void fields(F& f) {
    f("id", id), f("name", name), f("icon", icon), f("manifesto", manifesto), f("door", door), f("members", members);
    f("asking", asking), f("askingKey", askingKey), f("techs", techs), f("recommend", recommend);
    f("recruitTime", recruitTime), f("welcomeIndex", welcomeIndex), f("welcome", welcome), f("day", day), f("expToday", expToday), f("mails", mails), f("givers", givers);
    f("log", log);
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
    return static_cast<int>(std::count_if(members.begin(), members.end(),
                                          [&](const auto& one) { return one.second.position == position; }));
  }
};

}  // namespace qel
