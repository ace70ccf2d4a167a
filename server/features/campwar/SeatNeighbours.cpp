/*
 * Plays the neighbours' side of the Seat War, with its state kept in the CampWarHost. draft()
 * prepares a week: it measures the real players, picks armies for each camp around their median
 * combat, and models the guards on them. From then on marchOut() runs one planned round and sets
 * the time of the next; drawSeat() picks the seat and sendNeighbour() the army. follow() only
 * writes plans into the week, and sendFollower() carries one out through the same sendNeighbour().
 * Only drafted armies can march, as they are found through the camp's neighbourArmies.
 */
#include "server/features/campwar/SeatNeighbours.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "qel/gameplay/setting/model/PlayerHeadRow.h"
#include "server/features/campwar/CampWarHost.h"
#include "server/features/campwar/SeatRules.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

namespace {

constexpr std::int64_t kMinute = 60'000;
// In hours: how often the camps choose another goal, and how long before a bell its seats attract neighbours.
constexpr std::int64_t kGoalHours = 2;
// So many free neighbours are drawn, and the strongest of them follows a real player's army.
constexpr int kFollowers = 3;

/// The entry whose number is nearest to `wanted`.
template <class List, class Number>
auto nearestTo(List& list, double wanted, Number number) {
  return std::ranges::min_element(
      list, [&](const auto& a, const auto& b) { return std::abs(number(a) - wanted) < std::abs(number(b) - wanted); });
}

// Takes a copy, because nth_element reorders it. An even count gives the upper of the two middle
// values: 30 for 10, 20, 30, 40.
double middleOf(std::vector<double> numbers) {
  if (numbers.empty()) return 0;
  const auto middle = numbers.begin() + static_cast<std::ptrdiff_t>(numbers.size() / 2);
  std::nth_element(numbers.begin(), middle, numbers.end());
  return *middle;
}

}  // namespace

SeatNeighbours::SeatNeighbours(Server& server, CampWarHost& war)
    : _server(server), _war(war), _town(server.get<Neighbours>()) {}

const Value& SeatNeighbours::rules() const { return _server.world().config().constant("GB_Paper"); }
std::int64_t SeatNeighbours::begins() const { return CampWarHost::sinceMorning(rules()["Begin"]); }
std::int64_t SeatNeighbours::ends() const { return CampWarHost::sinceMorning(rules()["End"]); }

std::int64_t SeatNeighbours::nextMarchAfter(std::int64_t time) const {
  const std::int64_t morning = (time - _war.week().monday) % kDay, begins = this->begins();
  const std::int64_t apart = rules()["Minutes"].integer() * kMinute;
  // Marches lie on a grid that starts at begins(), and the result is later than `time`. With a
  // start at minute 120 and 30 minutes between marches, minute 130 gives 120 + (10 / 30 + 1) * 30
  // = 150, and so does minute 120 itself. A slot at or after ends() becomes the next day's start.
  const std::int64_t next = morning < begins ? begins : begins + ((morning - begins) / apart + 1) * apart;
  return time - morning + (next < ends() ? next : kDay + begins);
}

// --- who fights for each camp

std::vector<double> SeatNeighbours::people(std::vector<int>& marched) const {
  std::vector<double> people;
  for (const std::string& rid : _war.members().ids())
    if (const CampWarMember& member = *_war.members().find(rid); member.marched >= _war.week().monday - 7 * kDay) {
      people.push_back(_town.combat(rid));
      // Only this branch counts marchers. In the fallback below all counts stay 0, so draft()
      // finds no camp short of players.
      ++marched.at(static_cast<std::size_t>(member.camp));
    }
  // When nobody has marched, all active players with a camp count.
  if (people.empty())
    for (const auto& [rid, camp] : _server.readAll("player.groupId"))
      if (SeatHall::campOf(camp.view()) && !_town.staysAway(rid)) people.push_back(_town.combat(rid));
  return people;
}

void SeatNeighbours::draft() {
  std::vector<int> marched(SeatHall::kCamps + 1);
  const std::vector<double> people = this->people(marched);
  std::vector<std::pair<double, int>> camps[SeatHall::kCamps + 1];
  std::vector<double> everybody;
  for (int number = 1; number <= Neighbours::kPerTown; ++number) {
    const double combat = _town.combat(_town.roleId(number));
    everybody.push_back(combat);
    camps[SeatHall::campOf(Neighbours::campOf(number))].emplace_back(combat, number);
  }
  const double middle = middleOf(people.empty() ? everybody : people);
  const int fullest = *std::ranges::max_element(marched);
  std::vector<CampWarArmy> drafted;
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) {
    SeatCamp& own = _war.changeCamp(camp);
    // Armies of the previous draft leave the store together with their keys. The two must stay in
    // step, as sendNeighbour() relies on finding an army for each key.
    for (const std::string& old : std::exchange(own.neighbourArmies, {})) _war.armies().erase(old);
    const int missing = fullest - marched[static_cast<std::size_t>(camp)];
    auto& free = camps[camp];
    for (int step = 0; step < rules()["Company"].integer() && !free.empty(); ++step) {
      const auto nearest = nearestTo(free, middle * neighbourStrength(rules(), step, missing),
                                     [](const auto& one) { return one.first; });
      const Resident one = _town.resident(_town.roleId(nearest->second));
      CampWarArmy army;
      army.rid = one.roleId;
      army.camp = camp;
      army.combat = nearest->first;
      army.hero = _server.world().config().row<PlayerHeadRow>(one.head).heroBelong;
      army.at = _war.hall().homeOf(camp);
      army.updatedUntil = _war.time();
      // Out of the pool, so that no later step picks the same neighbour again. The iterator ends
      // here, so its values are read above.
      free.erase(nearest);
      own.neighbourArmies.push_back(army.key());
      _war.armies().edit(army.key()) = army;
      drafted.push_back(std::move(army));
    }
  }
  draftGuards(drafted, middle);
}

