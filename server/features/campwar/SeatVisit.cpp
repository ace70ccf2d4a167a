/*
 * Answers one player's request in the Seat War: it brings the player's record and armies into the
 * present season, moves heroes in and out of armies, and builds what the hall's screens show.
 * beginSeasonIfNew() has to come first, because member() dereferences the record without asking
 * whether there is one. A hero's wound is noted either in the hp of an army or in the member's
 * fighters; dismiss() moves it one way and join() the other. join() ends in renew(), so that the
 * stored team follows the heroes.
 */
#include "server/features/campwar/SeatVisit.h"

#include <algorithm>
#include <iterator>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/campwar.h"
#include "qel/gameplay/campwar/model/CampWarEffectManager.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "server/core/Goods.h"
#include "server/features/campwar/SeatSeasons.h"

namespace qel {
namespace {

/// Adds an army's heroes to those who can't go with another one.
void take(Team& taken, const std::map<std::string, std::string>& heroes) {
  Team::Places bench = taken.getSupport();
  // The bench is numbered from 1 without gaps, so the next number is its size plus one: after two
  // heroes comes 3. Positions in the army don't matter here.
  for (const auto& [position, hero] : heroes) bench[static_cast<int>(bench.size()) + 1] = hero;
  taken.setSupport(std::move(bench));
}

}  // namespace

// find() comes first because edit() creates a missing record, and asking for an army must not
// found one. healAndPay() runs on each call, so callers get the army as it is now.
CampWarArmy* SeatVisit::army(int number) const {
  const std::string id = key(number);
  if (!war.armies().find(id)) return nullptr;
  CampWarArmy& army = war.armies().edit(id);
  war.healAndPay(army);
  return &army;
}

// Stops at the present team count: an army with a higher number may still be stored, but isn't
// listed.
std::vector<CampWarArmy*> SeatVisit::armies() const {
  std::vector<CampWarArmy*> own;
  for (int number = 1; number <= techs().getTeamCount(); ++number)
    if (CampWarArmy* one = army(number)) own.push_back(one);
  return own;
}

const BattleMatrixRow& SeatVisit::layout() const {
  return player.world().config().row<BattleMatrixRow>(techs().getMatrixId());
}

void SeatVisit::beginSeasonIfNew() {
  const CampWarMember* known = war.members().find(player.roleId());
  if (known && known->season == week().season) return;
  // Noted before changeMember(), which creates the record of a newcomer.
  const bool isNew = !known;
  CampWarMember& member = changeMember();
  member.camp = SeatHall::campOf(player.at("player.groupId").view());
  if (isNew) {
    // A newcomer's clocks begin now, so that no time before the first visit counts.
    member.taken = member.basePaid = member.lastLetter = war.time();
  } else {
    // If the letter of the last season still waits, it brings the crystals for that season's goods, and nothing is left
    // to exchange below.
    war.letters().deliver(player);
    give(player, leaveSeatSeason(player, member));
  }
  if (!enterSeatSeason(player, member, week().season))
    give(player, readFields<Amounts>(player.world().config().constant("GB_Welcome")));
  if (!army(1)) return fillArmies();
  // The technologies that allowed more heroes and armies have ended with the last season.
  const auto room = static_cast<std::size_t>(layout().room());
  // Goes on past the team count until a number has no army, because armies that a lost technology
  // allowed must be emptied too: with a count of 2, army 3 has room for 0. Heroes leave from the
  // end of the map, whose positions are sorted as text.
  for (int number = 1; army(number); ++number) {
    // A copy is needed: fillArmy() dismisses the army first, which clears army->heroes. Each army
    // gets back only heroes of its own, so filling them one by one loses no wounds.
    std::map<std::string, std::string> heroes = army(number)->heroes;
    while (heroes.size() > (number <= techs().getTeamCount() ? room : 0)) heroes.erase(std::prev(heroes.end()));
    fillArmy(number, heroes);
  }
}

void SeatVisit::renew(CampWarArmy& army) {
  Team team;
  Team::Places places;
  for (const auto& [position, hero] : army.heroes) places[std::stoi(position)] = hero;
  team.setWaves({places});
  player.world().get<CampWarEffectManager>().refreshEffect(techs());
  Value data = battlePlayerData(player.world(), team, GameEnvType::kCampWar);
  // Read before data is moved into the stored team below.
  army.combat = data["combat"].number();
  army.hero = army.heroes.empty() ? std::string() : army.heroes.begin()->second;
  war.teams().edit(army.key()).data = std::move(data);
}

void SeatVisit::renewAll() {
  for (CampWarArmy* army : armies()) renew(*army);
}

// A hero without an entry in hp counts as unhurt and needs no note. The time is kept with the
// health, because war.healed() needs both to tell how the hero is later.
void SeatVisit::dismiss(CampWarArmy& army) const {
  for (const auto& [hero, left] : army.hp) changeMember().fighters[hero] = {left, war.time()};
  army.hp.clear();
  army.heroes.clear();
}

int SeatVisit::fillArmy(int number, const std::map<std::string, std::string>& heroes) {
  CampWarArmy& army = war.armies().edit(key(number));
  // An empty rid means that edit() has just created the army. updatedUntil starts now, so that
  // healAndPay() has no earlier time to make up for.
  if (army.rid.empty()) {
    army.rid = player.roleId();
    army.number = number;
    army.camp = member().camp;
    army.at = home();
    army.updatedUntil = war.time();
  }
  war.healAndPay(army);
  // Heroes change only at home. Elsewhere the army keeps them, and the caller gets kChanged.
  if (army.state != CampWarTeamState::kHome) return protocol::campwar::kChanged;
  dismiss(army);
  join(army, heroes);
  return 0;
}

// The positions must be free, because insert() keeps a hero who already stands there. A noted
// wound moves into the army as far as it hasn't healed: 0.6 goes to hp, 1 doesn't. The note is
// erased in both cases, so that the wound isn't kept twice.
void SeatVisit::join(CampWarArmy& army, const std::map<std::string, std::string>& heroes) {
  CampWarMember& member = changeMember();
  // The health below is counted up to now, so the army's own healing has to go on from here.
  army.updatedUntil = war.time();
  army.heroes.insert(heroes.begin(), heroes.end());
  for (const auto& [position, hero] : heroes)
    if (const auto hurt = member.fighters.find(hero); hurt != member.fighters.end()) {
      if (const double left = war.healed(hurt->second); left < 1) army.hp[hero] = left;
      member.fighters.erase(hurt);
    }
  renew(army);
}

// Works in two passes: first the armies at home are emptied and the heroes of the others set
// aside, then those at home are filled by number. If army 2 of three is out, army 1 takes the
// strongest who aren't in it, and army 3 chooses from the rest. When nobody is left, an army is
// still created, without heroes.
void SeatVisit::fillArmies() {
  Team taken;
  for (CampWarArmy* army : armies())
    army->state == CampWarTeamState::kHome ? dismiss(*army) : take(taken, army->heroes);
  for (int number = 1; number <= techs().getTeamCount(); ++number) {
    const CampWarArmy* known = army(number);
    if (known && known->state != CampWarTeamState::kHome) continue;
    const Team team = TeamRules(player.world()).strongest(layout(), 0, taken);
    std::map<std::string, std::string> heroes;
    if (!team.empty())
      for (const auto& [position, hero] : team.getWaves().front()) heroes[std::to_string(position)] = hero;
    fillArmy(number, heroes);
    take(taken, heroes);
  }
}

void SeatVisit::addHeroes(int more) {
  Team taken;
  // The heroes of all armies are set aside from the start, so that none is given one who stands in
  // a later army.
  for (const CampWarArmy* army : armies()) take(taken, army->heroes);
  BattleMatrixRow places = layout();
  places.martrix = {more};
  for (CampWarArmy* army : armies()) {
    if (army->heroes.empty()) continue;
    const Team team = TeamRules(player.world()).strongest(places, 0, taken);
    // With no free hero left, the later armies would get none either.
    if (team.empty()) return;
    for (const auto& [position, hero] : team.getWaves().front()) {
      // Tries the proposed position, then the following ones, and after the last begins again at
      // 1. With a battleField of 9 and positions 8 and 9 occupied, a hero meant for 8 ends at 1.
      // One position has to be free.
      int free = position;
      while (army->heroes.contains(std::to_string(free))) free = free % places.battleField + 1;
      join(*army, {{std::to_string(free), hero}});
    }
    take(taken, army->heroes);
    war.noteChange(*army);
  }
}

protocol::campwar::Member SeatVisit::own() const {
  Value teams = Value::map();
  for (const CampWarArmy* one : armies()) {
    Value army = writeFields(*one);
    army.set("health", one->health());
    teams.set(std::to_string(one->number), army);
  }
  // The base is paid before the fields are written, so that the answer already contains it.
  CampWarMember& known = changeMember();
  war.payBase(known);
  // An empty store can't be emptied, so its hours would run out with nothing in it. They begin now instead.
  if (known.takeable().empty()) known.taken = war.time();
  Value data = writeFields(member());
  for (const char* ours : {"filled", "filledUntil"}) data.erase(ours);
  data.set("teams", teams);
  data.set("waiting", war.untakenFinds(member()).size());
  data.set("teamCount", techs().getTeamCount());
  data.set("matrix", techs().getMatrixId());
  data.set("playerInherit", Value::map({{"campId", SeatHall::groupOf(member().camp)}}));
  return data;
}

Value SeatVisit::notice() const {
  Value notice = writeFields(camp().notice);
  const std::vector<std::string>& titles = camp().titles;
  notice.set("canUpdate", std::ranges::find(titles, player.roleId()) != titles.end());
  return notice;
}

protocol::campwar::Record SeatVisit::record() const {
  // Within the server a seat is its place, an index into seats(); the client gets the seat's key
  // instead.
  Value cells = Value::map(), hold = Value::list(), found = Value::list(), events = Value::list();
  for (std::size_t place = 0; place < hall().seats().size(); ++place)
    cells.set(std::to_string(hall().seats()[place].key), war.cell(static_cast<int>(place)));
  for (const int place : camp().hold) hold.push(hall().seat(place).key);
  for (const SeatWeek::Found& one : week().found) found.push(hall().seat(one.place).key);
  const Value& bells = player.world().config().constant("GB_Events");
  // Builds the same ids as SeatWar::ring(): the first bell of day 2 is "Event_Event_D2_1". Day 1
  // is the day after week().monday, because the hall is dark until then; hence phaseStartTs is a
  // day later, too.
  for (int day = 1; day <= 6; ++day)
    for (std::size_t bell = 0; bell < bells.size(); ++bell) {
      const std::string id = "Event_Event_D" + std::to_string(day) + "_" + std::to_string(bell + 1);
      events.push(Value::map(
          {{"id", id},
           {"timeConfig",
            Value::map({{"phaseStartTs", week().monday + 1000LL * TimeUtil::kDaySeconds},
                        {"timeConfig", Value::map({{"date", Value::list({day})}, {"time", bells.at(bell)}})}})}}));
    }
  return Value::map({{"groupNotice", notice()},
                     {"mapInfo", Value::map({{"seasonId", week().seasonId},
                                             {"mapConfigId", week().mapId},
                                             {"id", week().season},
                                             {"camps", war.camps()},
                                             {"gbCellInfoMap", cells},
                                             {"eventSupervisor", Value::map({{"allEvents", events}})}})},
                     {"gbPlayer", own().value},
                     {"season", war.season()},
                     {"newReport", member().newReports},
                     {"campTitleCells", hold},
                     {"found", found},
                     {"techs", writeFields(camp().techs)},
                     {"recommended", camp().recommended},
                     {"marches", war.marches()}});
}

}  // namespace qel
