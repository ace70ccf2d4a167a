/*
 * Moves the one stored week of the hall through time, event by event. run() asks next() for the
 * earliest thing that is due, lets earn() pay for the time up to it, and lets happen() do it; so
 * income is counted with the owners and armies of that stretch of time. Both the server's poll and
 * week() drive this, the poll with a limit and week() without one. Changed seats and marches
 * gather in _cells and _marches until announce() pushes them to those who look.
 */
#include "server/features/campwar/SeatWar.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/campwar.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "server/core/Mail.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::campwar;

namespace {

// The only key in _weeks: there is one hall, and so one week.
constexpr const char* kHall = "hall";
constexpr std::int64_t kHour = 3'600'000, kDay = 24 * kHour, kWeek = 7 * kDay;
constexpr std::int64_t kLooks = 90'000;  // since the last word of a client
constexpr int kWeeks = 4;                // of a season
constexpr int kAtOnce = 20;              // events between two polls: players wait meanwhile
constexpr int kTitles = 3;

/// The game week's beginning, in server seconds: Monday at 05:00.
std::int64_t mondayOf(const TimeUtil& time, std::int64_t now) {
  // Going back by kResetSeconds lets the hours before the reset belong to the day before. On a
  // Thursday at 10:00 this gives Thursday 05:00, and getWeek() = 4 takes off three days, back to
  // Monday 05:00.
  DateTime morning = time.remoteDate(now - TimeUtil::kResetSeconds);
  morning.hour = 5, morning.min = morning.sec = 0;
  return time.remoteTime(morning) - std::int64_t{time.getWeek(now) - 1} * TimeUtil::kDaySeconds;
}

}  // namespace

SeatWar::SeatWar(Server& server)
    : _server(server),
      _town(server.get<Neighbours>()),
      _weeks(server, "campwar"),
      _teams(server, "campwarTeam"),
      _fights(server, "campwarFight") {
  // The callback keeps this, so the object must stay where it is for as long as the server polls.
  server.onPoll([this, checked = std::int64_t{0}]() mutable {
    const std::int64_t second = now() / 1000;
    // Only the first poll of each second goes on.
    if (std::exchange(checked, second) == second) return;
    const SeatWeek* known = std::as_const(_weeks).find(kHall);
    // The poll never opens the hall; week() does that for the first visitor. While nothing is due,
    // it stops before edit().
    if (!known || next(*known) > now()) return;
    // If more than kAtOnce events are due, the rest stay due and the next second's poll goes on
    // with them.
    run(_weeks.edit(kHall), now(), kAtOnce);
    announce();
  });
}

std::int64_t SeatWar::now() const { return _server.world().serverMillis(); }
const Value& SeatWar::rules() const { return _server.world().config().constant("GB_Rules"); }

// Keeps one hall, for the present map. When the map changes, the old hall is destroyed, so a
// reference from here must not be held across turnSeason(); ask again afterwards.
const SeatHall& SeatWar::hall(const SeatWeek& week) {
  if (!_hall || _hallId != week.mapId) {
    _hallId = week.mapId;
    _hall = std::make_unique<SeatHall>(_server.world().config(), week.mapId);
  }
  return *_hall;
}

// Catches up without a limit on events, so whatever a request reads or changes is settled up to
// now.
SeatWeek& SeatWar::week() {
  if (!_weeks.find(kHall)) begin();
  SeatWeek& week = _weeks.edit(kHall);
  run(week, now(), std::numeric_limits<int>::max());
  announce();
  return week;
}

/// The hall is as old as the town: whoever comes first finds a week under way.
void SeatWar::begin() {
  World& world = _server.world();
  const auto& time = world.get<TimeUtil>();
  SeatWeek& week = _weeks.edit(kHall);
  const std::int64_t monday = mondayOf(time, time.now());
  const auto born = time.now() - static_cast<std::int64_t>(_town.age() * TimeUtil::kDaySeconds);
  // Whole weeks between the Monday of the town's birth and this one. With 9 of them the hall is in
  // week 9 % 4 + 1 = 2, and the loop below runs for 0, 1 and 2, which makes it season 3.
  const std::int64_t weeks = std::max<std::int64_t>(0, (monday - mondayOf(time, born)) / (kWeek / 1000));
  week.monday = monday * 1000;
  // Time begins at Monday and not now, so the run() that follows in week() plays the days since
  // then.
  week.time = week.monday;
  week.week = static_cast<int>(weeks % kWeeks) + 1;
  week.season = 0;
  week.camps.resize(SeatHall::kCamps);
  for (std::int64_t season = 0; season <= weeks / kWeeks; ++season) turnSeason(week);
  // Comes after turnSeason(), which chooses the map.
  week.owners = hall(week).empty();
}

