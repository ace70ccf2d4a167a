#include "server/features/campwar/CampWarHost.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <map>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/campwar.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "qel/gameplay/campwar/model/CampWarConfig.h"
#include "qel/gameplay/campwar/model/GBCMapRow.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"
#include "server/core/Mail.h"
#include "server/features/campwar/SeatRules.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::campwar;

namespace {

constexpr std::int64_t kWeek = 7 * kDay;
// The weeks of a season.
constexpr int kWeeks = 4;
// The most events that run in one poll. Players wait meanwhile, so there are few.
constexpr int kAtOnce = 20;
// How many members of a camp have a title.
constexpr int kTitles = 3;

/// The server's secret with the players who have got the prizes of the last weeks, by their Mondays.
constexpr const char* kPaidWeeks = "seatWeek.paid";

/// Whether the week or its marches, which begin on Tuesday, have begun too early because the clock was ahead.
bool beganTooEarly(const SeatWeek& week, std::int64_t now) {
  return week.monday + (week.isRestDay ? 0 : kDay) - now > 1000 * kClockCorrection;
}

/// What a letter's text needs to name the camp.
Value campOfLetter(World& world, int camp) {
  const std::string id = SeatHall::groupOf(camp);
  const std::string name = campWarCampName(CampWarGameModeType::kCampMode, id);
  return Value::map({{"groupName", world.strings().get(name)}, {"groupId", id}, {"isSingle", true}});
}

}  // namespace

CampWarHost::CampWarHost(Server& server)
    : _server(server),
      _town(server.get<Neighbours>()),
      _weeks(server, "seatWeek"),
      _camps(server, "seatCamp"),
      _members(server, "seatMember"),
      _armies(server, "seatArmy"),
      _teams(server, "seatTeam"),
      _fights(server, "seatFight"),
      _letters(server, _members),
      _neighbours(server, *this),
      _audience(server) {
  // What is stored of real players' teams is worked out anew, see teamOf().
  server.canBeginAnew(
      [](std::string_view secret) { return secret.starts_with("seatArmy.n") || secret.starts_with("seatTeam."); });
  removeLostArmies();
  server.onPoll([this, second = std::int64_t{0}, hour = std::int64_t{0}]() mutable {
    const std::int64_t now = _server.world().serverMillis();
    if (std::exchange(second, now / 1000) == now / 1000 || !_weeks.find(kHall)) return;
    if (nextEvent() <= now || now < week().lastEvent) {
      runEvents(kAtOnce);
      announce();
    }
    if (std::exchange(hour, now / kHour) != now / kHour) tellStored();
  });
}

const Value& CampWarHost::rules() const { return _server.world().config().constant("GB_Rules"); }

const SeatHall& CampWarHost::hall() const {
  if (const std::string& id = week().mapId; !_hall || _hallId != id) {
    _hallId = id;
    _hall = std::make_unique<SeatHall>(_server.world().config(), id);
  }
  return *_hall;
}

void CampWarHost::catchUp() {
  if (!_weeks.find(kHall)) beginFirstSeason();
  runEvents(std::numeric_limits<int>::max());
  announce();
}

/// The first season begins with the town, so the first player finds a week under way.
void CampWarHost::beginFirstSeason() {
  const auto& time = _server.world().get<TimeUtil>();
  SeatWeek& week = changeWeek();
  week.monday = time.weekBegins(_town.began()) * 1000;
  enterSeason(week.season);
  enterWeek(time.weekBegins(time.now()) * 1000);
  week.counted = _time = week.monday;
  resetHall();
}

/// Removes neighbours from the hall whose armies could not be read, now or at a start that another damage has ended.
/// The next week has all neighbours again.
void CampWarHost::removeLostArmies() {
  if (!_weeks.find(kHall)) return;
  const auto isLost = [this](const std::string& army) { return !_armies.find(army); };
  const auto isOfLost = [&](const auto& entry) { return isLost(entry.first); };
  std::erase_if(changeWeek().sitting, isOfLost);
  std::erase_if(changeWeek().marching, isOfLost);
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) std::erase_if(changeCamp(camp).neighbourArmies, isLost);
}

// --- time

