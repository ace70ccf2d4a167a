// The armies of CampWarHost: their marches, their fights for seats, and the seats that they hold.
#include <algorithm>
#include <cmath>
#include <functional>
#include <set>
#include <string>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "protocol/campwar.h"
#include "qel/gameplay/arena/model/GroupRow.h"
#include "qel/gameplay/campwar/model/CampWarConfig.h"
#include "qel/gameplay/campwar/model/GBCMapRow.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/features/campwar/CampWarHost.h"
#include "server/features/campwar/SeatRules.h"
#include "server/features/campwar/SeatVisit.h"
#include "server/neighbours/Meetings.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::campwar;

namespace {

constexpr const char* kBattle = "GB_Battle";
// How many fights are in the reports of a player and of a camp.
constexpr std::size_t kMostReports = 10, kMostCampReports = 20;

/// Sets the army's health to what a battle has left of it: shares by hero id. Armies of neighbours name no heroes, and
/// have one share for all.
void setHealthLeft(CampWarArmy& army, const Value& left) {
  if (army.heroes.empty()) {
    double sum = 0;
    for (const auto& [hero, share] : left.members()) sum += share.number();
    army.hp["all"] = left.empty() ? 0 : sum / static_cast<double>(left.size());
  }
  for (const auto& [position, hero] : army.heroes)
    if (left.contains(hero)) army.hp[hero] = left[hero].number();
}

/// Puts the armies of a seat, or pointers to them, into the order in which they fight: the healthiest first.
void sortForFights(auto& armies) { std::ranges::stable_sort(armies, std::greater{}, &CampWarArmy::health); }

/// Gives a victor back a share of the health that the fights have cost.
void regainHealth(CampWarArmy& army, const CampWarArmy& before, double share) {
  for (auto& [hero, left] : army.hp) left += std::max(0.0, before.left(hero) - left) * share;
}

}  // namespace

std::vector<std::string> CampWarHost::armiesAt(int place) const {
  std::vector<std::string> armies;
  for (const auto& [key, at] : week().sitting)
    if (at == place) armies.push_back(key);
  return armies;
}

double CampWarHost::homeRecover() const {
  return _server.world().config().row<GBCMapRow>(week().mapId).recoverSpeedBase;
}

double CampWarHost::healed(const CampWarMember::Rest& hero) const { return hero.now(_time, homeRecover()); }

void CampWarHost::heal(CampWarArmy& army) const {
  if (army.state == CampWarTeamState::kRecovers && army.end <= _time) {
    army.state = CampWarTeamState::kHome;
    army.updatedUntil = army.end;
  }
  // An unhurt army that is not in a seat has nothing to update.
  if (army.hp.empty() && army.state != CampWarTeamState::kSeated) return;
  const double hours = static_cast<double>(_time - army.updatedUntil) / kHour;
  const double rate = army.state == CampWarTeamState::kHome     ? homeRecover()
                      : army.state == CampWarTeamState::kSeated ? rules()["SeatedRecover"].number()
                                                                : 0;
  army.updatedUntil = _time;
  for (auto& [hero, left] : army.hp) left = std::min(1.0, left + rate * std::max(0.0, hours));
  std::erase_if(army.hp, [](const auto& one) { return one.second >= 1; });
}

void CampWarHost::healAndPay(CampWarArmy& army) {
  if (army.state == CampWarTeamState::kSeated && army.updatedUntil < _time) {
    const SeatHall::Seat& seat = hall().seat(army.at);
    const double hours = static_cast<double>(_time - army.updatedUntil) / kHour;
    addHonour(army, rules()["Honour"]["Hour"].number() * seat.level * hours);
    if (person(army.rid) && week().isLinked(army.at)) {
      CampWarMember& member = _members.edit(army.rid);
      const double stored = storedHours(member, army.updatedUntil);
      member.stored[seat.earnedItem] += seat.amount * techs(member).getSeatRate() * stored;
      for (const Value& good : rules()["SeatYield"].items())
        member.stored[good["id"].text()] += good["amount"].number() * seat.level * stored;
    }
  }
  heal(army);
}

void CampWarHost::addHonour(CampWarArmy& army, double amount) {
  (person(army.rid) ? _members.edit(army.rid).honour : army.honour) += amount;
}