// --- time

std::int64_t SeatWar::sinceMorning(const Value& clock) {
  // With a day that begins at 05:00, "10:30" is 37,800 - 18,000 = 19,800 seconds, so 19,800,000
  // ms. A clock before the reset gives a negative number.
  return (TimeUtil::getSecByString(clock.text() + ":00") - TimeUtil::kResetSeconds) * std::int64_t{1000};
}

/// When the next bell rings.
std::int64_t SeatWar::bell(const SeatWeek& week) const {
  // rung counts the bells of this week that have rung. With two a day, rung = 3 means day 1 + 3 /
  // 2 = 2 and the second bell of that day; day 1 is the one after monday. From rung = 12 on, the
  // day is 7 and no bell is left, which the largest number expresses. GB_Events needs at least one
  // entry, because its size is a divisor.
  const Value& bells = _server.world().config().constant("GB_Events");
  const int count = static_cast<int>(bells.size()), day = 1 + week.rung / count;
  if (day > 6) return std::numeric_limits<std::int64_t>::max();
  return week.monday + day * kDay + sinceMorning(bells.at(static_cast<std::size_t>(week.rung % count)).at(1));
}

std::int64_t SeatWar::next(const SeatWeek& week) const {
  // While the hall is dark only its opening counts; armies, follows and bells wait.
  if (week.dark) return week.monday + kDay;
  std::int64_t next = std::min({week.monday + kWeek, week.slot, bell(week)});
  for (const auto& [key, army] : week.armies)
    if (army.onTheWay() || army.state == CampWarTeamState::kBack) next = std::min(next, army.end);
  for (const SeatWeek::Follow& follow : week.follows)
    if (!follow.done) next = std::min(next, follow.time);
  return next;
}

void SeatWar::run(SeatWeek& week, std::int64_t until, int most) {
  for (; most > 0; --most) {
    const std::int64_t due = next(week);
    if (due > until) return earn(week, until);
    earn(week, due);
    happen(week);
  }
}

/// One thing that is due, in the order in which nobody is wronged.
void SeatWar::happen(SeatWeek& week) {
  // The order decides what happens at the same moment. The week closes before anything else, so an
  // arrival at that very time comes too late. A bell rings before arrivals, so it counts for those
  // who held the seat until then.
  if (week.dark) return openDoors(week);
  if (week.time >= week.monday + kWeek) return closeDoors(week);
  if (week.time >= bell(week)) return ring(week);
  CampWarArmy* first = nullptr;  // the earliest; of equal ones the first key
  for (auto& [key, army] : week.armies)
    if ((army.onTheWay() || army.state == CampWarTeamState::kBack) && army.end <= week.time &&
        (!first || army.end < first->end))
      first = &army;
  if (first) return arrive(week, *first);
  for (SeatWeek::Follow& follow : week.follows)
    if (!follow.done && follow.time <= week.time) {
      // Marked before sending, so that next() doesn't find it again.
      follow.done = true;
      return send(week, follow.camp, follow.to);
    }
  // Of all that next() considers, only week.slot is left here.
  marchOut(week);
}