std::int64_t CampWarHost::sinceMorning(const Value& clock) {
  return (TimeUtil::getSecByString(clock.text() + ":00") - TimeUtil::kResetSeconds) * std::int64_t{1000};
}

std::int64_t CampWarHost::nextBell() const {
  const SeatWeek& week = this->week();
  const Value& bells = _server.world().config().constant("GB_Events");
  const int count = static_cast<int>(bells.size()), day = 1 + week.rung / count;
  if (day > 6) return std::numeric_limits<std::int64_t>::max();
  return week.monday + day * kDay + sinceMorning(bells.at(static_cast<std::size_t>(week.rung % count)).at(1));
}

/// The next bell's row of "GBCEvent".
std::string CampWarHost::bellId() const {
  const int bells = static_cast<int>(_server.world().config().constant("GB_Events").size()), rung = week().rung;
  return "Event_Event_D" + std::to_string(rung / bells + 1) + "_" + std::to_string(rung % bells + 1);
}

std::vector<int> CampWarHost::nextBellPlaces() const {
  return hall().marked(_server.world().config().row<"GBCEvent">(bellId())["Param"]["point"]);
}

std::int64_t CampWarHost::nextEvent() const {
  const SeatWeek& week = this->week();
  if (week.isRestDay) return week.monday + kDay;
  std::int64_t next = std::min({week.monday + kWeek, week.nextMarch, nextBell()});
  for (const auto& [army, arrival] : week.marching) next = std::min(next, arrival);
  for (const SeatWeek::Follow& follow : week.follows)
    if (!follow.done) next = std::min(next, follow.time);
  return next;
}

void CampWarHost::runEvents(int most) {
  const std::int64_t now = _server.world().serverMillis();
  const auto& time = _server.world().get<TimeUtil>();
  if (beganTooEarly(week(), now)) {
    // The week ends at the time of its next event, because it has run no further.
    _time = nextEvent();
    endWeek(time.weekBegins(now / 1000) * 1000);
  } else if (time.isAhead(week().lastEvent / 1000)) {
    moveTimesBack(now);
  }
  for (; most > 0; --most) {
    const std::int64_t due = nextEvent();
    if (due > now) break;
    _time = due;
    runNextEvent();
  }
  if (most > 0) _time = now;
}

/// Moves all times back after the clock was ahead, since nothing would happen until it is as late again. Everything
/// stays where it is, and armies on their way need as long as before.
void CampWarHost::moveTimesBack(std::int64_t now) {
  SeatWeek& week = changeWeek();
  const std::int64_t ahead = week.lastEvent - now;
  week.lastEvent = _time = now;
  week.counted = std::min(week.counted, now);
  week.nextMarch = _neighbours.nextMarchAfter(now);
  for (auto& [army, arrival] : week.marching) arrival -= ahead;
  for (SeatWeek::Follow& follow : week.follows) follow.time -= ahead;
  for (const std::string& key : _armies.ids()) {
    CampWarArmy& army = _armies.edit(key);
    army.start -= ahead;
    army.end -= ahead;
    army.updatedUntil = std::min(army.updatedUntil, now);
    if (army.onTheWay()) noteChange(army);
  }
  for (const std::string& rid : _members.ids())
    for (auto& [hero, rest] : _members.edit(rid).fighters) rest.time = std::min(rest.time, now);
}

/// Runs one event that is due, in this order: begin or end of the week, bell, arrival, follower, marching out.
void CampWarHost::runNextEvent() {
  SeatWeek& week = changeWeek();
  week.lastEvent = _time;
  if (week.isRestDay) return endRestDay();
  if (_time >= week.monday + kWeek) return endWeek(nextWeek());
  if (_time >= nextBell()) return ringBell();
  const auto first = std::ranges::min_element(week.marching, [](const auto& a, const auto& b) {
    // Of armies that arrive at the same time the one with the first key comes first.
    return a.second < b.second;
  });
  if (first != week.marching.end() && first->second <= _time) return arrive(_armies.edit(std::string(first->first)));
  for (SeatWeek::Follow& follow : week.follows)
    if (!follow.done && follow.time <= _time) {
      follow.done = true;
      return noteFollower(follow, _neighbours.sendFollower(follow));
    }
  _neighbours.marchOut();
}

