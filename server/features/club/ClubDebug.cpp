// Debug operations of clubs: they make clubs, applicants, members, levels and bosses.
#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/club/model/ClubBossRules.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "server/features/club/ClubBossFights.h"
#include "server/features/club/ClubBossHost.h"
#include "server/features/club/ClubBossRace.h"
#include "server/features/club/ClubFacts.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/debug/DebugOperations.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

// Upper bound for the numbers that countIn reads.
constexpr std::int64_t kMost = 1000;

// A negative number becomes 0 and one above kMost becomes 1000, so callers needn't check the
// range. Where 0 is of no use, the caller raises it to 1 itself, as for `uid` and `level`.
std::int64_t countIn(const Value& values, const char* name) {
  return std::clamp<std::int64_t>(values[name].integer(), 0, kMost);
}

/// Neighbours who may change clubs: as many as `count` says, beginning with the neighbour whose number is `uid`.
std::vector<std::string> freeNeighbours(Server& server, const Value& values) {
  std::vector<std::string> found;
  // Searches upwards from `uid`. The size is tested before isFree, so once enough are found the
  // remaining passes don't ask about clubs any more. With uid 5 and count 2, if 5 and 7 are free
  // but 6 isn't, the result is 5 and 7. It is shorter than `count` when the town has too few free
  // neighbours from there on.
  for (auto number = static_cast<int>(std::max<std::int64_t>(countIn(values, "uid"), 1));
       number <= Neighbours::kPerTown; ++number)
    if (const std::string rid = server.get<Neighbours>().roleId(number);
        static_cast<std::int64_t>(found.size()) < countIn(values, "count") && server.get<Clubs>().isFree(rid))
      found.push_back(rid);
  return found;
}

}  // namespace

/// Debug operations of the club boss.
static void clubBossDebug(Server& server) {
  auto& bosses = server.get<ClubBossHost>();
  // Wraps an operation that needs a Giant. The club is brought up to date before boss.point is
  // tested, so the test and `work` see today's boss. `work` only changes the club in memory; keep
  // stores it afterwards, whatever text `work` returns.
  const auto add = [&](int number, std::function<std::string(PlayerData&, Club&, const Value&)> work) {
    server.get<DebugOperations>().add(
        number, [&server, &bosses, work = std::move(work)](PlayerData& player, const Value& values) -> std::string {
          auto club = server.get<Clubs>().of(player);
          if (club) bosses.bringUpToDate(*club);
          if (!club || club->boss.point.empty()) return "Your club has no Giant yet.";
          std::string told = work(player, *club, values);
          server.get<Clubs>().keep(*club);
          return told;
        });
  };
  // Asks the rules anew at each use, when an operation runs rather than when it is registered.
  const auto points = [&server] { return ClubBossRules(server.world()).getClubBossPoint(); };
  add(441, [&bosses, points](PlayerData&, Club& club, const Value&) -> std::string {
    bosses.endRound(club);
    bosses.bringBoss(club, points().front());
    return {};
  });
  add(442, [&server](PlayerData&, Club&, const Value&) -> std::string {
    server.get<ClubBossRace>().forgetDefeats();
    return {};
  });
  add(443, [&server, &bosses, points](PlayerData&, Club& club, const Value& values) -> std::string {
    const std::vector<std::string> all = points();
    // `count` is a place from 1, held within the list, and 1 if it isn't given. With five points
    // and count 3, the loop marks all[0] and all[1] as defeated, and all[2] gets the boss.
    const auto place = static_cast<std::size_t>(
        std::clamp<std::int64_t>(values["count"].integer(1), 1, static_cast<std::int64_t>(all.size())));
    // Now all bosses before this one count as defeated, and none after it.
    club.boss.defeated.clear();
    for (std::size_t i = 0; i + 1 < place; ++i) club.boss.defeated[all[i]].time = server.world().get<TimeUtil>().now();
    bosses.bringBoss(club, all[place - 1]);
    return {};
  });
  add(444, [&bosses](PlayerData& player, Club& club, const Value& values) -> std::string {
    // The damage can't exceed what the boss has left, nor heal it: with 500 hp, 800 counts as 500
    // and -20 as 0.
    bosses.hit(club, player.roleId(), std::clamp(values["damage"].number(), 0.0, club.boss.hp));
    return {};
  });
  add(445, [&server](PlayerData& player, Club&, const Value&) -> std::string {
    server.get<ClubBossFights>().setTries(player, ClubBossRules(server.world()).getDailyTimes());
    return {};
  });
  add(446, [&server, &bosses](PlayerData&, Club& club, const Value& values) -> std::string {
    constexpr std::size_t kShown = 10;
    // Without a `pointId` the hitters of the present boss are listed.
    const std::string point = values["pointId"].text().empty() ? club.boss.point : values["pointId"].text();
    std::string told;
    std::size_t rank = 0;
    for (const auto& [damage, rid] : bosses.hitters(club, point))
      if (++rank <= kShown)
        told += std::to_string(rank) + ". " + server.get<Neighbours>().resident(rid).name + ": " +
                Value(damage).text() + "\n";
    return told.empty() ? "Nobody has hit this Giant." : told;
  });
}