/// The first guard is for seats that a camp holds, the others are for free seats by their level.
void SeatNeighbours::draftGuards(const std::vector<CampWarArmy>& drafted, double middle) {
  // The highest level of a seat.
  constexpr int kHighest = 5;
  std::vector<CampWarArmy>& guards = _war.changeWeek().guards;
  guards.clear();
  const double weak = rules()["Usher"].at(0).number(), strong = rules()["Usher"].at(1).number();
  for (int level = 0; level <= kHighest && !drafted.empty(); ++level) {
    // Levels 1 to 5 rise evenly. With 0.6 and 1.4 in "Usher", level 1 gets 0.6, level 3 gets 0.6 +
    // 0.8 * 2 / 4 = 1.0, and level 5 gets 1.4. One army can be the model for several levels.
    const double share = level ? weak + (strong - weak) * (level - 1) / (kHighest - 1) : rules()["Coat"].number();
    const CampWarArmy& like = *nearestTo(drafted, share * middle, [](const CampWarArmy& one) { return one.combat; });
    CampWarArmy& guard = guards.emplace_back();
    guard.rid = like.rid;
    guard.hero = like.hero;
    guard.combat = like.combat;
    guard.number = 0;
  }
}

// --- marches of neighbours

void SeatNeighbours::marchOut() {
  GeneralRandom& random = _server.world().random();
  SeatWeek& week = _war.changeWeek();
  // In milliseconds since 05:00.
  const std::int64_t morning = (week.nextMarch - week.monday) % kDay;
  const std::int64_t begins = this->begins();
  // Judged by the planned time of the round and not by the clock, so a round that runs late still
  // counts as its own.
  const bool goals = (morning - begins) % (kGoalHours * kHour) == 0;
  std::vector<int> camps;
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp)
    camps.insert(camps.begin() + random.random(0, static_cast<int>(camps.size())), camp);
  if (morning == begins) giveToTechs();
  for (const int camp : camps) {
    const SeatCamp& own = _war.camp(camp);
    const SeatHall& hall = _war.hall();
    const bool lost = own.goal < 0 || hall.way(week.owners, camp, hall.homeOf(camp), own.goal).empty();
    // Comes before the draw below, which takes the camp's goal into account. A chosen goal stays
    // even when no way leads to it.
    if (!own.isGoalChosen && (goals || lost)) _war.changeCamp(camp).goal = drawSeat(camp);
    if (const int to = drawSeat(camp); to >= 0) sendNeighbour(camp, to);
  }
  // Done ones stay for an hour because follow() still counts them towards its limit.
  std::erase_if(week.follows, [&](const SeatWeek::Follow& one) { return one.done && one.time < _war.time() - kHour; });
  week.nextMarch = nextMarchAfter(week.nextMarch);
}

int SeatNeighbours::drawSeat(int camp) const {
  const SeatHall& hall = _war.hall();
  const SeatWeek& week = _war.week();
  const std::vector<bool> own = hall.connected(week.owners, camp);
  const int leader = _war.byPoints().front(), goal = _war.camp(camp).goal;
  const std::vector<int> rings =
      _war.nextBell() - _war.time() <= kGoalHours * kHour ? _war.nextBellPlaces() : std::vector<int>();
  int drawn = -1;
  double all = 0;
  for (int place = 0; place < static_cast<int>(hall.seats().size()); ++place) {
    const SeatHall::Seat& seat = hall.seat(place);
    if (seat.home || week.owner(place) == camp ||
        std::ranges::none_of(seat.next, [&](int next) { return own[static_cast<std::size_t>(next)]; }))
      continue;
    const bool wanted = goal == place || std::ranges::find(rings, place) != rings.end();
    const double tickets = seatTickets(rules(), seat.level, week.owner(place) == leader, wanted);
    // The sum must include this seat before the roll. With 3 tickets and then 1, the second seat
    // replaces the first with a chance of 1 / 4, which leaves the first 3 / 4.
    all += tickets;
    // Each seat replaces the one drawn before with the chance of its share of all tickets so far. So in the end each
    // had the chance of its share of all tickets.
    if (_server.world().random().rand() * all < tickets) drawn = place;
  }
  return drawn;
}