/// The next bell rings: it rewards the camps or the players who hold its seats now, also players who are offline.
void CampWarHost::ringBell() {
  const auto event = _server.world().config().row<"GBCEvent">(bellId());
  SeatWeek& week = changeWeek();
  ++week.rung;
  const Value& param = event["Param"];
  for (const int place : hall().marked(param["point"])) {
    if (!week.owner(place)) continue;
    if (event["Type"].view() == "SCOREUP") {
      week.points.at(static_cast<std::size_t>(week.owner(place) - 1)) += param["value"].at(0).number();
      continue;
    }
    const SeatHall::Seat& seat = hall().seat(place);
    for (const std::string& key : armiesAt(place)) {
      const std::string rid = _armies.find(key)->rid;
      if (!person(rid)) continue;
      CampWarMember& member = _members.edit(rid);
      for (std::size_t i = 0; i < param["id"].size(); ++i)
        member.stored[param["id"].at(i).text()] +=
            param["value"].at(i).at(0).number() + param["rate"].at(i).at(0).number() * seat.amount;
    }
  }
}

// --- weeks and seasons

void CampWarHost::endRestDay() {
  SeatWeek& week = changeWeek();
  week.isRestDay = false;
  _neighbours.draft();
  week.nextMarch = _neighbours.nextMarchAfter(_time);
  _audience.tell(kGroupPhaseChange, {season()});
}

/// The Monday after this week. Whole seasons that have passed since are skipped, because no player was there.
std::int64_t CampWarHost::nextWeek() const {
  const std::int64_t next = week().monday + kWeek;
  if (week().week < kWeeks) return next;
  constexpr std::int64_t kSeason = kWeeks * kWeek;
  return next + std::max<std::int64_t>(0, _server.world().serverMillis() - next) / kSeason * kSeason;
}

/// Ends the week and begins that of `nextMonday`. If this isn't later, only the clock was wrong, and the prizes wait
/// until the week is really over.
void CampWarHost::endWeek(std::int64_t nextMonday) {
  countPoints();
  for (const std::string& key : _armies.ids()) {
    CampWarArmy& army = _armies.edit(key);
    healAndPay(army);
    if (army.onTheWay()) {
      countMarch(army);
      bringOilHome(army);
    }
    army.state = CampWarTeamState::kHome;
  }
  const std::int64_t monday = week().monday;
  const int season = week().season;
  const bool isOver = nextMonday > monday;
  if (isOver) payWeek(), giveTitles();
  for (const std::string& rid : _members.ids()) {
    CampWarMember& member = _members.edit(rid);
    payBase(member);
    member.earlierFinds = untakenFinds(member);
    member.takenFinds = 0;
    if (isOver && member.marched == monday) member.honour = 0;
    member.fighters.clear();
  }
  enterWeek(nextMonday);
  resetHall();
  _audience.tell(season != week().season ? kGroupSeasonChange : kGroupPhaseChange, {this->season()});
  _audience.tell(kGroupTitle, {camps()});
}

/// Begins a Monday: all seats are free, and all armies are at home and unhurt.
void CampWarHost::resetHall() {
  SeatWeek& week = changeWeek();
  week.isRestDay = true;
  week.lastEvent = week.monday;
  week.rung = 0;
  week.follows.clear();
  week.found.clear();
  week.sitting.clear();
  week.marching.clear();
  week.owners = hall().firstOwners();
  week.linked.assign(week.owners.size(), 0);
  week.points.assign(SeatHall::kCamps, 0);
  for (const std::string& key : _armies.ids()) {
    CampWarArmy& army = _armies.edit(key);
    army.at = hall().homeOf(army.camp);
    army.to = -1;
    army.hp.clear();
    army.honour = 0;
  }
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) {
    SeatCamp& own = changeCamp(camp);
    own.goal = -1;
    own.isGoalChosen = false;
    own.hold.clear();
  }
}

