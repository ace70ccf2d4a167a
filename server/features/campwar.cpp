// The Seat War's requests: the hall, what seats bring, and reports. Armies and camps stand in campwar/; what happens by
// itself, and how fights end, is CampWarHost's.
#include "protocol/campwar.h"

#include <algorithm>
#include <functional>
#include <set>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/campwar/model/CampWarConfig.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/features/arena/ArenaReports.h"
#include "server/features/campwar/SeatRequests.h"
#include "server/features/debug/DebugOperations.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::campwar;
namespace codes = protocol::develop;

namespace {

// --- the hall

/// The name under a camp's letters: a neighbour's, so that no player finds the own name under what he never wrote.
std::string letterAuthor(const SeatVisit& visit) {
  const SeatCamp& camp = visit.camp();
  const auto titled = std::ranges::find_if(camp.titles, Neighbours::isNeighbour);
  if (titled != camp.titles.end()) return visit.server.get<Neighbours>().resident(*titled).name;
  if (!camp.neighbourArmies.empty())
    return visit.server.get<Neighbours>().resident(visit.war.armies().find(camp.neighbourArmies.front())->rid).name;
  return visit.server.world().strings().get("CampWar_Notice_Default_Name");
}

/// Sends a letter with the seat that the camp wants, when the player comes for the first time in a week.
void tellGoal(SeatVisit& visit) {
  const SeatCamp& camp = visit.war.camp(visit.member().camp);
  if (camp.goal < 0 || visit.member().toldGoal == visit.week().monday) return;
  // Not on Sunday night, when no other army would follow the player's before the week ends.
  if (!visit.war.neighbours().stillFollow()) return;
  visit.changeMember().toldGoal = visit.week().monday;
  const Strings& strings = visit.server.world().strings();
  const std::string seat = campWarSeatName(visit.server.world(), visit.hall().seat(camp.goal).key);
  const std::string wish = strings.get("CampWar_Letter_Goal", Value::map({{"name", seat}}));
  sendMail(visit.player, "Mail_CampWar_Letter", Value::map({{"name", letterAuthor(visit)}, {"text", wish}}));
}

Record enterHall(SeatVisit& visit) {
  visit.renewAll();
  visit.war.audience().noteLooking(visit.player.roleId());
  tellGoal(visit);
  return visit.record();
}

Record heartbeat(SeatVisit& visit) {
  if (!visit.war.audience().noteLooking(visit.player.roleId())) return visit.record();
  return Value::map({{"season", visit.war.season()},
                     {"camps", visit.war.camps()},
                     {"newReport", visit.member().newReports},
                     {"gbPlayer", visit.own().value}});
}

// --- reports

ArenaReport reportOf(const SeatVisit& visit, const SeatFight& fight) {
  ArenaReport report = arenaReport(visit.server, fight.fight, "campWar");
  if (fight.guard)
    report.defender.nickname =
        visit.war.guardName(static_cast<CampPlayerNameType>(fight.guard), visit.hall().placeOf(fight.xy));
  report.inReach = false;
  return report;
}

std::vector<Value> reports(const SeatVisit& visit, const std::vector<std::int64_t>& ids) {
  std::vector<Value> list;
  for (const std::int64_t id : ids)
    if (const SeatFight* fight = visit.war.fights().find(std::to_string(id))) {
      Value report = writeFields(reportOf(visit, *fight));
      report.set("xy", fight->xy);
      report.set("taken", fight->taken);
      list.push_back(std::move(report));
    }
  return list;
}

/// The latest fights on a seat, as far as a camp still has reports of them.
std::vector<Value> fightsAt(const SeatVisit& visit, int place) {
  constexpr std::size_t kShown = 3;
  std::set<std::int64_t, std::greater<>> fights;
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp)
    for (const std::int64_t id : visit.war.camp(camp).reports)
      if (const SeatFight* fight = visit.war.fights().find(std::to_string(id));
          fight && fight->xy == visit.hall().seat(place).key)
        fights.insert(id);
  std::vector<std::int64_t> latest(fights.begin(), fights.end());
  latest.resize(std::min(latest.size(), kShown));
  return reports(visit, latest);
}

SeatReports ownReports(SeatVisit& visit) {
  const auto unread = static_cast<std::size_t>(visit.member().newReports);
  SeatReports own{reports(visit, visit.member().reports), 0};
  for (std::size_t i = 0; i < own.reports.size(); ++i) own.reports[i].set("isNew", i < unread);
  visit.changeMember().newReports = 0;
  return own;
}

