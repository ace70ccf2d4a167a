// Requests about the player's armies in the Seat War.
#include <algorithm>
#include <cmath>
#include <set>
#include <string>
#include <vector>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/campwar/model/CampWarConfig.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "server/core/Goods.h"
#include "server/features/arena/ArenaReports.h"
#include "server/features/campwar/SeatRequests.h"

namespace qel {
namespace {

using namespace protocol::campwar;
namespace codes = protocol::develop;

constexpr const char* kOil = "IR_GBMine";
// The positions of an army.
constexpr int kCells = 6;

Marched marched(const SeatVisit& visit) { return {visit.war.marches(), visit.own()}; }

/// "3" as 3; nothing for what is no number from 1 to `most`, or written otherwise.
std::optional<int> numberUpTo(const std::string& text, int most) {
  const auto number = parseNumber(text);
  // The range is checked before the cast. The comparison with the number written out refuses
  // spellings such as "03" or "2.5", so two different keys can't mean the same army or position.
  if (!number || *number < 1 || *number > most || std::to_string(static_cast<int>(*number)) != text) return {};
  return static_cast<int>(*number);
}

// Goes through the request twice: the first pass only checks, the second fills the armies. A
// refusal in the first pass therefore leaves all heroes where they are. Armies that the request
// doesn't name keep their heroes.
AnswerTo<OwnMember> saveTeams(SeatVisit& visit, const Teams& asked) {
  const auto room = static_cast<std::size_t>(visit.layout().room());
  const int most = visit.techs().getTeamCount();
  if (asked.teams.empty()) return codes::kBadRequest;
  // Begins with the heroes of the armies that the request leaves alone, and then gets each hero it
  // names. A failed insert() thus finds both a hero who serves in another army and one who is
  // named twice.
  std::set<std::string> taken;
  std::vector<CampWarArmy*> changed;
  for (CampWarArmy* army : visit.armies())
    if (!asked.teams.contains(std::to_string(army->number)))
      for (const auto& [position, hero] : army->heroes) taken.insert(hero);
    else if (army->state != CampWarTeamState::kHome)
      return kChanged;
    else
      changed.push_back(army);
  for (const auto& [name, places] : asked.teams) {
    const auto number = numberUpTo(name, most);
    // `room` limits how many heroes an army has, kCells where they may stand. With room for 4,
    // position "6" is allowed, but a fifth hero isn't.
    if (!number || places.size() > room) return codes::kBadRequest;
    for (const auto& [position, hero] : places)
      if (!numberUpTo(position, kCells) || !visit.player.world().get<HeroList>().getHeroById(hero) ||
          !taken.insert(hero).second)
        return codes::kBadRequest;
  }
  // All armies are emptied first, because heroes may change from one to another.
  for (CampWarArmy* army : changed) visit.dismiss(*army);
  // The names have passed numberUpTo() above, so std::stoi() can't throw here.
  for (const auto& [name, places] : asked.teams)
    if (const int code = visit.fillArmy(std::stoi(name), places)) return code;
  return OwnMember{visit.own()};
}

OwnMember autoTeams(SeatVisit& visit) {
  visit.fillArmies();
  return {visit.own()};
}

AnswerTo<Marched> march(SeatVisit& visit, const MarchOrder& asked) {
  CampWarArmy* army = visit.army(asked.team);
  const int to = visit.hall().placeOf(asked.to);
  if (!army || to < 0 || army->heroes.empty()) return codes::kBadRequest;
  if (visit.week().isRestDay) return kRestDay;
  // A seated army may march straight on to another seat without going home first.
  if (army->state != CampWarTeamState::kHome && army->state != CampWarTeamState::kSeated) return kChanged;
  const SeatHall::Seat& seat = visit.hall().seat(to);
  const bool own = visit.week().owner(to) == army->camp;
  // A seat of the own camp takes the army only while it has room: with room for 3 and 3 armies
  // there, the answer is kChanged. The own home is refused too, since the way back goes through
  // callBack().
  if (own && (seat.home || static_cast<int>(visit.war.armiesAt(to).size()) >= seat.room)) return kChanged;
  if (army->health() < visit.rules()["MarchLeastHP"].number()) return kTooHurt;
  const std::vector<int> way = visit.hall().way(visit.week().owners, army->camp, army->at, to);
  if (way.empty()) return kNoWay;
  // Each entry of the way costs StepOil: 4 entries at 5 oil make 20.
  const std::int64_t oil = static_cast<std::int64_t>(way.size()) * visit.rules()["StepOil"].integer();
  // Oil is spent after all the checks, so a refused march costs nothing.
  if (spend(visit.player, {{kOil, oil}})) return kNoOil;
  visit.renew(*army);
  visit.war.depart(*army, to);
  // Followers are only considered for a seat that the camp doesn't hold, a free one included.
  if (!own) visit.war.neighbours().follow(*army);
  return marched(visit);
}

// The army's state decides what happens: a recovering army goes home at once for oil, one on its
// way turns back, and a seated one marches home. Whatever fits none of these cases gets kChanged.
AnswerTo<Marched> callBack(SeatVisit& visit, const TeamRecall& asked) {
  CampWarArmy* army = visit.army(asked.team);
  if (!army) return codes::kBadRequest;
  const std::int64_t now = visit.war.time();
  if (army->state == CampWarTeamState::kRecovers && asked.now.value_or(false)) {
    // A minute that has begun counts in full: 90'000 ms are paid as 2 minutes. Without the cast to
    // double, the division would already have cut them down to 1.
    const auto minutes = static_cast<std::int64_t>(std::ceil(static_cast<double>(army->end - now) / 60'000));
    if (spend(visit.player, {{kOil, minutes * visit.rules()["HurryOil"].integer()}})) return kNoOil;
    visit.war.goHome(*army);
  } else if (army->onTheWay()) {
    // The army has turned back already.
    if (army->to == army->at) return kChanged;
    World& world = visit.player.world();
    const bool early = hasCampWarArmyJustLeft(world, *army);
    // Only the state kMarch is bound to the short time after leaving. In another state on the way
    // the army may still turn later, but then without getting oil back.
    if (army->state == CampWarTeamState::kMarch && !early) return kTooLate;
    // Has to come before turnBack(), because an army that has turned has the seat it came from as
    // its goal, and the oil is worked out from the army.
    if (const std::int64_t oil = campWarOil(world, visit.hall(), *army); early && oil > 0)
      give(visit.player, Amounts{{kOil, oil}});
    visit.war.turnBack(*army);
  } else if (army->state == CampWarTeamState::kSeated) {
    // An army whose way home is cut off is there at once.
    if (!visit.war.depart(*army, visit.home())) visit.war.goHome(*army);
  } else {
    return kChanged;
  }
  return marched(visit);
}

// Used both for telling the price and for charging it, so the two agree as long as the wounds stay
// the same.
std::int64_t healingPrice(const SeatVisit& visit, const CampWarArmy& army) {
  return army.wounds() * visit.rules()["CureOil"].integer();
}

AnswerTo<OilPrice> tellHealingPrice(SeatVisit& visit, const TeamNumber& asked) {
  const CampWarArmy* army = visit.army(asked.team);
  if (!army) return codes::kBadRequest;
  return OilPrice{healingPrice(visit, *army)};
}

AnswerTo<OwnMember> healArmy(SeatVisit& visit, const TeamNumber& asked) {
  CampWarArmy* army = visit.army(asked.team);
  if (!army) return codes::kBadRequest;
  if (army->onTheWay()) return kChanged;
  const std::int64_t oil = healingPrice(visit, *army);
  // An army without wounds has a price of 0 and ends here.
  if (oil <= 0) return codes::kAlreadyDone;
  if (spend(visit.player, {{kOil, oil}})) return kNoOil;
  // An empty `hp` stands for an unhurt army, as in CampWarHost::resetHall(), so this heals all its
  // heroes at once.
  army->hp.clear();
  visit.war.noteChange(*army);
  return OwnMember{visit.own()};
}

/// The heroes of an army that sits in a seat or marches. Everybody may see them.
AnswerTo<ArmyHeroes> heroesOf(SeatVisit& visit, const ArmyKey& asked) {
  // Armies are stored under the player's id and their number, such as "n12:2". A request without a
  // number means army 1.
  const CampWarArmy* army = visit.war.armies().find(asked.rid + ":" + std::to_string(asked.team.value_or(1)));
  // An army that stays at home gets the same answer as one that doesn't exist, so others can't
  // find out about it.
  if (!army || (army->state != CampWarTeamState::kSeated && !army->onTheWay())) return codes::kBadRequest;
  ArmyHeroes heroes;
  for (const ArenaReport::Hero& hero : arenaHeroes(visit.war.teamOf(*army))) heroes.heroes.push_back(writeFields(hero));
  return heroes;
}

}  // namespace

// A function that returns an AnswerTo gives either the answer or an error code. One that returns
// the plain type, such as autoTeams(), has no refusal of its own.
void seatArmies(Server& server) {
  handleVisit(server, kSaveGbTeams, saveTeams);
  handleVisit(server, kAutoGBTeamup, autoTeams);
  handleVisit(server, kTeamGoMarch, march);
  handleVisit(server, kQueryTakeAwayTeam, callBack);
  handleVisit(server, kHpCure, healArmy);
  handleVisit(server, kGetCureCost, tellHealingPrice);
  handleVisit(server, kGetGBTeamInfo, heroesOf);
}

}  // namespace qel