/// Changes to another Monday, before or after this one. The season follows from the date alone.
void CampWarHost::enterWeek(std::int64_t monday) {
  SeatWeek& week = changeWeek();
  const std::int64_t weeks = week.week - 1 + (monday - week.monday) / kWeek;
  // Rounds down, also where a date lies before the first season.
  const std::int64_t seasons = (weeks - (weeks < 0 ? kWeeks - 1 : 0)) / kWeeks;
  week.monday = monday;
  week.week = static_cast<int>(weeks - seasons * kWeeks) + 1;
  if (seasons != 0) enterSeason(week.season + static_cast<int>(seasons));
}

/// Changes to another season. Each row of "GBCSeason" names the next season; the last row, the season with which they
/// begin again. A camp's techs stay with their season.
void CampWarHost::enterSeason(int season) {
  ConfigReader& config = _server.world().config();
  SeatWeek& week = changeWeek();
  week.seasonId = "GBSeasonDefault";
  for (int number = 1; number < season; ++number) {
    const auto row = config.row<"GBCSeason">(week.seasonId);
    week.seasonId = row.record()[row["NextSeason"].view().empty() ? "ReplaceReason" : "NextSeason"].text();
  }
  week.mapId = config.row<"GBCSeason">(week.seasonId)["MapConfig"].text();
  for (int number = 1; number <= SeatHall::kCamps; ++number) {
    SeatCamp& camp = changeCamp(number);
    keepInterrupted(camp.left, week.season, writeFields(camp.techs));
    camp.techs = readFields<CampWarTechnology::SharedLevels>(takeInterrupted(camp.left, season));
    camp.recommended.clear();
  }
  for (const std::string& rid : _members.ids())
    if (person(rid)->season == season) _letters.takeBackSeasonLetter(rid);
  week.season = season;
}

void CampWarHost::endSeason() {
  changeWeek().week = kWeeks;
  endWeek(week().monday + kWeek);
  // The hall stays closed until the day on which it would have opened anyway.
  changeWeek().monday = _server.world().get<TimeUtil>().weekBegins(_time / 1000) * 1000;
}

std::vector<std::pair<std::string, double>> CampWarHost::byHonour(int camp) const {
  std::map<std::string, double> sums;
  for (const std::string& rid : _members.ids())
    if (const CampWarMember& member = *_members.find(rid);
        member.marched == week().monday && (!camp || member.camp == camp))
      sums[rid] = member.honour;
  for (int number = 1; number <= SeatHall::kCamps; ++number)
    if (!camp || number == camp)
      for (const std::string& key : this->camp(number).neighbourArmies)
        if (const CampWarArmy* army = _armies.find(key)) sums[army->rid] = army->honour;
  const double hourly = rules()["Honour"]["Hour"].number();
  for (const auto& [key, place] : week().sitting)
    if (const CampWarArmy& army = *_armies.find(key); !camp || army.camp == camp)
      sums[army.rid] += hourly * hall().seat(place).level * static_cast<double>(_time - army.updatedUntil) / kHour;
  std::vector<std::pair<std::string, double>> list;
  for (const auto& one : sums)
    if (one.second > 0) list.push_back(one);
  std::ranges::stable_sort(list, [](const auto& a, const auto& b) { return a.second > b.second; });
  return list;
}

std::vector<int> CampWarHost::byPoints() const {
  std::vector<std::pair<double, int>> points;
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) points.emplace_back(-this->points(camp), camp);
  std::ranges::sort(points);
  std::vector<int> camps;
  for (const auto& [behind, camp] : points) camps.push_back(camp);
  return camps;
}

/// Pays the members who have marched in this week. At the end of a season all its members get a letter.
void CampWarHost::payWeek() {
  const SeatWeek& week = this->week();
  const bool seasonEnds = week.week >= kWeeks;
  const std::vector<int> camps = byPoints();
  const auto people = byHonour();
  for (const std::string& rid : _members.ids()) {
    const CampWarMember& member = *_members.find(rid);
    const int camp = 1 + static_cast<int>(std::ranges::find(camps, member.camp) - camps.begin());
    if (member.marched == week.monday && markIfUnpaid(_server.secret(kPaidWeeks), week.monday, rid))
      payRanks(rid, camp, people);
    if (seasonEnds && member.season == week.season) writeSeasonLetter(rid, camp);
  }
  if (seasonEnds) _server.forEverybody([this](PlayerData& player) { _letters.deliver(player); });
}