bool CampWarHost::depart(CampWarArmy& army, int to) {
  const std::vector<int> way = hall().way(week().owners, army.camp, army.at, to);
  if (way.empty()) return false;
  leave(army);
  army.state = week().owner(to) == army.camp ? CampWarTeamState::kMovement : CampWarTeamState::kMarch;
  army.to = to;
  army.turned = -1;
  army.start = _time;
  army.end = army.start + static_cast<std::int64_t>(way.size()) * rules()["StepSeconds"].integer() * 1000;
  SeatWeek& week = changeWeek();
  week.marching[army.key()] = army.end;
  week.lastEvent = _time;
  if (army.state == CampWarTeamState::kMarch)
    for (const std::string& key : armiesAt(to))
      if (PlayerData* person = _audience.find(_armies.find(key)->rid))
        _server.tell({person}, kGroupEnemyCome, {hall().seat(to).key, army.end});
  return true;
}

/// The army walks back as long as it has walked. `start` becomes the time at which it would have left its goal.
void CampWarHost::turnBack(CampWarArmy& army) {
  const std::int64_t gone = _time - army.start, whole = army.end - army.start;
  army.state = CampWarTeamState::kMovement;
  army.turned = std::exchange(army.to, army.at);
  army.end = _time + std::max<std::int64_t>(gone, 1000);
  army.start = army.end - whole;
  changeWeek().marching[army.key()] = army.end;
  noteChange(army);
}

void CampWarHost::leave(CampWarArmy& army) {
  healAndPay(army);
  noteChange(army);
  SeatWeek& week = changeWeek();
  week.sitting.erase(army.key());
  week.marching.erase(army.key());
}

void CampWarHost::goHome(CampWarArmy& army) {
  leave(army);
  army.state = CampWarTeamState::kHome;
  army.at = hall().homeOf(army.camp);
  army.to = -1;
}

/// Notes that the player has marched in this week. An army that has turned back doesn't count.
void CampWarHost::countMarch(const CampWarArmy& army) {
  if (!person(army.rid) || army.turned >= 0) return;
  CampWarMember& member = _members.edit(army.rid);
  // Honour counts for one week.
  if (std::exchange(member.marched, week().monday) != week().monday) member.honour = 0;
}

/// Puts the oil that the way has cost into the player's store. False when that is nothing.
bool CampWarHost::bringOilHome(const CampWarArmy& army) {
  const std::int64_t oil = campWarOil(_server.world(), hall(), army);
  if (army.turned >= 0 || oil <= 0 || !person(army.rid)) return false;
  _members.edit(army.rid).stored["IR_GBMine"] += static_cast<double>(oil);
  return true;
}

void CampWarHost::arrive(CampWarArmy& army) {
  const int place = army.to;
  countMarch(army);
  if (week().owner(place) == army.camp) return findSeat(army);
  const CampWarArmy before = army;
  const std::int64_t fought = week().fights;
  _audience.tell(kGroupInBattle, {hall().seat(place).key});
  if (!attackSeat(army, place)) return sendBeatenHome(army);
  regainHealth(army, before, rules()["VictorGetsBack"].number());
  const double least = _server.world().config().row<GBCMapRow>(week().mapId).conquerLeastHP;
  // An army that is hurt too badly can't keep the seat.
  if (army.health() < least) return goHome(army);
  conquer(army, place);
  // A fight that was only calculated has no report.
  if (week().fights > fought) _fights.edit(std::to_string(week().fights)).taken = true;
  sit(army, place);
  addHonour(army, rules()["Honour"]["Taken"].number() * hall().seat(place).level);
}

void CampWarHost::conquer(const CampWarArmy& army, int place) {
  countPoints();
  SeatWeek& week = changeWeek();
  const int loser = week.owner(place);
  week.owners.at(static_cast<std::size_t>(place)) = army.camp;
  relink();
  if (camp(army.camp).goal == place) {
    SeatCamp& camp = changeCamp(army.camp);
    camp.goal = _neighbours.drawSeat(army.camp);
    camp.isGoalChosen = false;
  }
  const SeatHall::Seat& seat = hall().seat(place);
  const std::string reward = rewardUnder(place);
  if (!reward.empty() &&
      std::ranges::none_of(week.found, [place](const SeatWeek::Found& one) { return one.place == place; })) {
    week.found.push_back({place, army.camp});
    _audience.tell(kGroupFirstBoxReward, {seat.key, SeatHall::groupOf(army.camp), reward});
  }
  if (seat.level > 2) talkOfSeat("SeatTaken", army.rid, army.camp, seat);
  if (seat.level > 2 && loser && !camp(loser).neighbourArmies.empty())
    talkOfSeat("SeatLost", _armies.find(camp(loser).neighbourArmies.front())->rid, loser, seat);
}