// Operations that work on the player's own club go through the local `add`, which finds the club
// and stores it afterwards. Those that make or close clubs are registered directly, since the
// player needn't be in a club for them, and so they must call keep or disband themselves.
void clubDebug(Server& server) {
  auto& clubs = server.get<Clubs>();
  auto& debug = server.get<DebugOperations>();
  const auto add = [&](int number, std::function<std::string(PlayerData&, Club&, const Value&)> work) {
    debug.add(number, [&clubs, work = std::move(work)](PlayerData& player, const Value& values) -> std::string {
      auto club = clubs.of(player);
      if (!club) return "You are in no club.";
      std::string told = work(player, *club, values);
      clubs.keep(*club);
      return told;
    });
  };
  debug.add(271, [&server, &clubs](PlayerData&, const Value& values) -> std::string {
    const Value& icons = server.world().config().constant("Club_Icon");
    for (const std::string& leader : freeNeighbours(server, values)) {
      // The name contains the id, which exists only once createEmpty has made the club, so it is
      // set afterwards. Each free neighbour gets a club of their own, joins it first and then
      // leads it.
      Club club = clubs.createEmpty("", icons.at(0)["id"].view());
      club.name = "Club " + club.id;
      clubs.addNeighbour(leader, club);
      clubs.makeLeader(leader, club);
      clubs.keep(club);
    }
    return {};
  });
  // Disbands every club in byLevel except the one with the id `but`. An id for which read finds no
  // club is skipped.
  const auto closeAll = [&clubs](std::string_view but) {
    for (const auto& [level, id] : clubs.byLevel())
      if (auto club = id == but ? std::nullopt : clubs.read(id)) clubs.disband(*club);
    return std::string();
  };
  debug.add(272, [closeAll](PlayerData&, const Value&) { return closeAll(""); });
  debug.add(273, [closeAll, &clubs](PlayerData& player, const Value&) { return closeAll(clubs.clubOf(player)); });
  add(274, [&server](PlayerData&, Club& club, const Value& values) -> std::string {
    for (const std::string& rid : freeNeighbours(server, values))
      club.applicants[rid] = server.world().get<TimeUtil>().now();
    return {};
  });
  add(275, [&server, &clubs](PlayerData&, Club& club, const Value& values) -> std::string {
    for (const std::string& rid : freeNeighbours(server, values)) {
      // Neighbours take up chairs here, unlike in isFull, which counts real players only. Those
      // added before the chairs ran out stay in the club, since `add` stores it even when a
      // message is returned.
      if (static_cast<int>(club.members.size()) >= memberLimit(server, club)) return "Every chair is taken.";
      if (!club.members.contains(rid)) clubs.addNeighbour(rid, club);
    }
    return {};
  });
  add(276, [](PlayerData& player, Club& club, const Value& values) -> std::string {
    const std::string rid = values["rid"].text().empty() ? player.roleId() : values["rid"].text();
    const auto member = club.members.find(rid);
    if (member == club.members.end()) return "Nobody in your club has that id.";
    // Raises only the member's own sum of this week. club.week, from which closeWeek adds up the
    // deeds of the club, stays as it is.
    member->second.gifts += static_cast<int>(countIn(values, "count"));
    return {};
  });
  add(277, [&server](PlayerData&, Club& club, const Value& values) -> std::string {
    ClubTechnologyList points = technologyOf(server, club);
    ClubTechPoint& house = *points.getPointById(kClubhousePoint);
    const std::int64_t level = std::clamp<std::int64_t>(countIn(values, "level"), 1, house.getMaxLevel());
    house.synchronize(Value::map({{"level", level}}));
    // technologyOf returns a list of its own, so the new level reaches the club only by being
    // written back to `techs`.
    club.techs = points.progress();
    return {};
  });
  add(280, [&server](PlayerData&, Club& club, const Value& values) -> std::string {
    ClubTechnologyList points = technologyOf(server, club);
    // Counts from 1 through the points of all branches in order. If the first branch has 3 points,
    // index 5 is the second point of the second branch. An index of 0, a negative one or one past
    // the last point never brings `left` to 0 in the loop, and the message below is returned.
    std::int64_t left = values["index"].integer();
    for (const auto& branch : points.getList())
      for (const auto& point : branch->getTechPoints()) {
        if (--left != 0) continue;
        point->addExp(std::clamp<std::int64_t>(values["count"].integer(), 0, 100'000'000));
        club.techs = points.progress();
        return {};
      }
    return "There is no such point.";
  });
  add(278, [&clubs](PlayerData& player, Club& club, const Value&) -> std::string {
    if (club.leader() != player.roleId()) clubs.makeLeader(player.roleId(), club);
    return {};
  });
  clubBossDebug(server);
}

}  // namespace qel