void CampWarHost::payRanks(const std::string& rid, int campRank,
                           const std::vector<std::pair<std::string, double>>& people) {
  const auto own = std::ranges::find_if(people, [&](const auto& one) { return one.first == rid; });
  const int rank = 1 + static_cast<int>(own - people.begin());
  World& world = _server.world();
  const SeatWeek& week = this->week();
  const Value& ranks = world.config().row<GBCMapRow>(week.mapId).groupRank;
  const Value& honours = world.config().row<"GBCSeason">(week.seasonId)["PlayerHonourRank"];
  std::vector<Rewards> prizes;
  for (const std::string& id : {rankRewardOf(world, ranks, campRank), rankRewardOf(world, honours, rank)})
    prizes.push_back(readFields<Rewards>(rewardContent(world, id)));
  Value about = campOfLetter(world, person(rid)->camp);
  about.set("phase", world.strings().get("GBPhase_" + std::to_string(week.week) + "_Name"));
  // Whoever has earned no honour stands in no ranking, and is paid as if he came after the last.
  const char* words = own == people.end() ? "CampWar_LetterCamp" : "CampWar_LetterPlaces";
  // Begins with a space, because letters of earlier versions have no `places` at all.
  about.set("places", " " + world.strings().get(words, Value::map({{"camp", campRank}, {"own", rank}})));
  sendMail(_server, rid, "Mail_CampWar_Phase", about, writeFields(RewardSystem::mergeRewards(prizes)));
}

void CampWarHost::writeSeasonLetter(const std::string& rid, int campRank) {
  World& world = _server.world();
  payBase(_members.edit(rid));
  Value about = campOfLetter(world, person(rid)->camp);
  about.set("seasonName", world.strings().get(world.config().row<"GBCSeason">(week().seasonId)["Name"].view()));
  about.set("rank", campRank);
  _letters.writeSeasonLetter(rid, about);
}

/// Gives each camp's titles to those with the most honour of the week, real players first.
void CampWarHost::giveTitles() {
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) {
    auto keen = byHonour(camp);
    std::stable_partition(keen.begin(), keen.end(),
                          [](const auto& one) { return !Neighbours::isNeighbour(one.first); });
    std::vector<std::string>& titles = changeCamp(camp).titles;
    titles.clear();
    for (const auto& [rid, honour] : keen)
      if (titles.size() < kTitles) titles.push_back(rid);
  }
}

Value CampWarHost::season() const {
  const SeatWeek& week = this->week();
  return Value::map(
      {{"id", week.seasonId},
       {"number", week.season},
       {"week", week.week},
       {"dark", week.isRestDay},
       {"phaseId", (week.isRestDay ? "GBPhase_Dark" : "GBPhase_") + std::to_string(week.week)},
       {"endMillis", week.monday + (week.isRestDay ? kDay : kWeek)},
       {"bellMillis", week.isRestDay || nextBell() > week.monday + kWeek ? std::int64_t{0} : nextBell()}});
}

Value CampWarHost::camps() const {
  Value camps = Value::map();
  for (int number = 1; number <= SeatHall::kCamps; ++number) {
    const SeatCamp& camp = this->camp(number);
    const std::string id = SeatHall::groupOf(number);
    camps.set(id, Value::map({{"campId", id},
                              {"campCodeId", id},
                              {"targetCell", camp.goal < 0 ? -1 : hall().seat(camp.goal).key},
                              {"titleRids", writeFields(camp.titles)},
                              {"seats", week().seats(number)},
                              {"points", floorFixed(points(number))},
                              {"banner", attributeFactor(number)}}));
  }
  return camps;
}

CampWarTechnology CampWarHost::techs(const CampWarMember& member) const {
  const SeatWeek& week = this->week();
  const bool current = member.season == week.season;
  return {_server.world().config(),
          week.mapId,
          current ? member.base : 0,
          current ? member.techs : CampWarTechnology::Levels(),
          member.camp ? camp(member.camp).techs : CampWarTechnology::SharedLevels(),
          week.week - week.isRestDay};
}