AnswerTo<Replay> watch(SeatVisit& visit, const FightId& asked) {
  const SeatFight* fight = visit.war.fights().find(asked.id);
  if (!fight) return codes::kBadRequest;
  const Value records = replayFight(visit.server.world(), fight->fight, "");
  if (records.isNull()) return Replay();
  return Replay{writeFields(ArenaFight{reportOf(visit, *fight), records["records"]})};
}

// --- seats, and what they bring

/// How an army can get to a seat, and how likely it wins there: 0 when it can't go, else 1 to 4.
Way wayOf(const SeatVisit& visit, const CampWarArmy& army, int place) {
  constexpr double kEven = 0.35, kGood = 0.6, kSafe = 0.85;
  const std::vector<int> way = visit.hall().way(visit.week().owners, army.camp, army.at, place);
  const bool free = army.state == CampWarTeamState::kHome || army.state == CampWarTeamState::kSeated;
  Way found{.steps = static_cast<int>(way.size()), .oil = 0};
  found.oil = found.steps * visit.rules()["StepOil"].integer();
  if (way.empty() || !free || army.heroes.empty()) return found;
  const double likely = visit.week().owner(place) == army.camp ? 1 : visit.war.chance(army, place);
  found.chance = 1 + (likely >= kEven) + (likely >= kGood) + (likely >= kSafe);
  return found;
}

AnswerTo<CellInfo> cellInfo(SeatVisit& visit, const Seat& asked) {
  const int place = visit.hall().placeOf(asked.xy);
  if (place < 0) return codes::kBadRequest;
  CellInfo info{visit.war.cell(place), {}, fightsAt(visit, place)};
  for (const CampWarArmy* army : visit.armies()) info.ways[std::to_string(army->number)] = wayOf(visit, *army, place);
  return info;
}

Cells someCells(SeatVisit& visit, const Seats& asked) {
  Cells cells;
  for (const int xy : asked.cells)
    if (const int place = visit.hall().placeOf(xy); place >= 0) cells.cells[std::to_string(xy)] = visit.war.cell(place);
  return cells;
}

AnswerTo<Earned> takeEarnings(SeatVisit& visit) {
  Amounts amounts;
  // armies() also stores what the seats of the player's armies have earned until now.
  visit.armies();
  CampWarMember& member = visit.changeMember();
  visit.war.payBase(member);
  for (const auto& [id, whole] : member.takeable()) {
    amounts.push_back({id, whole});
    member.stored[id] -= static_cast<double>(whole);
  }
  if (amounts.empty()) return kNothingStored;
  member.taken = visit.war.time();
  const Value rewards = give(visit.player, amounts);
  return Earned{rewards, visit.own()};
}

/// Gives what lay under seats that the camp was first to take. This week's rewards are for players who have marched.
AnswerTo<Earned> takeFinds(SeatVisit& visit) {
  const std::vector<std::string> found = visit.war.untakenFinds(visit.member());
  if (found.empty()) return codes::kConditionMissing;
  CampWarMember& member = visit.changeMember();
  member.earlierFinds.clear();
  if (member.marched == visit.week().monday) member.takenFinds = static_cast<int>(visit.week().found.size());
  Value rewards = Value::list();
  for (const std::string& reward : found) append(rewards, give(visit.player, reward));
  return Earned{rewards, visit.own()};
}

}  // namespace

namespace features {

void campwar(Server& server) {
  handleVisit(server, kQueryMapInfo, enterHall);
  handleVisit(server, kHeartbeat, heartbeat);
  handleVisit(server, kQueryAllMarch, [](SeatVisit& visit) { return AllMarches{visit.war.marches()}; });
  handleVisit(server, kQueryCellInfo, cellInfo);
  handleVisit(server, kQueryCellSimpleInfo, someCells);
  handleVisit(server, kQueryBattleReport, watch);
  handleVisit(server, kQueryCampBattleReport, [](SeatVisit& visit) {
    return SeatReports{reports(visit, visit.camp().reports), {}};
  });
  handleVisit(server, kQuerySelfBattleReport, ownReports);
  handleVisit(server, kObtainReward, takeEarnings);
  handleVisit(server, kObtainBattleRewards, takeFinds);
  seatArmies(server);
  seatCamps(server);

  auto& war = server.get<CampWarHost>();
  server.onEveryRequest([&war](PlayerData& player) {
    war.letters().deliver(player);
    war.updateHomeScreen(player);
  });
  constexpr int kResetSeason = 452;
  server.get<DebugOperations>().add(kResetSeason, [&war](PlayerData&, const Value&) -> std::string {
    war.catchUp();
    war.endSeason();
    return {};
  });
}

}  // namespace features
}  // namespace qel