void CampWarHost::talk(const char* occasion, const std::string& rid, int camp, Value facts) {
  // What happened more than ten minutes ago is no news any more.
  if (!Neighbours::isNeighbour(rid) || _server.world().serverMillis() - _time >= 10 * 60'000) return;
  const std::string group = SeatHall::groupOf(camp);
  facts.set("camp", _server.world().strings().get(_server.world().config().row<GroupRow>(group).name));
  facts.set("campId", group);
  _town.addNews({.roleId = rid, .occasion = occasion, .facts = std::move(facts)});
}

void CampWarHost::talkOfSeat(const char* occasion, const std::string& rid, int camp, const SeatHall::Seat& seat) {
  const std::string name = _server.world().config().constant("GB_PointName")[std::to_string(seat.key)].text();
  talk(occasion, rid, camp, Value::map({{"seat", _server.world().strings().get(name)}, {"seatId", seat.type}}));
}

void CampWarHost::noteFollower(const SeatWeek::Follow& follow, const std::string& follower) {
  if (follower.empty()) return;
  talk("ThanksMarch", follower, follow.camp, Value::map());
  if (PlayerData* leader = _server.player(follow.leader)) _server.get<Meetings>().met(*leader, follower, "AskMarch");
}

void CampWarHost::relink() {
  SeatWeek& week = changeWeek();
  std::vector<int> linked(week.owners.size(), 0);
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) {
    const std::vector<bool> reached = hall().connected(week.owners, camp);
    for (std::size_t place = 0; place < reached.size(); ++place)
      if (reached[place] && !hall().seats()[place].home) linked[place] = 1;
  }
  for (const auto& [key, place] : std::map(week.sitting))
    if (linked[static_cast<std::size_t>(place)] != static_cast<int>(week.isLinked(place)))
      healAndPay(_armies.edit(key));
  week.linked = std::move(linked);
}

void CampWarHost::sit(CampWarArmy& army, int place) {
  leave(army);
  army.state = CampWarTeamState::kSeated;
  army.at = place;
  army.to = -1;
  army.updatedUntil = _time;
  changeWeek().sitting[army.key()] = place;
  noteChange(place);
}

void CampWarHost::findSeat(CampWarArmy& army) {
  std::vector<int> way = hall().way(week().owners, army.camp, army.at, army.to);
  way.insert(way.begin(), army.at);
  if (way.back() != army.to) way.push_back(army.to);
  for (auto place = way.rbegin(); place != way.rend(); ++place) {
    const SeatHall::Seat& seat = hall().seat(*place);
    if (seat.home) break;
    if (week().owner(*place) == army.camp && static_cast<int>(armiesAt(*place).size()) < seat.room)
      return sit(army, *place);
  }
  // Another army of the camp was faster, and has taken the last place. The oil for the way comes back.
  if (bringOilHome(army))
    if (PlayerData* owner = _audience.find(army.rid))
      _server.tell({owner}, kBattleDataUpdate,
                   {.newReport = person(army.rid)->newReports, .late = hall().seat(army.to).key});
  goHome(army);
}

void CampWarHost::sendBeatenHome(CampWarArmy& army) {
  leave(army);
  const double left = rules()["LostHP"].number();
  if (army.heroes.empty()) army.hp["all"] = left;
  for (const auto& [position, hero] : army.heroes) army.hp[hero] = left;
  army.state = CampWarTeamState::kRecovers;
  army.at = hall().homeOf(army.camp);
  army.to = -1;
  army.start = army.updatedUntil = _time;
  army.end = _time + rules()["RestMinutes"].integer() * 60'000;
}

/// The armies on the seat fight one after the other.
bool CampWarHost::attackSeat(CampWarArmy& army, int place) {
  std::vector<CampWarArmy*> rivals;
  for (const std::string& key : armiesAt(place)) {
    rivals.push_back(&_armies.edit(key));
    healAndPay(*rivals.back());
  }
  if (rivals.empty()) {
    CampWarArmy keeper = guardOf(place);
    return fight(army, keeper, place,
                 week().owner(place) ? CampPlayerNameType::kCampDef : CampPlayerNameType::kNoCampDef);
  }
  sortForFights(rivals);
  std::set<std::string> beaten;
  bool held = false;
  for (CampWarArmy* rival : rivals) {
    const CampWarArmy before = *rival;
    if (fight(army, *rival, place, CampPlayerNameType::kPlayer)) {
      sendBeatenHome(*rival);
      beaten.insert(rival->rid);
      continue;
    }
    regainHealth(*rival, before, rules()["VictorGetsBack"].number());
    addHonour(*rival, rules()["Honour"]["Held"].number());
    held = true;
    break;
  }
  for (const std::string& rid : beaten) tellBeaten(rid, place, held);
  return !held;
}