double CampWarHost::attributeFactor(int camp) const {
  return attributeFactorFor(_server.world().config().row<GBCMapRow>(week().mapId).groupAttr, week().seats(camp));
}

// --- what comes in by the hour

double CampWarHost::points(int camp) const {
  const SeatWeek& week = this->week();
  const std::vector<SeatHall::Seat>& seats = hall().seats();
  double levels = 0;
  for (std::size_t place = 0; place < seats.size(); ++place)
    if (week.owners[place] == camp && week.linked[place]) levels += seats[place].level;
  const double each = _server.world().config().row<GBCMapRow>(week.mapId).groupPointEnergy;
  return week.points.at(static_cast<std::size_t>(camp - 1)) +
         each * levels * static_cast<double>(_time - week.counted) / kHour;
}

std::string CampWarHost::rewardUnder(int place) const {
  ConfigReader& config = _server.world().config();
  const Value& items = config.row<GBCMapRow>(week().mapId).items;
  const std::string item = items[std::to_string(hall().seat(place).key)].text();
  return item.empty() ? item : config.row<"CampWarDynamic">(item)["Reward"].text();
}

std::vector<std::string> CampWarHost::untakenFinds(const CampWarMember& member) const {
  std::vector<std::string> finds = member.earlierFinds;
  const std::vector<SeatWeek::Found>& all = week().found;
  for (auto i = static_cast<std::size_t>(member.takenFinds); i < all.size(); ++i)
    if (member.marched == week().monday && all[i].camp == member.camp) finds.push_back(rewardUnder(all[i].place));
  return finds;
}

void CampWarHost::countPoints() {
  SeatWeek& week = changeWeek();
  std::vector<double> points;
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) points.push_back(this->points(camp));
  week.points = std::move(points);
  week.counted = _time;
}

void CampWarHost::payBase(CampWarMember& member) const {
  // A time later than now comes from a wrong clock, and doesn't count.
  const double hours = storedHours(member, member.basePaid > _time ? 0 : member.basePaid);
  member.basePaid = _time;
  const auto box = techs(member).getBase(member.season == week().season ? member.base : 0);
  for (const auto& [id, field] :
       {std::pair{"IR_PlayerTech", "Sketches"}, {"IR_GroupTech", "Blueprints"}, {"IR_GBMine", "Oil"}})
    if (const double amount = box.record()[field].number(); amount > 0 && hours > 0)
      member.stored[id] += amount * hours;
}

/// Called each hour: tells players who have the hall open what they have earned.
void CampWarHost::tellStored() {
  std::set<std::string> whom;
  for (const std::string& rid : _audience.all())
    if (person(rid)) whom.insert(rid);
  if (whom.empty()) return;
  _time = std::max(_time, std::min(nextEvent(), _server.world().serverMillis()));
  for (const auto& [key, place] : std::map(week().sitting))
    if (whom.contains(_armies.find(key)->rid)) healAndPay(_armies.edit(key));
  for (const std::string& rid : whom) {
    CampWarMember& member = _members.edit(rid);
    payBase(member);
    if (PlayerData* one = _server.player(rid)) _server.tell({one}, kHourlyReward, {member.stored});
  }
}

/// Hours after `since` for which the member's store had room. Hours that a wrong clock shows twice count once.
double CampWarHost::storedHours(CampWarMember& member, std::int64_t since) const {
  member.filledUntil = std::max(std::min(member.filledUntil, _time), 1000 * filledUntil(member.filled, _time / 1000));
  member.taken = std::min(member.taken, _time);
  // The hours of an empty store begin with the first one that can fill it.
  if (member.takeable().empty()) member.taken = std::max(member.taken, member.filledUntil);
  const std::int64_t full = member.taken + rules()["StoredHours"].integer() * kHour;
  since = std::max({since, member.taken, member.filledUntil});
  return static_cast<double>(std::max<std::int64_t>(0, std::min(_time, full) - since)) / kHour;
}