/// Everything that the hours since then have brought.
void SeatWar::earn(SeatWeek& week, std::int64_t until) {
  // Pays for the time from week.time to until, and moves week.time there. Nothing may change
  // owners, armies or levels in between, because the whole stretch is paid at one rate. A call
  // with no time to pay for changes nothing.
  const double hours = static_cast<double>(until - week.time) / static_cast<double>(kHour);
  if (hours <= 0) return;
  week.time = until;
  const Value& rules = this->rules();
  const SeatHall& hall = this->hall(week);
  const double can = rules["StoredHours"].number();
  // The hours that still count for each member, kept for the seats further down. The keys point
  // into week.members, so no member may be removed meanwhile.
  std::map<std::string_view, std::pair<CampWarMember*, double>> paid;
  for (auto& [rid, member] : week.members) {
    // Goods gather for StoredHours at most. With a limit of 8, 6 hours already counted and 5 more
    // gone by, room is 2 and the other 3 bring nothing.
    const double room = std::clamp(can - member.hours, 0.0, hours);
    member.hours += room;
    const Value& base = techs(week, member).getBase(member.season == week.season ? member.base : 0);
    for (const auto& [id, field] : {std::pair{"IR_PlayerTech", "Sketches"}, {"IR_GroupTech", "Blueprints"}, {"IR_GBMine", "Oil"}})
      if (const double amount = base[field].number(); amount > 0 && room > 0) member.stored[id] += amount * room;
    paid.emplace(rid, std::pair{&member, room});
  }
  // The base works in the dark too; points, honour and goods from seats don't come until the doors
  // open.
  if (week.dark) return;
  // Camps count from 1, so entry 0 stays unused.
  std::vector<bool> reached[SeatHall::kCamps + 1];
  const double points = _server.world().config().getDataByNameIdAndKey("GBCMap", week.mapId, "GroupPointEnergy").number();
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) {
    reached[camp] = hall.connected(week.owners, camp);
    // Only seats that connected() reports for the camp bring points, and home seats don't. At 10
    // points, a seat of level 2 brings 60 in 3 hours.
    for (std::size_t place = 0; place < reached[camp].size(); ++place)
      if (const auto& seat = hall.seats()[place]; reached[camp][place] && !seat.home)
        week.camp(camp).points += points * seat.level * hours;
  }
  const double honour = rules["Honour"]["Hour"].number();
  for (auto& [key, army] : week.armies) {
    if (army.state != CampWarTeamState::kSeated) continue;
    const SeatHall::Seat& seat = hall.seat(army.at);
    const auto person = paid.find(army.rid);
    // An army without a member keeps its honour itself; byHonour() counts it from there.
    if (person == paid.end()) {
      army.honour += honour * seat.level * hours;
      continue;
    }
    auto& [member, counted] = person->second;
    member->honour += honour * seat.level * hours;
    // Honour above is paid for all the hours. Goods need a connected seat and only come for hours
    // that the store still has room for.
    if (!reached[army.camp][static_cast<std::size_t>(army.at)] || counted <= 0) continue;
    member->stored[seat.shows] += seat.amount * techs(week, *member).getSeatRate() * counted;
    for (const Value& good : rules["SeatYield"].items())
      member->stored[good["id"].text()] += good["amount"].number() * seat.level * counted;
  }
}

/// Whoever holds the marked seats now has something of it; nobody has to be there.
void SeatWar::ring(SeatWeek& week) {
  ConfigReader& config = _server.world().config();
  const int bells = static_cast<int>(config.constant("GB_Events").size());
  const std::string id =
      "Event_Event_D" + std::to_string(week.rung / bells + 1) + "_" + std::to_string(week.rung % bells + 1);
  // Raised once the id is built and before any effect, so that the next bell is another one even
  // if this event does nothing.
  ++week.rung;
  const Value& event = config.getRecordById("GBCEvent", id);
  const Value& param = event["Param"];
  for (const Value& point : param["point"].items()) {
    // The config counts both numbers from 1 and seat keys from 0: point [3, 5] is key 1000 * 2 + 4
    // = 2004. A point without a seat, or a seat without an owner, is passed over.
    const int place = hall(week).placeOf(1000 * (point.at(0).integer() - 1) + point.at(1).integer() - 1);
    if (place < 0 || !week.owner(place)) continue;
    if (event["Type"].view() == "SCOREUP") {
      week.camp(week.owner(place)).points += param["value"].at(0).number();
      continue;
    }
    const SeatHall::Seat& seat = hall(week).seat(place);
    // Goods go to the player of each army that sits there, so two armies of one player bring them
    // twice; armies without a member get none. A value of 10 and a rate of 0.5 on a seat with
    // amount 40 bring 10 + 20 = 30. The limit of stored hours doesn't apply.
    for (const CampWarArmy* army : sitting(week, place))
      if (const auto member = week.members.find(army->rid); member != week.members.end())
        for (std::size_t i = 0; i < param["id"].size(); ++i)
          member->second.stored[param["id"].at(i).text()] +=
              param["value"].at(i).at(0).number() + param["rate"].at(i).at(0).number() * seat.amount;
  }
}