/// Tells the player whose army was beaten whether the seat is lost, too, or others of the camp hold it.
void CampWarHost::tellBeaten(const std::string& rid, int place, bool held) {
  const CampWarMember* owner = person(rid);
  PlayerData* looks = owner ? _audience.find(rid) : nullptr;
  if (!looks) return;
  OwnFight fight{.newReport = owner->newReports};
  (held ? fight.folded : fight.lost) = hall().seat(place).key;
  _server.tell({looks}, kBattleDataUpdate, fight);
}

std::string CampWarHost::guardName(CampPlayerNameType who, int place) const {
  constexpr const char* kNames[] = {"", "GB_Robot_GroupName", "GB_Robot_NormalName", "GB_Robot_AttackName"};
  return _server.world().strings().get(kNames[static_cast<std::size_t>(who)], Value::map({{"number", place + 1}}));
}

CampWarArmy CampWarHost::guardOf(int place) const {
  const auto level = static_cast<std::size_t>(week().owner(place) ? 0 : hall().seat(place).level);
  return level < week().guards.size() ? week().guards[level] : CampWarArmy();
}

double CampWarHost::strength(const CampWarArmy& army) const {
  return army.combat * (army.camp ? attributeFactor(army.camp) : 1) * std::cbrt(std::max(0.001, army.health()));
}

double CampWarHost::teamCombat(const CampWarArmy& army) {
  if (!Neighbours::isNeighbour(army.rid)) return army.combat;
  if (const double today = floorFixed(_town.age()); std::exchange(_combatsDay, today) != today) _combats.clear();
  double& known = _combats[army.rid];
  if (known <= 0) known = _town.team(army.rid, TeamType::kMain, "BM_GroupBattle1")["combat"].number();
  return known;
}

double CampWarHost::chance(const CampWarArmy& army, int place) {
  std::vector<CampWarArmy> rivals;
  for (const std::string& key : armiesAt(place)) heal(rivals.emplace_back(*_armies.find(key)));
  sortForFights(rivals);
  if (rivals.empty()) rivals.push_back(guardOf(place));
  const auto force = [this](CampWarArmy one) {
    one.combat = teamCombat(one);
    return strength(one);
  };
  CampWarArmy attacker = army;
  heal(attacker);
  double own = force(attacker), chance = 1;
  for (const CampWarArmy& rival : rivals) {
    const double other = force(rival);
    chance *= Neighbours::chance(own, other);
    // Wounds from the fight before weigh more than others: some heroes have folded.
    own *= std::sqrt(keptAfterWin(rules(), own, other));
  }
  return chance;
}

Value CampWarHost::teamOf(const CampWarArmy& army) {
  const SeatTeam* kept = _teams.find(army.key());
  if (!kept && person(army.rid))
    if (PlayerData* player = _server.player(army.rid)) {
      // A bad disk has lost what was stored.
      CampWarArmy same = army;
      SeatVisit{_server, *this, *player}.renew(same);
      kept = _teams.find(army.key());
    }
  return kept ? kept->data : _town.team(army.rid, TeamType::kMain, "BM_GroupBattle1");
}

