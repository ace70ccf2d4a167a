#include "server/features/club/ClubDays.h"

#include <algorithm>
#include <map>
#include <utility>

#include "legs/TimeUtil.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "server/core/Server.h"
#include "server/features/club/Club.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

constexpr std::size_t kWeeksRemembered = 10;

/// Begins a new week. The sums of the old one are kept for members who were away.
void closeWeek(Club& club, std::int64_t week) {
  for (auto& [rid, member] : club.members) member.giftsBefore = std::exchange(member.gifts, 0);
  auto& sums = club.weeksBefore[std::to_string(week)];
  for (const auto& [deed, members] : std::exchange(club.week, {}))
    for (const auto& [rid, times] : members) sums[deed] += times;
  if (club.weeksBefore.size() > kWeeksRemembered) club.weeksBefore.erase(club.weeksBefore.begin());
}

/// Adds the neighbours' donations of a day to the technology point that the leader recommends, else in turn to the
/// clubhouse and to the cheapest other point. They fill at most half of the daily limit, so that real players'
/// donations count. Returns the exp that they have added.
std::int64_t addNeighboursDonations(Server& server, Club& club, ClubTechnologyList& points, std::int64_t day) {
  const auto& town = server.get<Neighbours>();
  // In whole days, so that the result doesn't depend on the hour when it is worked out.
  const auto age = static_cast<double>(std::max<std::int64_t>(day - townFounded(server), 0));
  double gifts = 0;
  for (auto& [rid, member] : club.members) {
    const Neighbour* neighbour = town.neighbour(rid);
    if (!neighbour) continue;
    const double given = (neighbour->rich() ? 3 : 2) * neighbour->zeal(age);
    const auto whole = static_cast<int>(given + neighbour->randomFor("gives", day));
    member.gifts += whole;
    if (whole > 0) club.week[ClubDeed::kDonate][rid] += whole;
    gifts += given;
  }
  ClubTechPoint* house = points.getPointById(kClubhousePoint);
  ClubTechPoint* point = points.getPointById(club.recommend);
  if (!point || point->isTop()) {
    point = house;
    if (day % 2 || house->isTop())
      if (ClubTechPoint* cheapest = points.getCheapestPoint()) point = cheapest;
  }
  const std::int64_t worth = point->getCoinExp();
  const std::int64_t most = points.getDailyExpLimit() / 2;
  const std::int64_t exp = std::min(static_cast<std::int64_t>(gifts * static_cast<double>(worth)), most);
  point->addExp(exp);
  return exp;
}

}  // namespace

std::int64_t townFounded(Server& server) {
  return server.world().get<TimeUtil>().dayNumber(server.get<Neighbours>().began());
}

std::int64_t clubToday(Server& server) { return server.world().get<TimeUtil>().today(); }

std::vector<std::string> passDays(Server& server, Club& club) {
  const std::int64_t today = clubToday(server);
  ClubTechnologyList points(server.world());
  points.synchronize(club.techs);
  std::map<std::string, int> before;
  for (const auto& branch : points.getList())
    for (const auto& point : branch->getTechPoints()) before[point->getId()] = point->getLevel();

  std::int64_t week = clubWeekOf(club.day);
  int idleDays = 0;
  // Days before the town began don't count, though club.day may be one when the clock was wrong.
  for (std::int64_t day = std::max(club.day + 1, townFounded(server)); day <= today; ++day) {
    if (const std::int64_t last = std::exchange(week, clubWeekOf(day)); last != week) closeWeek(club, last);
    club.expToday = addNeighboursDonations(server, club, points, day);
    idleDays = club.expToday == 0 ? idleDays + 1 : 0;
    // Neighbours donate less from day to day. After two days without a donation, one for each of the points that take
    // turns, none will follow. So the days between are skipped, up to the weeks that are still remembered.
    constexpr std::int64_t kRemembered = 7 * (kWeeksRemembered + 1);
    if (idleDays >= 2) day = std::max(day, today - kRemembered);
  }
  club.day = today;
  club.mails = 0;
  club.donations.clear();
  club.techs = points.progress();

  std::vector<std::string> grown;
  for (const auto& [id, level] : before)
    if (points.getPointById(id)->getLevel() > level) grown.push_back(id);
  return grown;
}

}  // namespace qel
