// The Seat War's requests. What happens by itself, and how fights end, is SeatWar's.
#include "protocol/campwar.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "common/Number.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/StringChecker.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/campwar/model/CampWarEffectManager.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/features/arena/ArenaReports.h"
#include "server/features/campwar/SeatWar.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::campwar;
namespace codes = protocol::develop;

namespace {

constexpr const char* kFunction = "GroupBattle";
constexpr const char* kOil = "IR_GBMine";
constexpr const char* kGlass = "IR_CrystalStone";
constexpr std::size_t kCampReports = 20;

/// A visit to the hall: whoever asks for something there, and the hall as it is now.
struct Visit {
  Server& server;
  SeatWar& war;
  PlayerData& player;
  const Value& params;
  SeatWeek& week;
  CampWarMember& member;

  const Value& rules() const { return war.rules(); }
  const SeatHall& hall() const { return war.hall(week); }
  CampWarTechnology techs() const { return war.techs(week, member); }
  int home() const { return hall().homeOf(member.camp); }
  std::string key(int number) const { return player.roleId() + ":" + std::to_string(number); }
  /// Null for one that the player doesn't have.
  CampWarArmy* army(const Value& number) const {
    const auto found = week.armies.find(key(static_cast<int>(number.integer())));
    return found == week.armies.end() ? nullptr : &found->second;
  }
  std::vector<CampWarArmy*> armies() const {
    std::vector<CampWarArmy*> own;
    for (int number = 1; number <= techs().getTeamCount(); ++number)
      if (CampWarArmy* one = army(number)) own.push_back(one);
    return own;
  }

