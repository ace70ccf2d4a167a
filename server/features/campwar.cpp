// The Seat War's requests. What happens by itself, and how fights end, is SeatWar's.
#include "protocol/campwar.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/campwar/model/CampWarConfig.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Words.h"
#include "server/features/arena/ArenaReports.h"
#include "server/features/campwar/SeatVisit.h"
#include "server/features/debug/DebugOperations.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::campwar;
namespace codes = protocol::develop;

namespace {

constexpr const char* kFunction = "GroupBattle";
constexpr const char* kOil = "IR_GBMine";

// --- armies

Answer saveTeams(SeatVisit& visit) {
  const int cells = 6;
  const auto room = static_cast<std::size_t>(visit.layout()["Martrix"].at(0).integer());
  const int most = visit.techs().getTeamCount();
  const Value& teams = visit.params["teams"];
  std::set<std::string> taken;
  for (CampWarArmy* army : visit.armies())
    if (!teams.contains(std::to_string(army->number)))
      for (const auto& [position, hero] : army->heroes) taken.insert(hero);
    else if (army->state == CampWarTeamState::kHome)
      visit.dismiss(*army);
  if (teams.empty()) return Answer::refuse(codes::kBadRequest);
  for (const auto& [name, places] : teams.members()) {
    const auto number = parseNumber(name);
    if (!number || *number < 1 || *number > most || std::to_string(static_cast<int>(*number)) != name ||
        places.size() > room)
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

Answer autoTeams(SeatVisit& visit) {
  visit.lineUp();
  return visit.with(Value::map());
}

Answer goMarch(SeatVisit& visit) {
  CampWarArmy* army = visit.army(visit.params["team"]);
  const int to = visit.hall().placeOf(visit.params["to"].integer(-1));
  if (!army || to < 0 || army->heroes.empty()) return Answer::refuse(codes::kBadRequest);
  if (visit.week().dark) return Answer::refuse(kDark);
  if (army->state != CampWarTeamState::kHome && army->state != CampWarTeamState::kSeated)
    return Answer::refuse(kChanged);
  const SeatHall::Seat& seat = visit.hall().seat(to);
  const bool own = visit.week().owner(to) == army->camp;
  if (own && (seat.home || static_cast<int>(visit.war.sitting(to).size()) >= seat.room))
    return Answer::refuse(kChanged);
  if (army->health() < visit.rules()["MarchLeastHP"].number()) return Answer::refuse(kTooHurt);
  const std::vector<int> way = visit.hall().way(visit.week().owners, army->camp, army->at, to);
  if (way.empty()) return Answer::refuse(kNoWay);
  const std::int64_t oil = static_cast<std::int64_t>(way.size()) * visit.rules()["StepOil"].integer();
  if (spend(visit.player, {{kOil, oil}})) return Answer::refuse(kNoOil);
  visit.renew(*army);
  visit.war.depart(*army, to);
  visit.changeMember().marched = visit.week().monday;
  if (!own) {
    visit.war.follow(*army);
  }
  return visit.with(Value::map({{"marches", visit.war.marches()}}));
}

Answer takeAway(SeatVisit& visit) {
  CampWarArmy* army = visit.army(visit.params["team"]);
  if (!army) return Answer::refuse(codes::kBadRequest);
  const std::int64_t now = visit.war.time();
  const Value& rules = visit.rules();
  if (army->state == CampWarTeamState::kBack && visit.params["now"].boolean()) {
    const auto minutes = static_cast<std::int64_t>(std::ceil(static_cast<double>(army->end - now) / 60'000));
    if (spend(visit.player, {{kOil, minutes * rules["HurryOil"].integer()}})) return Answer::refuse(kNoOil);
    visit.war.goHome(*army);
  } else if (army->onTheWay()) {
    if (army->to == army->at) return Answer::refuse(kChanged);  // it has turned back already
    if (army->state == CampWarTeamState::kMarch) {
      const std::int64_t late = visit.player.world().config().constant("CampWar_PVE_RetreatTime").integer() * 1000;
      if (now - army->start > late) return Answer::refuse(kTooLate);
      const std::int64_t steps = (army->end - army->start) / (rules["StepSeconds"].integer() * 1000);
      give(visit.player, Amounts{{kOil, steps * rules["StepOil"].integer()}});
    }
    visit.war.turnBack(*army);
  } else if (army->state == CampWarTeamState::kSeated) {
    if (!visit.war.depart(*army, visit.home())) visit.war.goHome(*army);  // over the balcony
  } else {
    return Answer::refuse(kChanged);
  }
  return visit.with(Value::map({{"marches", visit.war.marches()}}));
}

std::int64_t cureCost(const SeatVisit& visit, const CampWarArmy& army) {
  return army.wounds() * visit.rules()["CureOil"].integer();
}

Answer cure(SeatVisit& visit) {
  CampWarArmy* army = visit.army(visit.params["team"]);
  if (!army) return Answer::refuse(codes::kBadRequest);
  if (army->onTheWay()) return Answer::refuse(kChanged);
  const std::int64_t oil = cureCost(visit, *army);
  if (oil <= 0) return Answer::refuse(codes::kAlreadyDone);
  if (spend(visit.player, {{kOil, oil}})) return Answer::refuse(kNoOil);
  army->hp.clear();
  if (army->state == CampWarTeamState::kSeated) visit.war.changed(army->at);
  return visit.with(Value::map());
}

// --- seats

ArenaReport reportOf(SeatVisit& visit, const SeatFight& fight) {
  ArenaReport report = arenaReport(visit.server, fight.fight, "campWar");
  if (fight.usher)
    report.defender.nickname =
        visit.war.keeperName(static_cast<CampPlayerNameType>(fight.usher), visit.hall().placeOf(fight.xy));
  report.inReach = false;
  return report;
}

Value reports(SeatVisit& visit, const std::vector<std::int64_t>& ids) {
  Value list = Value::list();
  for (const std::int64_t id : ids)
    if (const SeatFight* fight = visit.war.fights().find(std::to_string(id))) {
      Value report = writeFields(reportOf(visit, *fight));
      report.set("xy", fight->xy);
      report.set("taken", fight->taken);
      list.push(report);
    }
  return list;
}

/// The latest fights on a seat, as far as any camp still tells of them.
Value fightsAt(SeatVisit& visit, int place) {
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

Answer cellInfo(SeatVisit& visit) {
  const int place = visit.hall().placeOf(visit.params["xy"].integer(-1));
  if (place < 0) return Answer::refuse(codes::kBadRequest);
  constexpr double kEven = 0.35, kGood = 0.6, kSafe = 0.85;
  Value ways = Value::map();
  for (const CampWarArmy* army : visit.armies()) {
    const std::vector<int> way = visit.hall().way(visit.week().owners, army->camp, army->at, place);
    const bool free = army->state == CampWarTeamState::kHome || army->state == CampWarTeamState::kSeated;
    int chance = 0;
    if (!way.empty() && free && !army->heroes.empty()) {
      const double likely = visit.week().owner(place) == army->camp ? 1 : visit.war.chance(*army, place);
      chance = 1 + (likely >= kEven) + (likely >= kGood) + (likely >= kSafe);
    }
    ways.set(std::to_string(army->number),
             Value::map({{"chance", chance},
                         {"steps", way.size()},
                         {"oil", static_cast<std::int64_t>(way.size()) * visit.rules()["StepOil"].integer()}}));
  }
  return Value::map({{"cell", visit.war.cell(place)}, {"ways", ways}, {"reports", fightsAt(visit, place)}});
}

Answer someCells(SeatVisit& visit) {
  Value cells = Value::map();
  for (const Value& xy : visit.params["cells"].items())
    if (const int place = visit.hall().placeOf(xy.integer(-1));
        place >= 0 && cells.size() < visit.hall().seats().size())
      cells.set(std::to_string(visit.hall().seat(place).key), visit.war.cell(place));
  return Value::map({{"cells", cells}});
}

Answer obtainReward(SeatVisit& visit) {
  Amounts amounts;
  visit.armies();  // they bring what their seats have earned
  CampWarMember& member = visit.changeMember();
  visit.war.payBox(member);
  for (const auto& [id, whole] : member.takeable()) {
    amounts.push_back({id, whole});
    member.stored[id] -= static_cast<double>(whole);
  }
  if (amounts.empty()) return Answer::refuse(codes::kConditionMissing);
  member.taken = visit.war.time();
  const Value rewards = give(visit.player, amounts);
  return visit.with(Value::map({{"rewards", rewards}}));
}

/// What lay under seats that the camp was first to take; whoever has marched this week has a part in it.
Answer obtainFound(SeatVisit& visit) {
  const std::vector<std::string> found = visit.war.finds(visit.member());
  if (found.empty()) return Answer::refuse(codes::kConditionMissing);
  CampWarMember& member = visit.changeMember();
  member.found.clear();
  if (member.marched == visit.week().monday) member.finds = static_cast<int>(visit.week().found.size());
  Value rewards = Value::list();
  for (const std::string& reward : found) append(rewards, give(visit.player, reward));
  return visit.with(Value::map({{"rewards", rewards}}));
}

// --- reports

Answer ownReports(SeatVisit& visit) {
  const auto unread = static_cast<std::size_t>(visit.member().newReports);
  const Value list = reports(visit, visit.member().reports);
  visit.changeMember().newReports = 0;
  Value marked = Value::list();
  for (const Value& report : list.items()) {
    Value one = report;
    one.set("isNew", marked.size() < unread);
    marked.push(one);
  }
  return Value::map({{"reports", marked}, {"newReport", 0}});
}

Answer watch(SeatVisit& visit) {
  const SeatFight* fight = visit.war.fights().find(visit.params["id"].text());
  if (!fight) return Answer::refuse(codes::kBadRequest);
  const Value records = replayFight(visit.server.world(), fight->fight, "");
  if (records.isNull()) return Value::map({{"fight", Value()}});
  return Value::map({{"fight", writeFields(ArenaFight{reportOf(visit, *fight), records["records"]})}});
}

// --- inventions

Answer unlockBase(SeatVisit& visit) {
  const Value& next = visit.techs().getBase(visit.member().base + 1);
  if (next.isNull() || next["Id"].view() != visit.params["id"].view()) return Answer::refuse(codes::kBadRequest);
  const Value& price = next["Cost"].at(0);
  if (const int code = spend(visit.player, {{price["id"].text(), price["amount"].at(0).integer()}}))
    return Answer::refuse(code);
  CampWarMember& member = visit.changeMember();
  visit.war.payBox(member);
  ++member.base;
  return visit.with(Value::map());
}

Answer raise(SeatVisit& visit) {
  const std::string id = visit.params["id"].text();
  const CampWarTechnology techs = visit.techs();
  if (techs.isShared(id) || !techs.isTechPointCanUnlock(id)) return Answer::refuse(codes::kBadRequest);
  if (const int code = spend(visit.player, {{techs.getCurrency(id), techs.getPrice(id)}})) return Answer::refuse(code);
  visit.armies();  // until now their seats have earned by the old level
  ++visit.changeMember().techs[id];
  for (int number = 1; number <= visit.techs().getTeamCount(); ++number)
    if (!visit.army(number)) visit.line(number, {});  // a new army waits for heroes
  return visit.with(Value::map());
}

Answer help(SeatVisit& visit) {
  const std::string id = visit.params["id"].text();
  const CampWarTechnology techs = visit.techs();
  if (!techs.isShared(id) || !techs.isTechPointCanUnlock(id)) return Answer::refuse(codes::kBadRequest);
  const std::int64_t amount =
      std::min<std::int64_t>(countOf(visit.params["amount"]), techs.getPrice(id) - techs.getExp(id));
  if (amount <= 0) return Answer::refuse(codes::kBadRequest);
  const std::string item = visit.player.world().config().constant("GB_GroupTechEach")["itemId"].text();
  if (const int code = spend(visit.player, {{item, amount}})) return Answer::refuse(code);
  return visit.with(visit.war.help(visit.member().camp, id, amount));
}

Answer sharedTechs(SeatVisit& visit) {
  const SeatCamp& camp = visit.camp();
  return Value::map({{"techs", writeFields(camp.techs)}, {"recommended", camp.recommended}});
}

/// From 0 for the highest title; -1 for none.
int titleOf(const SeatVisit& visit) {
  const std::vector<std::string>& titles = visit.camp().titles;
  const auto own = std::find(titles.begin(), titles.end(), visit.player.roleId());
  return own == titles.end() ? -1 : static_cast<int>(own - titles.begin());
}

Answer recommend(SeatVisit& visit) {
  const std::string id = visit.params["id"].text();
  const CampWarTechnology techs = visit.techs();
  if (titleOf(visit) != 0 || !techs.isShared(id) || !techs.isTechPointCanUnlock(id))
    return Answer::refuse(codes::kBadRequest);
  visit.war.changeCamp(visit.member().camp).recommended = id;
  return sharedTechs(visit);
}

// --- the camp

/// "" for what can't stand.
std::string wordsForCamp(SeatVisit& visit, const Value& sent) {
  return wordsForOthers(visit.server, sent, visit.rules()["NoticeLetters"].integer()).value_or("");
}

Answer writeNotice(SeatVisit& visit) {
  SeatCamp::Notice& notice = visit.war.changeCamp(visit.member().camp).notice;
  const std::string words = wordsForCamp(visit, visit.params["notice"]);
  if (words.empty() || titleOf(visit) < 0) return Answer::refuse(codes::kBadRequest);
  const std::int64_t read = visit.params["createTime"].integer();
  if (read && std::max<std::int64_t>(0, read) != notice.createTime) return Answer::refuse(kNoticeChanged);
  notice = {visit.player.at("player.nickname").text(), words, visit.war.time()};
  return Value::map({{"groupNotice", visit.notice()}});
}

/// To everybody of the camp. A foreign seat in it becomes the camp's goal, an own one is to be held.
Answer sendLetter(SeatVisit& visit) {
  const int title = titleOf(visit), camp = visit.member().camp;
  const std::int64_t most = title < 0 ? 0 : visit.rules()["Mails"].at(static_cast<std::size_t>(title)).integer();
  const auto& time = visit.player.world().get<TimeUtil>();
  CampWarMember& member = visit.changeMember();
  if (!time.isSameDay(member.lettersDay, time.now())) member.letters = 0;
  member.lettersDay = time.now();
  if (member.letters >= most) return Answer::refuse(kNoLetters);
  const std::string words = wordsForCamp(visit, visit.params["text"]);
  const std::int64_t xy = visit.params["xy"].integer(-1);
  const int place = xy < 0 ? -1 : visit.hall().placeOf(xy);
  if (words.empty() || (xy >= 0 && place < 0)) return Answer::refuse(codes::kBadRequest);
  ++member.letters;
  if (place >= 0 && !visit.hall().seat(place).home) {  // homes can neither be taken nor lost
    SeatCamp& own = visit.war.changeCamp(camp);
    if (visit.week().owner(place) == camp) {
      if (std::find(own.hold.begin(), own.hold.end(), place) == own.hold.end()) own.hold.push_back(place);
      Value cells = Value::list();
      for (const int one : own.hold) cells.push(visit.hall().seat(one).key);
      visit.war.tell(kDefendChange, Value::map({{"campTitleCells", cells}}), camp);
    } else {
      own.goal = place, own.named = true;
      visit.war.tell(kGroupTargetPlot, Value::map({{"xy", xy}, {"camps", visit.war.camps()}}), camp);
    }
  }
  visit.war.write(camp, visit.player.at("player.nickname").text(), words);
  return visit.with(Value::map({{"left", most - member.letters}}));
}

/// Who signs for the camp: a neighbour, for nobody finds their own name under what they never wrote.
std::string secretary(const SeatVisit& visit) {
  const SeatCamp& camp = visit.camp();
  const auto titled = std::find_if(camp.titles.begin(), camp.titles.end(), Neighbours::isNeighbour);
  if (titled != camp.titles.end()) return visit.server.get<Neighbours>().resident(*titled).name;
  if (!camp.company.empty()) return visit.war.armies().find(camp.company.front())->name;
  return visit.server.world().strings().get("CampWar_Notice_Default_Name");
}

/// Whoever comes for the first time in a week finds a letter from the camp, with the seat that it wants.
void tellGoal(SeatVisit& visit) {
  const SeatCamp& camp = visit.war.camp(visit.member().camp);
  if (camp.goal < 0 || visit.member().toldGoal == visit.week().monday) return;
  visit.changeMember().toldGoal = visit.week().monday;
  const Strings& strings = visit.server.world().strings();
  const std::string seat = campWarSeatName(visit.server.world(), visit.hall().seat(camp.goal).key);
  const std::string wish = strings.get("CampWar_Letter_Goal", Value::map({{"name", seat}}));
  sendMail(visit.player, "Mail_CampWar_Letter", Value::map({{"name", secretary(visit)}, {"text", wish}}));
}

Answer campRank(SeatVisit& visit) {
  Value camps = Value::list();
  for (const int camp : visit.war.byPoints())
    camps.push(Value::map({{"id", SeatHall::groupOf(camp)}, {"points", floorFixed(visit.war.points(camp))}}));
  return Value::map({{"camps", camps}});
}

Answer honourRank(SeatVisit& visit) {
  constexpr std::int64_t kPage = 50;
  const auto all = visit.war.byHonour();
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

Answer personCard(SeatVisit& visit) {
  const std::string rid = visit.params["rid"].text();
  const Resident one = visit.server.get<Neighbours>().resident(rid);
  if (one.name.empty()) return Answer::refuse(codes::kBadRequest);
  double honour = 0;
  for (const auto& [role, amount] : visit.war.byHonour())
    if (role == rid) honour = floorFixed(amount);
  return Value::map({{"nickname", one.name},
                     {"level", one.level},
                     {"combat", one.combat},
                     {"headImg", one.head},
                     {"campId", one.camp},
                     {"honour", honour}});
}

/// Whoever sits in a seat or marches is seen by all.
Answer armyHeroes(SeatVisit& visit) {
  const std::string rid = visit.params["rid"].text();
  const CampWarArmy* army = visit.war.armies().find(rid + ":" + std::to_string(visit.params["team"].integer(1)));
  if (!army || (army->state != CampWarTeamState::kSeated && !army->onTheWay()))
    return Answer::refuse(codes::kBadRequest);
  const SeatTeam* kept = visit.war.teams().find(army->key());
  return Value::map({{"heroes", writeFields(arenaHeroes(kept ? kept->data
                                                             : visit.server.get<Neighbours>().team(
                                                                   rid, TeamType::kMain, "BM_GroupBattle1")))}});
}

using Handler = std::function<Answer(SeatVisit&)>;

}  // namespace

namespace features {

void campwar(Server& server) {
  auto& war = server.get<SeatWar>();
  const auto handle = [&server, &war](Opcode opcode, Handler handler) {
    server.handle(opcode, [&server, &war, handler = std::move(handler)](Request request) -> Answer {
      PlayerData& player = request.player;
      if (const int code = refuseLocked(player, kFunction)) return Answer::refuse(code);
      if (!SeatHall::campOf(player.at("player.groupId").view())) return Answer::refuse(kNoCamp);
      war.catchUp();
      SeatVisit visit{server, war, player, request.params};
      if (const CampWarMember* known = war.members().find(player.roleId());
          !known || known->season != war.week().season)
        visit.arrive();
      const Answer answer = handler(visit);
      war.announce();
      return answer;
    });
  };
  handle(kQueryMapInfo, [](SeatVisit& visit) -> Answer {
    for (CampWarArmy* army : visit.armies()) visit.renew(*army);
    visit.war.looks(visit.player.roleId());
    tellGoal(visit);
    return visit.record();
  });
  handle(kHeartbeat, [](SeatVisit& visit) -> Answer {
    if (!visit.war.looks(visit.player.roleId())) return visit.record();
    return visit.with(Value::map(
        {{"season", visit.war.season()}, {"camps", visit.war.camps()}, {"newReport", visit.member().newReports}}));
  });
  handle(kObtainReward, obtainReward);
  handle(kPlayerTechLevelUp, raise);
  handle(kCampTechLevelUp, help);
  handle(kSaveGbTeams, saveTeams);
  handle(kTeamGoMarch, goMarch);
  handle(kQueryAllMarch, [](SeatVisit& visit) -> Answer { return Value::map({{"marches", visit.war.marches()}}); });
  handle(kQueryCellInfo, cellInfo);
  handle(kQueryBattleReport, watch);
  handle(kQueryCampBattleReport, [](SeatVisit& visit) -> Answer {
    return Value::map({{"reports", reports(visit, visit.camp().reports)}});
  });
  handle(kQuerySelfBattleReport, ownReports);
  handle(kObtainBattleRewards, obtainFound);
  handle(kQueryTakeAwayTeam, takeAway);
  handle(kQueryCellSimpleInfo, someCells);
  handle(kGetGroupNotice, [](SeatVisit& visit) -> Answer { return Value::map({{"groupNotice", visit.notice()}}); });
  handle(kUpdateGroupNotice, writeNotice);
  handle(kCampTechInfo, sharedTechs);
  handle(kHpCure, cure);
  handle(kBaseTechUnlock, unlockBase);
  handle(kGetCureCost, [](SeatVisit& visit) -> Answer {
    const CampWarArmy* army = visit.army(visit.params["team"]);
    if (!army) return Answer::refuse(codes::kBadRequest);
    return Value::map({{"amount", cureCost(visit, *army)}});
  });
  handle(kRequestRank, campRank);
  handle(kAutoGBTeamup, autoTeams);
  handle(kGetGBOverview, [](SeatVisit& visit) -> Answer { return Value::map({{"camps", visit.war.camps()}}); });
  handle(kGetGBTeamInfo, armyHeroes);
  handle(kGetGroupBattleRank, honourRank);
  handle(kGetGBRankPlayerInfo, personCard);
  handle(kSendGroupBattleMail, sendLetter);
  handle(kRecommendTech, recommend);
  server.onEveryRequest([&war](PlayerData& player) { war.deliver(player); });
  constexpr int kResetSeason = 452;
  server.get<DebugOperations>().add(kResetSeason, [&war](PlayerData&, const Value&) -> std::string {
    war.catchUp();
    war.endSeason();
    return {};
  });
}

}  // namespace features
}  // namespace qel
