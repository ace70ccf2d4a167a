/*
 * Answers questions about a club by combining its stored record with what Neighbours tells about
 * each member at the moment. No function here changes the club or remembers a result, so each call
 * works everything out again. Limits and club level come from the technology points that
 * technologyOf rebuilds from the record, while levels, combat and the right to fight are asked
 * member by member.
 */
#include "server/features/club/ClubFacts.h"

#include <algorithm>

#include "legs/TimeUtil.h"
#include "qel/gameplay/club/model/ClubArena.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "server/core/Server.h"
#include "server/features/club/Club.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

ClubTechnologyList technologyOf(Server& server, const Club& club) {
  ClubTechnologyList points(server.world());
  // The list is filled from the stored progress but not tied to the club: a caller that changes
  // points must write progress() back to club.techs.
  points.synchronize(club.techs);
  return points;
}

int memberLimit(Server& server, const Club& club) { return technologyOf(server, club).getMemberLimit(); }

bool isFull(Server& server, const Club& club) { return countPeople(club) >= memberLimit(server, club); }

int countPeople(const Club& club) {
  return static_cast<int>(
      std::ranges::count_if(club.members, [](const auto& one) { return !Neighbours::isNeighbour(one.first); }));
}

int usualLevel(Server& server, const Club& club) {
  std::vector<int> levels;
  for (const auto& [member, about] : club.members) levels.push_back(server.get<Neighbours>().level(member));
  std::ranges::sort(levels);
  // The upper middle of the sorted levels: for 10, 20, 30 and 40 it is 30, which two of four have
  // reached.
  return levels.empty() ? 0 : levels[levels.size() / 2];
}

int countFighters(Server& server, const Club& club) {
  const auto& town = server.get<Neighbours>();
  return static_cast<int>(
      std::ranges::count_if(club.members, [&](const auto& one) { return town.canUse(one.first, "ClubArena"); }));
}

std::int64_t derbyFrom(Server& server, const Club& club, std::string_view guest) {
  constexpr int kWeeks = 6;
  const auto& town = server.get<Neighbours>();
  const auto& time = server.world().get<TimeUtil>();
  // The guest counts only if not yet a member, else the loop below would count them twice.
  int fighters = !club.members.contains(std::string(guest)) && town.canUse(guest, "ClubArena");
  std::vector<std::string_view> growing;
  for (const auto& [rid, member] : club.members)
    if (Neighbours::isNeighbour(rid))
      growing.push_back(rid);
    else
      fighters += town.canUse(rid, "ClubArena");
  for (int week = 1; week <= kWeeks; ++week) {
    // Real players count as they are now; only neighbours are judged by their state on that
    // Monday. If the week is 2.5 days old, the first pass looks 4.5 days ahead and the second
    // 11.5.
    const std::int64_t monday = time.weekBegins(time.now()) + week * 7 * TimeUtil::kDaySeconds;
    const double days = static_cast<double>(monday - time.now()) / TimeUtil::kDaySeconds;
    const auto grown =
        std::ranges::count_if(growing, [&](std::string_view rid) { return town.canUse(rid, "ClubArena", days); });
    if (fighters + grown >= membersForClubArena(server.world())) return monday;
  }
  return 0;
}

std::vector<double> bestOf(Server& server, const Club& club) {
  constexpr std::size_t kBest = 10;
  const auto& town = server.get<Neighbours>();
  std::vector<double> combats;
  for (const auto& [rid, member] : club.members)
    if (town.canUse(rid, "ClubArena")) combats.push_back(town.combat(rid));
  // Sorting through reverse iterators puts the highest first, so resize cuts off the weakest.
  std::sort(combats.rbegin(), combats.rend());
  if (combats.size() > kBest) combats.resize(kBest);
  return combats;
}

ClubCard describeShortly(Server& server, const Club& club) {
  const ClubTechnologyList points = technologyOf(server, club);
  ClubCard card;
  card.name = club.name;
  card.icon = club.icon;
  card.leader = club.leader();
  card.limit = points.getMemberLimit();
  card.clubLevel = points.getClubLevel();
  card.level = usualLevel(server, club);
  card.people = countPeople(club);
  card.open = club.conditions.type == ClubAuditType::kFreeOpen;
  return card;
}

}  // namespace qel