  void arrive();
  void renew(CampWarArmy& army);
  int line(int number, const std::map<std::string, std::string>& heroes);
  Value own();
  Value with(Value data) {
    data.set("gbPlayer", own());
    return data;
  }
  Value camps() const;
  Value notice() const;
  Value record();
};

/// The player's part of the season; a new one exchanges what the last one has left.
void Visit::arrive() {
  member.camp = SeatHall::campOf(player.at("player.groupId").view());
  if (member.season != week.season) {
    ConfigReader& config = player.world().config();
    if (member.season) {
      Amounts left;
      std::int64_t sum = 0;
      for (const char* id : {"IR_PlayerTech", "IR_GroupTech", kOil})
        if (const std::int64_t count = player.world().get<Bag>().count(id); count > 0) {
          left.push_back({id, count});
          sum += count;
        }
      const Value& change = config.constant("GB_SeasonChange");
      const std::int64_t glass =
          std::min(sum / std::max<std::int64_t>(1, change["Rate"].integer()), change["Limit"].integer());
      if (spend(player, left) == 0 && glass > 0) give(player, Amounts{{kGlass, glass}});
    }
    give(player, readFields<Amounts>(config.constant("GB_Welcome")));
    member.season = week.season;
    member.base = 0;
    member.techs.clear();
  }
  if (!army(1)) {
    const auto teams = techs().getTeamCount();
    Team taken;
    for (int number = 1; number <= teams; ++number) {
      const Value& layout = player.world().config().getRecordById("BattleMatrix", techs().getMatrixId());
      const Team team = TeamRules(player.world()).strongest(layout, 0, taken);
      if (team.empty()) break;
      std::map<std::string, std::string> heroes;
      Team::Places bench = taken.getSupport();
      for (const auto& [position, hero] : team.getWaves().front()) {
        heroes[std::to_string(position)] = hero;
        bench[static_cast<int>(bench.size()) + 1] = hero;
      }
      taken.setSupport(bench);
      line(number, heroes);
    }
  }
  for (CampWarArmy* one : armies()) {
    war.rest(week, *one);
    renew(*one);
  }
}

/// As its heroes are today: fights ask nobody else.
void Visit::renew(CampWarArmy& army) {
  Team team;
  Team::Places places;
  for (const auto& [position, hero] : army.heroes) places[std::stoi(position)] = hero;
  team.setWaves({places});
  player.world().get<CampWarEffectManager>().refreshEffect(techs());
  Value data = battlePlayerData(player.world(), team, GameEnvType::kCampWar);
  army.combat = data["combat"].number();
  army.name = player.at("player.nickname").text();
  army.hero = army.heroes.empty() ? std::string() : army.heroes.begin()->second;
  war.teams().edit(army.key()).data = std::move(data);
}

/// Puts these heroes into an army at home. Their health comes along, and that of the others stays with them.
int Visit::line(int number, const std::map<std::string, std::string>& heroes) {
  CampWarArmy& army = week.armies[key(number)];
  if (army.rid.empty()) {
    army.rid = player.roleId(), army.number = number, army.camp = member.camp;
    army.at = home(), army.rested = week.time;
  }
  if (army.state != CampWarTeamState::kHome) return kChanged;
  war.rest(week, army);
  for (const auto& [hero, left] : army.hp) member.fighters[hero] = {left, week.time};
  army.hp.clear();
  army.heroes = heroes;
  const double rate = player.world().config().getDataByNameIdAndKey("GBCMap", week.mapId, "RecoverSpeedBase").number();
  for (const auto& [position, hero] : heroes)
    if (const auto hurt = member.fighters.find(hero); hurt != member.fighters.end()) {
      const double left = hurt->second.hp + rate * static_cast<double>(week.time - hurt->second.time) / 3'600'000;
      if (left < 1) army.hp[hero] = left;
      member.fighters.erase(hurt);
    }
  renew(army);
  return 0;
}

Value Visit::own() {
  Value data = writeFields(member);
  Value teams = Value::map();
  for (CampWarArmy* one : armies()) {
    war.rest(week, *one);
    Value army = writeFields(*one);
    army.set("health", one->health());
    teams.set(std::to_string(one->number), army);
  }
  data.set("teams", teams);
  data.set("teamCount", techs().getTeamCount());
  data.set("matrix", techs().getMatrixId());
  data.set("playerInherit", Value::map({{"campId", SeatHall::groupOf(member.camp)}}));
  return data;
}

Value Visit::camps() const {
  Value camps = Value::map();
  for (int number = 1; number <= SeatHall::kCamps; ++number) {
    const SeatCamp& camp = week.camp(number);
    const std::string id = SeatHall::groupOf(number);
    Value titles = Value::list();
    for (const std::string& rid : camp.titles) titles.push(rid);
    camps.set(id, Value::map({{"campId", id},
                              {"campCodeId", id},
                              {"targetCell", camp.goal < 0 ? -1 : hall().seat(camp.goal).key},
                              {"titleRids", titles},
                              {"seats", week.seats(number)},
                              {"points", floorFixed(camp.points)},
                              {"banner", war.banner(week, number)}}));
  }
  return camps;
}

Value Visit::notice() const {
  Value notice = writeFields(week.camp(member.camp).notice);
  const std::vector<std::string>& titles = week.camp(member.camp).titles;
  notice.set("canUpdate", std::find(titles.begin(), titles.end(), player.roleId()) != titles.end());
  return notice;
}

Value Visit::record() {
  Value cells = Value::map(), hold = Value::list(), events = Value::list();
  for (std::size_t place = 0; place < hall().seats().size(); ++place)
    cells.set(std::to_string(hall().seats()[place].key), war.cell(week, static_cast<int>(place)));
  for (const int place : week.camp(member.camp).hold) hold.push(hall().seat(place).key);
  ConfigReader& config = player.world().config();
  const Value& bells = config.constant("GB_Events");
  for (int day = 1; day <= 6; ++day)
    for (std::size_t bell = 0; bell < bells.size(); ++bell) {
      const std::string id = "Event_Event_D" + std::to_string(day) + "_" + std::to_string(bell + 1);
      events.push(Value::map(
          {{"id", id},
           {"timeConfig",
            Value::map({{"phaseStartTs", week.monday + 86'400'000},
                        {"timeConfig", Value::map({{"date", Value::list({day})}, {"time", bells.at(bell)}})}})}}));
    }
  return Value::map({{"groupNotice", notice()},
                     {"mapInfo", Value::map({{"seasonId", week.seasonId},
                                             {"mapConfigId", week.mapId},
                                             {"id", week.season},
                                             {"camps", camps()},
                                             {"gbCellInfoMap", cells},
                                             {"eventSupervisor", Value::map({{"allEvents", events}})}})},
                     {"gbPlayer", own()},
                     {"season", war.season(week)},
                     {"newReport", member.newReports},
                     {"campTitleCells", hold},
                     {"techs", writeFields(week.camp(member.camp).techs)},
                     {"recommended", week.camp(member.camp).recommended},
                     {"marches", war.marches(week)}});
}

// --- armies

Answer saveTeams(Visit& visit) {
  const int cells = 6;
  const Value& layout = visit.player.world().config().getRecordById("BattleMatrix", visit.techs().getMatrixId());
  const auto room = static_cast<std::size_t>(layout["Martrix"].at(0).integer());
  std::set<std::string> taken;
  for (const CampWarArmy* army : visit.armies())
    if (!visit.params["teams"].contains(std::to_string(army->number)))
      for (const auto& [position, hero] : army->heroes) taken.insert(hero);
  if (visit.params["teams"].empty()) return Answer::refuse(codes::kBadRequest);
  for (const auto& [name, places] : visit.params["teams"].members()) {
    const auto number = parseNumber(name);
    if (!number || *number < 1 || *number > visit.techs().getTeamCount() ||
        std::to_string(static_cast<int>(*number)) != name || places.size() > room)
      return Answer::refuse(codes::kBadRequest);
    std::map<std::string, std::string> heroes;
    for (const auto& [position, hero] : places.members()) {
      const auto cell = parseNumber(position);
      if (!cell || *cell < 1 || *cell > cells || std::to_string(static_cast<int>(*cell)) != position ||
          !visit.player.world().get<HeroList>().getHeroById(hero.text()) || !taken.insert(hero.text()).second)
        return Answer::refuse(codes::kBadRequest);
      heroes[std::string(position)] = hero.text();
    }
    if (const int code = visit.line(static_cast<int>(*number), heroes)) return Answer::refuse(code);
  }
  return visit.with(Value::map());
}

Answer autoTeams(Visit& visit) {
  Team taken;
  Team::Places bench;
  for (const CampWarArmy* army : visit.armies())
    if (army->state != CampWarTeamState::kHome)
      for (const auto& [position, hero] : army->heroes) bench[static_cast<int>(bench.size()) + 1] = hero;
  for (int number = 1; number <= visit.techs().getTeamCount(); ++number) {
    const CampWarArmy* army = visit.army(number);
    if (army && army->state != CampWarTeamState::kHome) continue;
    taken.setSupport(bench);
    const Value& layout = visit.player.world().config().getRecordById("BattleMatrix", visit.techs().getMatrixId());
    const Team team = TeamRules(visit.player.world()).strongest(layout, 0, taken);
    std::map<std::string, std::string> heroes;
    if (!team.empty())
      for (const auto& [position, hero] : team.getWaves().front()) {
        heroes[std::to_string(position)] = hero;
        bench[static_cast<int>(bench.size()) + 1] = hero;
      }
    visit.line(number, heroes);
  }
  return visit.with(Value::map());
}

Answer goMarch(Visit& visit) {
  CampWarArmy* army = visit.army(visit.params["team"]);
  const int to = visit.hall().placeOf(visit.params["to"].integer(-1));
  if (!army || to < 0 || army->heroes.empty()) return Answer::refuse(codes::kBadRequest);
  if (visit.week.dark) return Answer::refuse(kDark);
  if (army->state != CampWarTeamState::kHome && army->state != CampWarTeamState::kSeated)
    return Answer::refuse(kChanged);
  const SeatHall::Seat& seat = visit.hall().seat(to);
  const bool own = visit.week.owner(to) == army->camp;
  if (own && (seat.home || static_cast<int>(visit.war.sitting(visit.week, to).size()) >= seat.room))
    return Answer::refuse(kChanged);
  if (army->health() < visit.rules()["MarchLeastHP"].number()) return Answer::refuse(kTooHurt);
  const std::vector<int> way = visit.hall().way(visit.week.owners, army->camp, army->at, to);
  if (way.empty()) return Answer::refuse(kNoWay);
  const std::int64_t oil = static_cast<std::int64_t>(way.size()) * visit.rules()["StepOil"].integer();
  if (spend(visit.player, {{kOil, oil}})) return Answer::refuse(kNoOil);
  visit.renew(*army);
  visit.war.depart(visit.week, *army, to);
  visit.member.marched = true;
  if (!own) visit.war.follow(visit.week, *army);
  for (const CampWarArmy* rival : visit.war.sitting(visit.week, to))
    if (PlayerData* person = Neighbours::isNeighbour(rival->rid) || own ? nullptr : visit.server.player(rival->rid))
      visit.server.tell({person}, kGroupEnemyCome, Value::map({{"xy", seat.key}, {"endMillis", army->end}}));
  return visit.with(Value::map({{"marches", visit.war.marches(visit.week)}}));
}

Answer takeAway(Visit& visit) {
  CampWarArmy* army = visit.army(visit.params["team"]);
  if (!army) return Answer::refuse(codes::kBadRequest);
  const std::int64_t now = visit.week.time;
  const Value& rules = visit.rules();
  if (army->state == CampWarTeamState::kBack && visit.params["now"].present()) {
    const auto minutes = static_cast<std::int64_t>(std::ceil(static_cast<double>(army->end - now) / 60'000));
    if (spend(visit.player, {{kOil, minutes * rules["HurryOil"].integer()}})) return Answer::refuse(kNoOil);
    visit.war.goHome(visit.week, *army);
  } else if (army->onTheWay()) {
    const std::int64_t gone = now - army->start;
    if (army->state == CampWarTeamState::kMarch) {
      const std::int64_t late = visit.player.world().config().constant("CampWar_PVE_RetreatTime").integer() * 1000;
      if (gone > late) return Answer::refuse(kTooLate);
      const std::int64_t steps = (army->end - army->start) / (rules["StepSeconds"].integer() * 1000);
      give(visit.player, Amounts{{kOil, steps * rules["StepOil"].integer()}});
    }
    army->state = CampWarTeamState::kMovement;
    army->to = army->at;
    army->start = now, army->end = now + std::max<std::int64_t>(gone, 1000);
    visit.war.changed(*army);
  } else if (army->state == CampWarTeamState::kSeated) {
    if (!visit.war.depart(visit.week, *army, visit.home())) visit.war.goHome(visit.week, *army);  // over the balcony
  } else {
    return Answer::refuse(kChanged);
  }
  return visit.with(Value::map({{"marches", visit.war.marches(visit.week)}}));
}

std::int64_t cureCost(const Visit& visit, const CampWarArmy& army) {
  return static_cast<std::int64_t>(std::ceil((1 - army.health()) * 100)) * visit.rules()["CureOil"].integer();
}

Answer cure(Visit& visit) {
  CampWarArmy* army = visit.army(visit.params["team"]);
  if (!army) return Answer::refuse(codes::kBadRequest);
  if (army->onTheWay()) return Answer::refuse(kChanged);
  visit.war.rest(visit.week, *army);
  const std::int64_t oil = cureCost(visit, *army);
  if (oil <= 0) return Answer::refuse(codes::kAlreadyDone);
  if (spend(visit.player, {{kOil, oil}})) return Answer::refuse(kNoOil);
  army->hp.clear();
  if (army->state == CampWarTeamState::kSeated) visit.war.changed(army->at);
  return visit.with(Value::map());
}

// --- seats

Answer cellInfo(Visit& visit) {
  const int place = visit.hall().placeOf(visit.params["xy"].integer(-1));
  if (place < 0) return Answer::refuse(codes::kBadRequest);
  constexpr double kEven = 0.35, kGood = 0.6, kSafe = 0.85;
  Value ways = Value::map();
  for (const CampWarArmy* army : visit.armies()) {
    const std::vector<int> way = visit.hall().way(visit.week.owners, army->camp, army->at, place);
    const bool free = army->state == CampWarTeamState::kHome || army->state == CampWarTeamState::kSeated;
    int chance = 0;
    if (!way.empty() && free && !army->heroes.empty()) {
      const double likely = visit.week.owner(place) == army->camp ? 1 : visit.war.chance(visit.week, *army, place);
      chance = 1 + (likely >= kEven) + (likely >= kGood) + (likely >= kSafe);
    }
    ways.set(std::to_string(army->number),
             Value::map({{"chance", chance},
                         {"steps", way.size()},
                         {"oil", static_cast<std::int64_t>(way.size()) * visit.rules()["StepOil"].integer()}}));
  }
  return Value::map({{"cell", visit.war.cell(visit.week, place)}, {"ways", ways}});
}

Answer someCells(Visit& visit) {
  Value cells = Value::map();
  for (const Value& xy : visit.params["cells"].items())
    if (const int place = visit.hall().placeOf(xy.integer(-1));
        place >= 0 && cells.size() < visit.hall().seats().size())
      cells.set(std::to_string(visit.hall().seat(place).key), visit.war.cell(visit.week, place));
  return Value::map({{"cells", cells}});
}

/// Whole ones; what is left of the last hour goes on growing.
Answer obtainReward(Visit& visit) {
  Amounts amounts;
  for (auto& [id, stored] : visit.member.stored)
    if (const auto whole = static_cast<std::int64_t>(floorFixed(stored)); whole > 0) {
      amounts.push_back({id, whole});
      stored -= static_cast<double>(whole);
    }
  if (amounts.empty()) return Answer::refuse(codes::kConditionMissing);
  visit.member.hours = 0;
  const Value rewards = give(visit.player, amounts);
  return visit.with(Value::map({{"rewards", rewards}}));
}

Answer obtainFound(Visit& visit) {
  if (visit.member.found.empty()) return Answer::refuse(codes::kConditionMissing);
  Value rewards = Value::list();
  for (const std::string& reward : visit.member.found) {
    const Value given = give(visit.player, reward);
    for (const Value& one : given.items()) rewards.push(one);
  }
  visit.member.found.clear();
  return Value::map({{"rewards", rewards}});
}

// --- reports

ArenaReport reportOf(Visit& visit, const SeatFight& fight) {
  ArenaReport report = arenaReport(visit.server, fight.fight, "campWar");
  const Strings& strings = visit.server.world().strings();
  if (fight.usher)
    report.defender.nickname = strings.get(
        fight.usher == static_cast<int>(CampPlayerNameType::kCampDef) ? "GB_Robot_GroupName" : "GB_Robot_NormalName",
        Value::map({{"number", visit.hall().placeOf(fight.xy) + 1}}));
  report.inReach = false;
  return report;
}

Answer reports(Visit& visit, bool all) {
  std::set<std::int64_t, std::greater<>> ids(visit.member.reports.begin(), visit.member.reports.end());
  if (all)
    for (const auto& [rid, member] : visit.week.members)
      if (member.camp == visit.member.camp) ids.insert(member.reports.begin(), member.reports.end());
  std::vector<ArenaReport> list;
  for (const std::int64_t id : ids)
    if (const SeatFight* fight = visit.war.fights().find(std::to_string(id)); fight && list.size() < kCampReports)
      list.push_back(reportOf(visit, *fight));
  if (!all) visit.member.newReports = 0;
  return Value::map({{"reports", writeFields(list)}});
}

Answer watch(Visit& visit) {
  const SeatFight* fight = visit.war.fights().find(visit.params["id"].text());
  if (!fight) return Answer::refuse(codes::kBadRequest);
  const Value records = replayFight(visit.server.world(), fight->fight, "");
  if (records.isNull()) return Value::map({{"fight", Value()}});
  return Value::map({{"fight", writeFields(ArenaFight{reportOf(visit, *fight), records["records"]})}});
}

// --- inventions

Answer unlockBase(Visit& visit) {
  const Value& next = visit.techs().getBase(visit.member.base + 1);
  if (next.isNull() || next["Id"].view() != visit.params["id"].view()) return Answer::refuse(codes::kBadRequest);
  const Value& price = next["Cost"].at(0);
  if (const int code = spend(visit.player, {{price["id"].text(), price["amount"].at(0).integer()}}))
    return Answer::refuse(code);
  ++visit.member.base;
  return visit.with(Value::map());
}

Answer raise(Visit& visit) {
  const std::string id = visit.params["id"].text();
  const CampWarTechnology techs = visit.techs();
  if (techs.isShared(id) || !techs.isTechPointCanUnlock(id)) return Answer::refuse(codes::kBadRequest);
  if (const int code = spend(visit.player, {{techs.getCurrency(id), techs.getPrice(id)}})) return Answer::refuse(code);
  ++visit.member.techs[id];
  return visit.with(Value::map());
}

Answer help(Visit& visit) {
  const std::string id = visit.params["id"].text();
  const CampWarTechnology techs = visit.techs();
  if (!techs.isShared(id) || !techs.isTechPointCanUnlock(id)) return Answer::refuse(codes::kBadRequest);
  CampWarTechnology::Shared& tech = visit.week.camp(visit.member.camp).techs[id];
  const std::int64_t amount = std::min<std::int64_t>(countOf(visit.params["amount"]), techs.getPrice(id) - tech.exp);
  if (amount <= 0) return Answer::refuse(codes::kBadRequest);
  const std::string item = visit.player.world().config().constant("GB_GroupTechEach")["itemId"].text();
  if (const int code = spend(visit.player, {{item, amount}})) return Answer::refuse(code);
  tech.exp += amount;
  if (tech.exp >= techs.getPrice(id)) ++tech.level, tech.exp = 0;
  const Value now = Value::map({{"id", id}, {"level", tech.level}, {"exp", tech.exp}});
  visit.war.tell(kGroupTechLevelUp, now, visit.member.camp);
  return visit.with(now);
}

Answer sharedTechs(Visit& visit) {
  const SeatCamp& camp = visit.week.camp(visit.member.camp);
  return Value::map({{"techs", writeFields(camp.techs)}, {"recommended", camp.recommended}});
}

/// From 0 for the highest title; -1 for none.
int titleOf(const Visit& visit) {
  const std::vector<std::string>& titles = visit.week.camp(visit.member.camp).titles;
  const auto own = std::find(titles.begin(), titles.end(), visit.player.roleId());
  return own == titles.end() ? -1 : static_cast<int>(own - titles.begin());
}

Answer recommend(Visit& visit) {
  const std::string id = visit.params["id"].text();
  const CampWarTechnology techs = visit.techs();
  if (titleOf(visit) != 0 || !techs.isShared(id) || !techs.isTechPointCanUnlock(id))
    return Answer::refuse(codes::kBadRequest);
  visit.week.camp(visit.member.camp).recommended = id;
  return sharedTechs(visit);
}

// --- the camp

/// Words of a player for others: cleaned, or nothing when they can't stand.
std::string cleaned(Visit& visit, const std::string& words) {
  const std::int64_t most = visit.rules()["NoticeLetters"].integer();
  if (words.empty() || !isPlainText(words) || static_cast<std::int64_t>(utf8Length(words)) > most) return {};
  return StringChecker(visit.server.world()).checkString(words).text;
}

Answer writeNotice(Visit& visit) {
  SeatCamp::Notice& notice = visit.week.camp(visit.member.camp).notice;
  const std::string words = cleaned(visit, visit.params["notice"].text());
  if (words.empty() || titleOf(visit) < 0) return Answer::refuse(codes::kBadRequest);
  const std::int64_t read = visit.params["createTime"].integer();
  if (read && read != notice.createTime) return Answer::refuse(kNoticeChanged);
  notice = {visit.player.at("player.nickname").text(), words, visit.week.time};
  return Value::map({{"groupNotice", visit.notice()}});
}

/// To everybody of the camp. A foreign seat in it becomes the camp's goal, an own one is to be held.
Answer sendLetter(Visit& visit) {
  const int title = titleOf(visit);
  const std::int64_t most = title < 0 ? 0 : visit.rules()["Mails"].at(static_cast<std::size_t>(title)).integer();
  const auto& time = visit.player.world().get<TimeUtil>();
  if (!time.isSameDay(visit.member.lettersDay, time.now())) visit.member.letters = 0;
  visit.member.lettersDay = time.now();
  if (visit.member.letters >= most) return Answer::refuse(kNoLetters);
  const std::string words = cleaned(visit, visit.params["text"].text());
  const std::int64_t xy = visit.params["xy"].integer(-1);
  const int place = xy < 0 ? -1 : visit.hall().placeOf(xy);
  if (words.empty() || (xy >= 0 && place < 0)) return Answer::refuse(codes::kBadRequest);
  ++visit.member.letters;
  SeatCamp& camp = visit.week.camp(visit.member.camp);
  if (place >= 0 && visit.week.owner(place) == visit.member.camp) {
    if (std::find(camp.hold.begin(), camp.hold.end(), place) == camp.hold.end()) camp.hold.push_back(place);
    Value cells = Value::list();
    for (const int one : camp.hold) cells.push(visit.hall().seat(one).key);
    visit.war.tell(kDefendChange, Value::map({{"campTitleCells", cells}}), visit.member.camp);
  } else if (place >= 0) {
    camp.goal = place, camp.named = true;
    visit.war.tell(kGroupTargetPlot, Value::map({{"xy", xy}}), visit.member.camp);
  }
  for (const auto& [rid, member] : visit.week.members)
    if (PlayerData* person = member.camp == visit.member.camp ? visit.server.player(rid) : nullptr)
      sendMail(*person, "Mail_CampWar_Letter",
               Value::map({{"name", visit.player.at("player.nickname")}, {"text", words}}));
  return Value::map({{"left", most - visit.member.letters}});
}

Answer campRank(Visit& visit) {
  Value camps = Value::list();
  for (const int camp : visit.war.byPoints(visit.week))
    camps.push(Value::map({{"id", SeatHall::groupOf(camp)}, {"points", floorFixed(visit.week.camp(camp).points)}}));
  return Value::map({{"camps", camps}});
}

Answer honourRank(Visit& visit) {
  constexpr std::int64_t kPage = 50;
  const auto all = visit.war.byHonour(visit.week);
  const std::int64_t start = std::max<std::int64_t>(1, visit.params["start"].integer(1));
  const std::int64_t end = std::min(visit.params["end"].integer(kPage), start + kPage - 1);
  const auto& town = visit.server.get<Neighbours>();
  Value ranks = Value::list();
  std::int64_t own = 0;
  for (std::int64_t rank = 1; rank <= static_cast<std::int64_t>(all.size()); ++rank) {
    const auto& [rid, honour] = all[static_cast<std::size_t>(rank - 1)];
    if (rid == visit.player.roleId()) own = rank;
    if (rank < start || rank > end) continue;
    const Resident one = town.resident(rid);
    ranks.push(Value::map({{"rank", rank},
                           {"rid", rid},
                           {"nickname", one.name},
                           {"headImg", one.head},
                           {"campId", one.camp},
                           {"honour", floorFixed(honour)}}));
  }
  return Value::map({{"ranks", ranks}, {"own", own}});
}

Answer personCard(Visit& visit) {
  const std::string rid = visit.params["rid"].text();
  const Resident one = visit.server.get<Neighbours>().resident(rid);
  if (one.name.empty()) return Answer::refuse(codes::kBadRequest);
  double honour = 0;
  for (const auto& [role, amount] : visit.war.byHonour(visit.week))
    if (role == rid) honour = floorFixed(amount);
  return Value::map({{"nickname", one.name},
                     {"level", one.level},
                     {"combat", one.combat},
                     {"headImg", one.head},
                     {"campId", one.camp},
                     {"honour", honour}});
}

/// Whoever sits in a seat or marches is seen by all.
Answer armyHeroes(Visit& visit) {
  const std::string rid = visit.params["rid"].text();
  const auto army = visit.week.armies.find(rid + ":" + std::to_string(visit.params["team"].integer(1)));
  if (army == visit.week.armies.end() || army->second.state == CampWarTeamState::kHome)
    return Answer::refuse(codes::kBadRequest);
  const SeatTeam* kept = visit.war.teams().find(army->first);
  return Value::map({{"heroes", writeFields(arenaHeroes(kept ? kept->data
                                                             : visit.server.get<Neighbours>().team(
                                                                   rid, TeamType::kMain, "BM_GroupBattle1")))}});
}

using Handler = std::function<Answer(Visit&)>;

}  // namespace

namespace features {

void campwar(Server& server) {
  auto& war = server.get<SeatWar>();
  const auto handle = [&server, &war](Opcode opcode, Handler handler) {
    server.handle(opcode, [&server, &war, handler = std::move(handler)](Request request) -> Answer {
      PlayerData& player = request.player;
      if (!SystemKeeper(player.world()).isUnlock(kFunction)) return Answer::refuse(codes::kLocked);
      if (!SeatHall::campOf(player.at("player.groupId").view())) return Answer::refuse(kNoCamp);
      SeatWeek& week = war.week();
      CampWarMember& member = week.members[player.roleId()];
      Visit visit{server, war, player, request.params, week, member};
      if (member.season != week.season) visit.arrive();
      return handler(visit);
    });
  };
  handle(kQueryMapInfo, [](Visit& visit) -> Answer {
    visit.arrive();
    visit.war.looks(visit.player.roleId());
    return visit.record();
  });
  handle(kHeartbeat, [](Visit& visit) -> Answer {
    if (!visit.war.looks(visit.player.roleId())) return visit.record();
    return visit.with(Value::map(
        {{"season", visit.war.season(visit.week)}, {"camps", visit.camps()}, {"newReport", visit.member.newReports}}));
  });
  handle(kObtainReward, obtainReward);
  handle(kPlayerTechLevelUp, raise);
  handle(kCampTechLevelUp, help);
  handle(kSaveGbTeams, saveTeams);
  handle(kTeamGoMarch, goMarch);
  handle(kQueryAllMarch, [](Visit& visit) -> Answer {
    return Value::map({{"marches", visit.war.marches(visit.week)}});
  });
  handle(kQueryCellInfo, cellInfo);
  handle(kQueryBattleReport, watch);
  handle(kQueryCampBattleReport, [](Visit& visit) { return reports(visit, true); });
  handle(kQuerySelfBattleReport, [](Visit& visit) { return reports(visit, false); });
  handle(kObtainBattleRewards, obtainFound);
  handle(kQueryTakeAwayTeam, takeAway);
  handle(kQueryCellSimpleInfo, someCells);
  handle(kGetGroupNotice, [](Visit& visit) -> Answer { return Value::map({{"groupNotice", visit.notice()}}); });
  handle(kUpdateGroupNotice, writeNotice);
  handle(kCampTechInfo, sharedTechs);
  handle(kHpCure, cure);
  handle(kBaseTechUnlock, unlockBase);
  handle(kGetCureCost, [](Visit& visit) -> Answer {
    const CampWarArmy* army = visit.army(visit.params["team"]);
    if (!army) return Answer::refuse(codes::kBadRequest);
    return Value::map({{"amount", cureCost(visit, *army)}});
  });
  handle(kRequestRank, campRank);
  handle(kAutoGBTeamup, autoTeams);
  handle(kGetGBOverview, [](Visit& visit) -> Answer { return Value::map({{"camps", visit.camps()}}); });
  handle(kGetGBTeamInfo, armyHeroes);
  handle(kGetGroupBattleRank, honourRank);
  handle(kGetGBRankPlayerInfo, personCard);
  handle(kSendGroupBattleMail, sendLetter);
  handle(kRecommendTech, recommend);
}

}  // namespace features
}  // namespace qel