// --- weeks and seasons

void SeatWar::openDoors(SeatWeek& week) {
  week.dark = false;
  draft(week);
  // The first marches are due a day after monday, at the hour that GB_Paper gives.
  week.slot = week.monday + kDay + sinceMorning(_server.world().config().constant("GB_Paper")["Begin"]);
  tell(kGroupPhaseChange, Value::map({{"season", season(week)}}));
}

void SeatWar::closeDoors(SeatWeek& week) {
  const bool seasonEnds = week.week >= kWeeks;
  // Must come first: it needs the points, honour, week number and map of the week that ends, and
  // all of these change below.
  reward(week, seasonEnds);
  week.monday += kWeek;
  week.dark = true;
  week.rung = 0;
  week.follows.clear();
  week.found.clear();
  week.week = seasonEnds ? 1 : week.week + 1;
  if (seasonEnds) turnSeason(week);
  // Comes after turnSeason(), because a new season can bring another map with other seats and
  // homes.
  week.owners = hall(week).empty();
  // All armies are put home at once, wherever they were, and without wounds. The members' notes of
  // hurt fighters go below for the same reason.
  for (auto& [key, army] : week.armies) {
    army.state = CampWarTeamState::kHome;
    army.at = hall(week).homeOf(army.camp), army.to = -1;
    army.hp.clear();
    army.honour = 0;
  }
  for (auto& [rid, member] : week.members) {
    member.honour = 0, member.marched = false;
    member.fighters.clear();
  }
  // Titles aren't cleared with the rest: reward() has just given them for the coming week.
  for (SeatCamp& camp : week.camps) camp.points = 0, camp.goal = -1, camp.named = false, camp.hold.clear();
  tell(seasonEnds ? kGroupSeasonChange : kGroupPhaseChange, Value::map({{"season", season(week)}}));
}

/// Seasons follow each other; after the last one the chain begins again.
void SeatWar::turnSeason(SeatWeek& week) {
  ConfigReader& config = _server.world().config();
  const Value& old = config.getRecordById("GBCSeason", week.seasonId);
  // A season that the config doesn't know leads to the default one. Where NextSeason is empty,
  // ReplaceReason holds the name of the season that follows.
  week.seasonId = old.isNull() ? "GBSeasonDefault" : old[old["NextSeason"].view().empty() ? "ReplaceReason" : "NextSeason"].text();
  week.mapId = config.getDataByNameIdAndKey("GBCSeason", week.seasonId, "MapConfig").text();
  ++week.season;
  // What a camp has researched together ends with the season. Members keep their own levels, but
  // techs() ignores them once the season numbers differ.
  for (SeatCamp& camp : week.camps) camp.techs.clear(), camp.recommended.clear();
}

// Honour of 0 isn't listed. Each army with honour of its own has its own entry, so a rid can occur
// more than once. Equal honour keeps the order of entry, members before armies.
std::vector<std::pair<std::string, double>> SeatWar::byHonour(const SeatWeek& week, int camp) const {
  std::vector<std::pair<std::string, double>> list;
  for (const auto& [rid, member] : week.members)
    if (member.honour > 0 && (!camp || member.camp == camp)) list.emplace_back(rid, member.honour);
  for (const auto& [key, army] : week.armies)
    if (army.honour > 0 && (!camp || army.camp == camp)) list.emplace_back(army.rid, army.honour);
  std::stable_sort(list.begin(), list.end(), [](const auto& a, const auto& b) { return a.second > b.second; });
  return list;
}

std::vector<int> SeatWar::byPoints(const SeatWeek& week) const {
  std::vector<int> camps;
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) camps.push_back(camp);
  // Stable, so of two camps with equal points the one with the lower number is ahead.
  std::stable_sort(camps.begin(), camps.end(),
                   [&](int a, int b) { return week.camp(a).points > week.camp(b).points; });
  return camps;
}

