// Who comes to a seat, who sat there, and who sits there afterwards.
#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "protocol/campwar.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/features/campwar/SeatWar.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::campwar;

namespace {

constexpr double kHour = 3'600'000;
constexpr const char* kBattle = "GB_Battle";
constexpr std::size_t kReports = 10;

/// A share of all its health, from whatever it had.
void hurt(CampWarArmy& army, const Value& left) {
  if (army.heroes.empty()) {
    double sum = 0;
    for (const auto& [hero, share] : left.members()) sum += share.number();
    army.hp["all"] = left.empty() ? 0 : sum / static_cast<double>(left.size());
  }
  for (const auto& [position, hero] : army.heroes)
    if (left.contains(hero)) army.hp[hero] = left[hero].number();
}

/// Whoever wins gets back a part of what the fights have cost.
void breathe(CampWarArmy& army, const CampWarArmy& before, double share) {
  for (auto& [hero, left] : army.hp) left += std::max(0.0, before.left(hero) - left) * share;
}

}  // namespace

std::vector<CampWarArmy*> SeatWar::sitting(SeatWeek& week, int place, int camp) const {
  std::vector<CampWarArmy*> armies;
  for (auto& [key, army] : week.armies)
    if (army.state == CampWarTeamState::kSeated && army.at == place && (!camp || army.camp == camp))
      armies.push_back(&army);
  return armies;
}

void SeatWar::rest(const SeatWeek& week, CampWarArmy& army) const {
  const double hours = static_cast<double>(week.time - army.rested) / kHour;
  const double rate =
      army.state == CampWarTeamState::kHome
          ? _server.world().config().getDataByNameIdAndKey("GBCMap", week.mapId, "RecoverSpeedBase").number()
      : army.state == CampWarTeamState::kSeated ? rules()["SeatedRecover"].number()
                                                : 0;
  army.rested = week.time;
  for (auto& [hero, left] : army.hp) left = std::min(1.0, left + rate * std::max(0.0, hours));
  std::erase_if(army.hp, [](const auto& one) { return one.second >= 1; });
}

bool SeatWar::depart(SeatWeek& week, CampWarArmy& army, int to) {
  const std::vector<int> way = hall(week).way(week.owners, army.camp, army.at, to);
  if (way.empty()) return false;
  rest(week, army);
  if (army.state == CampWarTeamState::kSeated) changed(army.at);
  army.state = week.owner(to) == army.camp ? CampWarTeamState::kMovement : CampWarTeamState::kMarch;
  army.to = to;
  army.start = week.time;
  army.end = army.start + static_cast<std::int64_t>(way.size()) * rules()["StepSeconds"].integer() * 1000;
  changed(army);
  return true;
}

void SeatWar::goHome(SeatWeek& week, CampWarArmy& army) {
  rest(week, army);
  if (army.state == CampWarTeamState::kSeated) changed(army.at);
  army.state = CampWarTeamState::kHome;
  army.at = hall(week).homeOf(army.camp), army.to = -1;
  changed(army);
}

void SeatWar::arrive(SeatWeek& week, CampWarArmy& army) {
  if (army.state == CampWarTeamState::kBack) return goHome(week, army);
  const int place = army.to;
  if (week.owner(place) == army.camp) return settle(week, army);
  const CampWarArmy before = army;
  tell(kGroupInBattle, Value::map({{"xy", hall(week).seat(place).key}}));
  if (!storm(week, army, place)) return fold(week, army);
  breathe(army, before, rules()["VictorGetsBack"].number());
  const double least = _server.world().config().getDataByNameIdAndKey("GBCMap", week.mapId, "ConquerLeastHP").number();
  if (army.health() < least) return goHome(week, army);  // too tired to sit through a play

  const SeatHall::Seat& seat = hall(week).seat(place);
  week.owners.at(static_cast<std::size_t>(place)) = army.camp;
  sit(week, army, place);
  SeatCamp& camp = week.camp(army.camp);
  if (camp.goal == place) camp.goal = -1, camp.named = false;
  const double honour = rules()["Honour"]["Taken"].number() * seat.level;
  const auto member = week.members.find(army.rid);
  (member == week.members.end() ? army.honour : member->second.honour) += honour;

  ConfigReader& config = _server.world().config();
  const std::string item = config.getDataByNameIdAndKey("GBCMap", week.mapId, "Items")[std::to_string(seat.key)].text();
  if (!item.empty() && std::find(week.found.begin(), week.found.end(), place) == week.found.end()) {
    week.found.push_back(place);
    const std::string reward = config.getDataByNameIdAndKey("CampWarDynamic", item, "Reward").text();
    for (auto& [rid, one] : week.members)
      if (one.camp == army.camp && one.marched) one.found.push_back(reward);
    tell(kGroupFirstBoxReward, Value::map({{"xy", seat.key}, {"rewards", reward}}), army.camp);
  }
  if (seat.level > 2 && Neighbours::isNeighbour(army.rid) && now() - week.time < 10 * 60'000) {
    const Strings& strings = _server.world().strings();
    const std::string name = config.constant("GB_PointName")[std::to_string(seat.key)].text();
    const std::string group = SeatHall::groupOf(army.camp);
    _town.happened(
        {.roleId = army.rid,
         .occasion = "SeatTaken",
         .facts = Value::map({{"seat", strings.get(name)},
                              {"seatId", name},
                              {"camp", strings.get(config.getDataByNameIdAndKey("Group", group, "Name").text())},
                              {"campId", group}})});
  }
}