/// Sends a free neighbour to a seat, or to the nearest one that can be taken if that one can't. `lots` neighbours are
/// drawn, and the strongest of them goes. Returns the role id; "" for nobody.
std::string SeatNeighbours::sendNeighbour(int camp, int to, int lots) {
  const SeatHall& hall = _war.hall();
  const SeatWeek& week = _war.week();
  const int home = hall.homeOf(camp);
  std::vector<int> goals{to};
  // The list grows while it is walked, hence the index. It ends up ordered by steps from `to`,
  // with each seat once, so the first match below is the nearest.
  for (std::size_t i = 0; i < goals.size(); ++i)
    for (const int next : hall.seat(goals[i]).next)
      if (std::ranges::find(goals, next) == goals.end()) goals.push_back(next);
  const auto goal = std::ranges::find_if(goals, [&](int place) {
    return !hall.seat(place).home && week.owner(place) != camp && !hall.way(week.owners, camp, home, place).empty();
  });
  if (goal == goals.end()) return {};
  const double least = _war.rules()["MarchLeastHP"].number();
  std::vector<CampWarArmy> free;
  for (const std::string& key : _war.camp(camp).neighbourArmies) {
    // A copy, so that healing it for the check leaves the stored army as it is.
    CampWarArmy army = *_war.armies().find(key);
    _war.heal(army);
    if (army.state == CampWarTeamState::kHome && army.health() >= least) free.push_back(army);
  }
  if (free.empty()) return {};
  const CampWarArmy* best = nullptr;
  for (; lots > 0; --lots) {
    // The draw counts from 1, hence the - 1. The same army can come up again, so three lots may
    // compare fewer than three armies.
    const int lot = _server.world().random().random(static_cast<int>(free.size())) - 1;
    const CampWarArmy& drawn = free[static_cast<std::size_t>(lot)];
    if (!best || _war.strength(drawn) > _war.strength(*best)) best = &drawn;
  }
  _war.depart(_war.armies().edit(best->key()), *goal);
  return best->rid;
}

std::int64_t SeatNeighbours::whenFollows(int number) const {
  const std::int64_t wait = number * rules()["FollowMinutes"].integer() * kMinute, time = _war.time() + wait;
  const std::int64_t day = (time - _war.week().monday) % kDay;
  if (day >= begins() && day < ends()) return time;
  // `time - day` is the start of that game day, so this is the next start of marches plus the same
  // wait. If marches start at hour 2, a follower who waits 10 minutes and would leave at hour 1
  // leaves at 2:10. So followers stay spread out after a night, too.
  return time + (day < begins() ? begins() : begins() + kDay) - day + wait;
}

bool SeatNeighbours::stillFollow() const { return whenFollows(1) < _war.week().monday + 7 * kDay; }

void SeatNeighbours::follow(const CampWarArmy& army) {
  SeatWeek& week = _war.changeWeek();
  for (int i = 1; i <= rules()["Follow"].integer(); ++i) {
    // Counts plans still ahead as well as those of the last hour, and does so anew for each
    // follower: with a limit of 4 and 3 on the list, one is added and the next refused.
    const auto lately = std::ranges::count_if(week.follows, [&](const SeatWeek::Follow& one) {
      return one.camp == army.camp && one.time > _war.time() - kHour;
    });
    if (lately >= rules()["FollowLimit"].integer()) return;
    week.follows.push_back({whenFollows(i), army.camp, army.to, army.rid});
  }
}

std::string SeatNeighbours::sendFollower(const SeatWeek::Follow& follow) {
  return sendNeighbour(follow.camp, follow.to, kFollowers);
}

// --- gifts to techs

void SeatNeighbours::giveToTechs() {
  for (int number = 1; number <= SeatHall::kCamps; ++number) {
    const SeatCamp& camp = _war.camp(number);
    CampWarMember nobody;
    nobody.camp = number;
    std::int64_t left = rules()["Gift"].integer() * rules()["Company"].integer();
    while (left > 0) {
      // Read anew in each round, since the gift before may have changed levels and what can be
      // unlocked.
      const CampWarTechnology techs = _war.techs(nobody);
      std::string chosen = techs.isTechPointCanUnlock(camp.recommended) ? camp.recommended : std::string();
      // Without a usable recommendation the tech with the lowest level is taken, and the first
      // listed on a tie.
      if (chosen.empty())
        for (const Value& line : techs.getGroupTechPointIdList())
          for (const Value& id : line.items())
            if (techs.isTechPointCanUnlock(id.text()) &&
                (chosen.empty() || techs.getLevel(id.text()) < techs.getLevel(chosen)))
              chosen = id.text();
      if (chosen.empty()) break;
      // At most what the tech still lacks: with 500 left, a price of 300 and 100 already paid, 200
      // go in and 300 remain for the next round.
      const std::int64_t given = std::min(left, techs.getPrice(chosen) - techs.getExp(chosen));
      // A gift of nothing would leave `left` as it is, and the loop would not end.
      if (given <= 0) break;
      left -= given;
      _war.giveToTech(number, chosen, given);
    }
  }
}

}  // namespace qel