/// Prizes for the week, and titles for the next one.
void SeatWar::reward(SeatWeek& week, bool seasonEnds) {
  World& world = _server.world();
  const std::vector<int> camps = byPoints(week);
  const auto people = byHonour(week);
  const Value& season = world.config().getRecordById("GBCSeason", week.seasonId);
  const Value& ranks = world.config().getDataByNameIdAndKey("GBCMap", week.mapId, "GroupRank");
  for (const auto& [rid, member] : week.members) {
    // Only those who marched this week get mail, and only if the server finds the player.
    PlayerData* person = member.marched ? _server.player(rid) : nullptr;
    if (!person) continue;
    const int camp = 1 + static_cast<int>(std::find(camps.begin(), camps.end(), member.camp) - camps.begin());
    // Ranks begin at 1. Whoever has no honour isn't in the list, and find_if() then gives its end:
    // with 12 people listed, the rank is 13.
    const int own = 1 + static_cast<int>(std::find_if(people.begin(), people.end(), [&rid = rid](const auto& one) {
                                           return one.first == rid;
                                         }) - people.begin());
    Value rewards = Value::list();
    // The prizes for the camp's rank and for the player's own go into one mail. The season's mail
    // below carries none.
    for (const std::string& id : {rankRewardOf(world, ranks, camp), rankRewardOf(world, season["PlayerHonourRank"], own)})
      for (const Value& entry : world.config().getDataByNameIdAndKey("Reward", id, "Content").items()) rewards.push(entry);
    const std::string group =
        world.strings().get(world.config().getDataByNameIdAndKey("Group", SeatHall::groupOf(member.camp), "Name").text());
    sendMail(*person, "Mail_CampWar_Phase",
             Value::map({{"phase", world.strings().get("GBPhase_" + std::to_string(week.week) + "_Name")},
                         {"groupName", group},
                         {"groupId", SeatHall::groupOf(member.camp)},
                         {"isSingle", true}}),
             rewards);
    if (seasonEnds)
      sendMail(*person, "Mail_CampWar_Season",
               Value::map({{"seasonName", world.strings().get(season["Name"].text())},
                           {"groupName", group},
                           {"groupId", SeatHall::groupOf(member.camp)},
                           {"isSingle", true},
                           {"rank", camp}}),
               Value::list());
  }
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) {
    auto keen = byHonour(week, camp);
    // People go before neighbours, and within both groups the order by honour stays. With
    // neighbours at 90 and 80 and a player at 10, the player is first, then 90, then 80.
    std::stable_partition(keen.begin(), keen.end(), [](const auto& one) { return !Neighbours::isNeighbour(one.first); });
    std::vector<std::string>& titles = week.camp(camp).titles;
    titles.clear();
    for (const auto& [rid, honour] : keen)
      if (titles.size() < kTitles) titles.push_back(rid);
  }
}

// bellMillis is 0 when no bell is left before the week ends, and in the dark. endMillis is the end
// of the present phase: the opening of the doors in the dark, otherwise the end of the week.
Value SeatWar::season(const SeatWeek& week) const {
  return Value::map({{"id", week.seasonId},
                     {"number", week.season},
                     {"week", week.week},
                     {"dark", week.dark},
                     {"phaseId", (week.dark ? "GBPhase_Dark" : "GBPhase_") + std::to_string(week.week)},
                     {"endMillis", week.monday + (week.dark ? kDay : kWeek)},
                     {"bellMillis", week.dark || bell(week) > week.monday + kWeek ? std::int64_t{0} : bell(week)}});
}

CampWarTechnology SeatWar::techs(const SeatWeek& week, const CampWarMember& member) const {
  // Levels of another season count as none until the member has entered this one. A member without
  // a camp gets no shared levels.
  const bool current = member.season == week.season;
  return {_server.world().config(), week.mapId, current ? member.base : 0,
          current ? member.techs : CampWarTechnology::Levels(),
          member.camp ? week.camp(member.camp).techs : CampWarTechnology::SharedLevels(), week.week};
}

// Grows evenly as a camp loses seats, from 1 at the first number of Seats to 1 + Banner at the
// second, and no further. With Seats [10, 2] and Banner 0.4, a camp with 6 seats has (10 - 6) / 8
// = 0.5 of it, so 1.2. The two numbers must differ.
double SeatWar::banner(const SeatWeek& week, int camp) const {
  const Value& rule = _server.world().config().getDataByNameIdAndKey("GBCMap", week.mapId, "GroupAttr");
  const double from = rule["Seats"].at(0).number(), to = rule["Seats"].at(1).number();
  return 1 + rule["Banner"].number() * std::clamp((from - week.seats(camp)) / (from - to), 0.0, 1.0);
}