void SeatWar::sit(SeatWeek& week, CampWarArmy& army, int place) {
  army.state = CampWarTeamState::kSeated;
  army.at = place, army.to = -1;
  army.rested = week.time;
  changed(place);
  changed(army);
}

void SeatWar::settle(SeatWeek& week, CampWarArmy& army) {
  const SeatHall& hall = this->hall(week);
  std::vector<int> way = hall.way(week.owners, army.camp, army.at, army.to);
  way.insert(way.begin(), army.at);
  if (way.back() != army.to) way.push_back(army.to);
  for (auto place = way.rbegin(); place != way.rend(); ++place) {
    if (hall.seat(*place).home) break;
    if (week.owner(*place) == army.camp && static_cast<int>(sitting(week, *place).size()) < hall.seat(*place).room)
      return sit(week, army, *place);
  }
  goHome(week, army);
}

void SeatWar::fold(SeatWeek& week, CampWarArmy& army) {
  if (army.state == CampWarTeamState::kSeated) changed(army.at);
  const double left = rules()["LostHP"].number();
  if (army.heroes.empty()) army.hp["all"] = left;
  for (const auto& [position, hero] : army.heroes) army.hp[hero] = left;
  army.state = CampWarTeamState::kBack;
  army.at = hall(week).homeOf(army.camp), army.to = -1;
  army.start = army.rested = week.time;
  army.end = week.time + rules()["RestMinutes"].integer() * 60'000;
  changed(army);
}

/// Against everybody who sits there, the healthiest first.
bool SeatWar::storm(SeatWeek& week, CampWarArmy& army, int place) {
  std::vector<CampWarArmy*> rivals = sitting(week, place);
  if (rivals.empty()) {
    CampWarArmy keeper = usher(week, place);
    return fight(week, army, keeper, place,
                 week.owner(place) ? CampPlayerNameType::kCampDef : CampPlayerNameType::kNoCampDef);
  }
  for (CampWarArmy* rival : rivals) rest(week, *rival);
  std::stable_sort(rivals.begin(), rivals.end(), [](auto* a, auto* b) { return a->health() > b->health(); });
  for (CampWarArmy* rival : rivals) {
    const CampWarArmy before = *rival;
    if (fight(week, army, *rival, place, CampPlayerNameType::kPlayer)) {
      fold(week, *rival);
      continue;
    }
    breathe(*rival, before, rules()["VictorGetsBack"].number());
    const auto member = week.members.find(rival->rid);
    (member == week.members.end() ? rival->honour : member->second.honour) += rules()["Honour"]["Held"].number();
    return false;
  }
  return true;
}

CampWarArmy SeatWar::usher(const SeatWeek& week, int place) const {
  const Value& paper = _server.world().config().constant("GB_Paper");
  const double low = paper["Usher"].at(0).number(), high = paper["Usher"].at(1).number();
  constexpr double kHighest = 5;
  const double share =
      week.owner(place) ? paper["Coat"].number() : low + (high - low) * (_hall->seat(place).level - 1) / (kHighest - 1);
  const CampWarArmy* nearest = nullptr;
  for (const auto& [key, army] : week.armies)
    if (Neighbours::isNeighbour(army.rid) &&
        (!nearest || std::abs(army.combat - share * week.middle) < std::abs(nearest->combat - share * week.middle)))
      nearest = &army;
  CampWarArmy keeper;
  if (nearest) keeper.rid = nearest->rid, keeper.hero = nearest->hero, keeper.combat = nearest->combat;
  keeper.number = 0;
  return keeper;
}

/// As reckoning takes it.
double SeatWar::strength(const SeatWeek& week, const CampWarArmy& army) const {
  return army.combat * (army.camp ? banner(week, army.camp) : 1) * std::cbrt(std::max(0.001, army.health()));
}

double SeatWar::teamCombat(const CampWarArmy& army) {
  if (!Neighbours::isNeighbour(army.rid)) return army.combat;
  double& known = _combats[army.rid];
  if (known <= 0) known = _town.team(army.rid, TeamType::kMain, "BM_GroupBattle1")["combat"].number();
  return known;
}