/// The army as a battle takes it: with its present health, and with attributes raised by attributeFactor() and by the
/// player's title. The effects of techs are in its heroes already. `healthTaken` is the share of health that the
/// rival's techs take before the fight.
Value CampWarHost::battleTeamOf(const CampWarArmy& army, double healthTaken) {
  Value team = teamOf(army);
  const double attributeFactor = army.camp ? this->attributeFactor(army.camp) : 1;
  double titleFactor = 1;
  if (army.camp) {
    const std::vector<std::string>& titles = camp(army.camp).titles;
    if (const auto title = std::ranges::find(titles, army.rid); title != titles.end()) {
      const std::string id = "GBC_Title" + std::to_string(title - titles.begin() + 1);
      titleFactor += _server.world().config().constant("GB_Titles")[id]["Param"].at(0).number() / 100;
    }
  }
  Value formation = Value::list();
  for (const Value& entry : team["waves"].at(0)["formation"].items()) {
    Value fighter = entry["fighter"];
    const double left = (army.heroes.empty() ? army.left("all") : army.left(fighter["id"].text())) * (1 - healthTaken);
    if (left <= 0) continue;
    for (const std::string_view name : {"atk", "def", "hpMax"})
      fighter.set(name, floorFixed(fighter[name].number() * attributeFactor * (name == "atk" ? titleFactor : 1)));
    fighter.set("hp", std::max(1.0, floorFixed(fighter["hpMax"].number() * left)));
    formation.push(Value::map({{"pos", entry["pos"]}, {"fighter", fighter}}));
  }
  team.set("rid", army.rid);
  team.set("waves", Value::list({Value::map({{"formation", formation}})}));
  return team;
}

/// Lets two armies fight, and returns whether the attacker has won. It is a real battle, which can be watched
/// afterwards, if a real player fights or anybody has the hall open. Other fights are only calculated, with the same
/// chances. `who` says what kind of army the defender is.
bool CampWarHost::fight(CampWarArmy& attacker, CampWarArmy& defender, int place, CampPlayerNameType who) {
  const CampWarMember *attacking = person(attacker.rid), *defending = person(defender.rid);
  if (!attacking && !defending && _audience.isEmpty()) {
    const double own = strength(attacker), rival = strength(defender);
    const bool won = _server.world().random().rand() < Neighbours::chance(own, rival);
    CampWarArmy& victor = won ? attacker : defender;
    victor.hp["all"] = victor.left("all") * keptAfterWin(rules(), won ? own : rival, won ? rival : own);
    return won;
  }
  SeatFight report;
  ContestFight& fought = report.fight;
  fought.attacker = attacker.rid;
  fought.defender = defender.rid;
  fought.time = _time;
  fought.seeds = drawSeeds(_server.world());
  fought.battle = _server.world().config().constant(kBattle);
  fought.attackers = battleTeamOf(attacker, defending ? techs(*defending).getBoom() : 0);
  fought.defenders = battleTeamOf(defender, attacking ? techs(*attacking).getBoom() : 0);
  if (who != CampPlayerNameType::kPlayer) {
    const std::string name = guardName(who, place);
    fought.defenders.set("nickname", name);
    Value profile = fought.defenders["prof"];
    profile.set("name", name);
    fought.defenders.set("prof", profile);
  }
  if (attacker.rid == defender.rid) {
    // The guard of the seat is a copy of this very neighbour, and needs an id of its own.
    fought.defender += "'";
    fought.defenders.set("rid", fought.defender);
  }
  simulateFight(_server.world(), fought, "");
  setHealthLeft(attacker, fought.left[fought.attacker]["heroes"]);
  setHealthLeft(defender, fought.left[fought.defender]["heroes"]);
  report.xy = hall().seat(place).key;
  report.guard = static_cast<int>(who);
  this->report(std::move(report), {attacker.camp, who == CampPlayerNameType::kPlayer ? defender.camp : 0});
  return fought.won;
}

/// Each list of reports keeps only the latest fights.
void CampWarHost::report(SeatFight fight, const std::set<int>& camps) {
  const std::int64_t id = fight.fight.id = ++changeWeek().fights;
  const auto note = [&](std::vector<std::int64_t>& reports, std::size_t most) {
    ++fight.readers;
    reports.insert(reports.begin(), id);
    if (reports.size() <= most) return;
    const std::string old = std::to_string(reports.back());
    reports.pop_back();
    if (_fights.find(old) && --_fights.edit(old).readers <= 0) _fights.erase(old);
  };
  for (const std::string& rid : std::set{fight.fight.attacker, fight.guard ? std::string() : fight.fight.defender}) {
    if (!person(rid)) continue;
    CampWarMember& member = _members.edit(rid);
    note(member.reports, kMostReports);
    ++member.newReports;
    if (PlayerData* owner = _audience.find(rid))
      _server.tell({owner}, kBattleDataUpdate, {.newReport = member.newReports});
  }
  for (const int camp : camps)
    if (camp) note(changeCamp(camp).reports, kMostCampReports);
  _fights.edit(std::to_string(id)) = std::move(fight);
}

}  // namespace qel