// --- who looks

bool SeatWar::looks(const std::string& rid) {
  // A new rid starts at 0, so the first call returns false, just as after a long silence. Each
  // call also notes that the client has been heard.
  std::int64_t& heard = _looking[rid];
  return now() - std::exchange(heard, now()) <= kLooks;
}

void SeatWar::tell(int op, const Value& data, int camp) {
  // Drops those who have been silent for longer than kLooks, so the list doesn't grow and pushes
  // go to present clients only.
  std::erase_if(_looking, [&](const auto& one) { return now() - one.second > kLooks; });
  std::vector<PlayerData*> whom;
  for (const auto& [rid, seen] : _looking)
    if (PlayerData* person = _server.player(rid))
      if (!camp || SeatHall::campOf(person->at("player.groupId").view()) == camp) whom.push_back(person);
  if (!whom.empty()) _server.tell(whom, op, data);
}

void SeatWar::announce() {
  // Both sets are emptied even if nobody looks. Nothing is lost by it: whoever comes back gets
  // false from looks() and has to be told everything.
  const std::set<int> cells = std::exchange(_cells, {});
  const std::set<std::string> armies = std::exchange(_marches, {});
  if (_looking.empty() || (cells.empty() && armies.empty())) return;
  SeatWeek& week = _weeks.edit(kHall);
  Value changed = Value::map(), marching = Value::map(), gone = Value::list();
  for (const int place : cells) changed.set(std::to_string(hall(week).seat(place).key), cell(week, place));
  // An army that has arrived, turned back or vanished since it was noted is no longer on the way,
  // so the client is told to remove its march.
  for (const std::string& key : armies) {
    const auto army = week.armies.find(key);
    if (army != week.armies.end() && army->second.onTheWay())
      marching.set(key, writeFields(march(week, army->second)));
    else
      gone.push(key);
  }
  tell(kCellsChangeDiff, Value::map({{"cells", changed}, {"marches", marching}, {"gone", gone}}));
}

Value SeatWar::cell(SeatWeek& week, int place) {
  const std::string camp = SeatHall::groupOf(week.owner(place));
  Value rids = Value::list(), armies = Value::list();
  // One entry per army, so a player with two armies on the seat is in rids twice.
  for (const CampWarArmy* army : sitting(week, place)) {
    rids.push(army->rid);
    armies.push(Value::map({{"team", army->key()}, {"rid", army->rid}, {"nickname", army->name}, {"hero", army->hero}, {"hp", army->health()}}));
  }
  return Value::map({{"cellConfigId", hall(week).seat(place).id},
                     {"campId", camp},
                     {"campBaseBelong", camp},
                     {"battleStatus", 0},
                     {"rids", rids},
                     {"armies", armies}});
}

// The army must have a goal, because its seat is looked up by army.to; both callers ask onTheWay()
// first.
CampWarMarch SeatWar::march(const SeatWeek& week, const CampWarArmy& army) {
  const SeatHall& hall = this->hall(week);
  CampWarMarch march;
  march.teamKeyStr = army.key(), march.rid = army.rid, march.campId = SeatHall::groupOf(army.camp);
  march.avatarId = "Model_" + army.hero, march.hero = army.hero, march.nickname = army.name;
  march.fromXy = hall.seat(army.at).key, march.toXy = hall.seat(army.to).key;
  march.startMillis = army.start, march.endMillis = army.end;
  if (banner(week, army.camp) > 1) march.prTypeCode = CampPlayerNameType::kQiangXi;
  // Worked out anew from the present owners, so the way can differ from the one at departure.
  for (const int place : hall.way(week.owners, army.camp, army.at, army.to)) march.way.push_back(hall.seat(place).key);
  if (march.way.empty()) march.way = {march.toXy};  // somebody took the seats behind it
  return march;
}

// Uses the same test as announce(), so that the full list and later pushes agree on what is
// marching.
Value SeatWar::marches(const SeatWeek& week) {
  Value marches = Value::map();
  for (const auto& [key, army] : week.armies)
    if (army.onTheWay()) marches.set(key, writeFields(march(week, army)));
  return marches;
}

}  // namespace qel