double SeatWar::chance(SeatWeek& week, const CampWarArmy& army, int place) {
  std::vector<CampWarArmy> rivals;
  for (const CampWarArmy* rival : sitting(week, place)) rivals.push_back(*rival);
  if (rivals.empty()) rivals.push_back(usher(week, place));
  const auto force = [&](CampWarArmy one) {
    one.combat = teamCombat(one);
    return strength(week, one);
  };
  double chance = 1;
  for (const CampWarArmy& rival : rivals) chance *= Neighbours::chance(force(army), force(rival));
  return chance;
}

/// The army as it walks into a fight: what is left of it, with banner and title. Inventions are in its heroes.
Value SeatWar::stand(const SeatWeek& week, const CampWarArmy& army, double confetti) {
  const SeatTeam* kept = _teams.find(army.key());
  Value team = kept ? kept->data : _town.team(army.rid, TeamType::kMain, "BM_GroupBattle1");
  const double banner = army.camp ? this->banner(week, army.camp) : 1;
  double titled = 1;
  if (army.camp) {
    const std::vector<std::string>& titles = week.camp(army.camp).titles;
    const auto title = std::find(titles.begin(), titles.end(), army.rid) - titles.begin();
    titled += _server.world()
                       .config()
                       .constant("GB_Titles")["GBC_Title" + std::to_string(title + 1)]["Param"]
                       .at(0)
                       .number() /
                   100;
  }
  Value formation = Value::list();
  for (const Value& entry : team["waves"].at(0)["formation"].items()) {
    Value fighter = entry["fighter"];
    const double left = (army.heroes.empty() ? army.left("all") : army.left(fighter["id"].text())) * (1 - confetti);
    if (left <= 0) continue;
    for (const std::string_view name : {"atk", "def", "hpMax"})
      fighter.set(name, floorFixed(fighter[name].number() * banner * (name == "atk" ? titled : 1)));
    fighter.set("hp", std::max(1.0, floorFixed(fighter["hpMax"].number() * left)));
    formation.push(Value::map({{"pos", entry["pos"]}, {"fighter", fighter}}));
  }
  team.set("rid", army.rid);
  team.set("waves", Value::list({Value::map({{"formation", formation}})}));
  return team;
}

/// A real battle, which can be watched afterwards, as soon as a person fights or looks on. What neighbours do among
/// themselves in an empty hall is reckoned: it ends as often one way or the other.
bool SeatWar::fight(SeatWeek& week, CampWarArmy& attacker, CampWarArmy& defender, int place, CampPlayerNameType who) {
  const auto person = [&](const CampWarArmy& army) {
    const auto member = week.members.find(army.rid);
    return member == week.members.end() ? nullptr : &member->second;
  };
  const CampWarMember *attacking = person(attacker), *defending = person(defender);
  GeneralRandom& random = _server.world().random();
  if (!attacking && !defending && _looking.empty()) {
    const double own = strength(week, attacker), rival = strength(week, defender);
    const bool won = random.rand() < Neighbours::chance(own, rival);
    CampWarArmy& victor = won ? attacker : defender;
    const double rate = won ? rival / std::max(1.0, own) : own / std::max(1.0, rival);
    victor.hp["all"] = victor.left("all") * std::max(0.05, 1 - 0.55 * std::pow(rate, 0.8));
    return won;
  }
  SeatFight report;
  ContestFight& fought = report.fight;
  fought.attacker = attacker.rid, fought.defender = defender.rid;
  fought.time = week.time;
  fought.seeds.logic = random.random(1, 1 << 30);
  fought.seeds.ai = random.random(1, 1 << 30);
  fought.battle = _server.world().config().constant(kBattle);
  fought.attackers = stand(week, attacker, defending ? techs(week, *defending).getBoom() : 0);
  fought.defenders = stand(week, defender, attacking ? techs(week, *attacking).getBoom() : 0);
  if (attacker.rid == defender.rid)
    fought.defender += "'", fought.defenders.set("rid", fought.defender);  // his own coat
  fightOut(_server.world(), fought, "");
  hurt(attacker, fought.left[fought.attacker]["heroes"]);
  hurt(defender, fought.left[fought.defender]["heroes"]);
  report.xy = hall(week).seat(place).key;
  report.usher = static_cast<int>(who);
  this->report(week, std::move(report));
  return fought.won;
}

void SeatWar::report(SeatWeek& week, SeatFight fight) {
  fight.fight.id = ++week.fights;
  const std::set<std::string> sides{fight.fight.attacker, fight.usher ? std::string() : fight.fight.defender};
  for (const std::string& rid : sides) {
    const auto member = week.members.find(rid);
    if (member == week.members.end()) continue;
    ++fight.readers;
    std::vector<std::int64_t>& reports = member->second.reports;
    reports.insert(reports.begin(), fight.fight.id);
    ++member->second.newReports;
    if (reports.size() <= kReports) continue;
    const std::string old = std::to_string(reports.back());
    reports.pop_back();
    if (_fights.find(old) && --_fights.edit(old).readers <= 0) _fights.erase(old);
  }
  if (fight.readers) _fights.edit(std::to_string(fight.fight.id)) = std::move(fight);
}

}  // namespace qel