SharedTech CampWarHost::giveToTech(int camp, const std::string& tech, std::int64_t amount) {
  CampWarMember nobody;
  nobody.camp = camp;
  const std::int64_t price = techs(nobody).getPrice(tech);
  CampWarTechnology::Shared& now = changeCamp(camp).techs[tech];
  now.exp += amount;
  if (now.exp >= price) ++now.level, now.exp = 0;
  const SharedTech told{tech, static_cast<int>(now.level), static_cast<std::int64_t>(now.exp), {}};
  _audience.tell(kGroupTechLevelUp, told, camp);
  return told;
}

// --- what clients are told

void CampWarHost::updateHomeScreen(PlayerData& player) const {
  const CampWarMember* member = person(player.roleId());
  if (!member) return;
  const std::string key = player.roleId() + ":";
  const auto army = week().sitting.lower_bound(key);
  const bool sits = army != week().sitting.end() && army->first.starts_with(key);
  const bool earns = sits || (member->base > 0 && member->season == week().season);
  const auto tell = [&](const char* path, std::int64_t now) {
    if (player.at(path).integer() != now) player.set(path, now);
  };
  tell("player.campWar.full", earns ? member->taken + rules()["StoredHours"].integer() * kHour : 0);
  tell("player.campWar.newReport", member->newReports);
}

void CampWarHost::announce() {
  const std::set<int> cells = std::exchange(_cells, {});
  const std::set<std::string> armies = std::exchange(_marches, {});
  if (_audience.isEmpty() || (cells.empty() && armies.empty())) return;
  HallChanges changes;
  Value marching = Value::map();
  for (const int place : cells) changes.cells[std::to_string(hall().seat(place).key)] = cell(place);
  for (const std::string& key : armies) {
    const CampWarArmy* army = _armies.find(key);
    if (army && army->onTheWay())
      marching.set(key, writeFields(march(*army)));
    else
      changes.gone.push_back(key);
  }
  changes.marches = marching;
  _audience.tell(kCellsChangeDiff, changes);
  if (!cells.empty()) _audience.tell(kGroupInfoUpdate, {camps()});
}

Value CampWarHost::cell(int place) const {
  const std::string camp = SeatHall::groupOf(week().owner(place));
  Value rids = Value::list(), armies = Value::list();
  for (const std::string& key : armiesAt(place)) {
    CampWarArmy army = *_armies.find(key);
    heal(army);
    rids.push(army.rid);
    armies.push(Value::map({{"team", key},
                            {"rid", army.rid},
                            {"nickname", _town.resident(army.rid).name},
                            {"hero", army.hero},
                            {"hp", army.health()}}));
  }
  return Value::map({{"cellConfigId", hall().seat(place).id},
                     {"campId", camp},
                     {"campBaseBelong", camp},
                     {"rids", rids},
                     {"armies", armies}});
}

CampWarMarch CampWarHost::march(const CampWarArmy& army) const {
  const SeatHall& hall = this->hall();
  CampWarMarch march;
  march.teamKeyStr = army.key();
  march.rid = army.rid;
  march.campId = SeatHall::groupOf(army.camp);
  march.avatarId = "Model_" + army.hero;
  march.hero = army.hero;
  march.nickname = _town.resident(army.rid).name;
  const bool back = army.turned >= 0;
  const int goal = back ? army.turned : army.to;
  march.fromXy = hall.seat(back ? goal : army.at).key;
  march.toXy = hall.seat(army.to).key;
  march.startMillis = army.start;
  march.endMillis = army.end;
  if (attributeFactor(army.camp) > 1) march.prTypeCode = CampPlayerNameType::kQiangXi;
  for (const int place : hall.way(week().owners, army.camp, army.at, goal)) march.way.push_back(hall.seat(place).key);
  if (march.way.empty())
    // Another camp has taken seats on the way, so only its end is known.
    march.way = {march.toXy};
  else if (back) {
    march.way.back() = march.toXy;
    std::reverse(march.way.begin(), std::prev(march.way.end()));
  }
  return march;
}

Value CampWarHost::marches() const {
  Value marches = Value::map();
  for (const auto& [key, arrival] : week().marching) marches.set(key, writeFields(march(*_armies.find(key))));
  return marches;
}

}  // namespace qel
