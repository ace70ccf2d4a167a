// The neighbours who fight for each camp: companies of like strength, whatever the town's age.
#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "protocol/campwar.h"
#include "server/features/campwar/SeatWar.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::campwar;

namespace {

// Drafts a company of neighbours for each camp, marches them in slots through the day, and spends
// their daily gifts on techs. draft() must come first: it stores the armies and the camps' lists
// of keys from which send() later picks. marchOut() handles one slot: choose() rates the seats,
// send() finds a free army and a reachable seat, and the slot moves on. follow() only queues
// entries in the week, and give() pays through help(). All of them share the week, the camps and
// `_armies`.
constexpr std::int64_t kMinute = 60'000, kHour = 60 * kMinute, kDay = 24 * kHour;
// Serves twice: as the rhythm in which marchOut() renews goals, and as the time before the bell
// from which choose() favours marked seats.
constexpr std::int64_t kGoalHours = 2;
// Scale of the chance in choose() for ordinary marches. Goals are chosen with 1, so that level
// counts for more there.
constexpr double kLots = 3;

/// The one whose number comes nearest.
template <class List, class Number>
auto nearestTo(List& list, double wanted, Number number) {
  // Gives an iterator, which is end() for an empty list, so callers check for that before they
  // dereference it. The first of equals wins.
  return std::min_element(list.begin(), list.end(), [&](const auto& a, const auto& b) {
    return std::abs(number(a) - wanted) < std::abs(number(b) - wanted);
  });
}

// Takes a copy, because nth_element reorders it. An even count gives the upper middle: 10, 20, 30,
// 40 gives 30.
double middleOf(std::vector<double> numbers) {
  if (numbers.empty()) return 0;
  const auto middle = numbers.begin() + static_cast<std::ptrdiff_t>(numbers.size() / 2);
  std::nth_element(numbers.begin(), middle, numbers.end());
  return *middle;
}

}  // namespace

// Measures the town against the people who play: the middle of their combats sets the scale, and
// each camp gets the residents who come nearest to evenly spaced shares of it.
void SeatWar::draft() {
  const Value& paper = _server.world().config().constant("GB_Paper");
  const int company = static_cast<int>(paper["Company"].integer());
  std::vector<double> people;
  int marched[SeatHall::kCamps + 1] = {};
  // Last week's marchers count, and any of this week. They give both the scale and the number of
  // marchers by camp.
  for (const std::string& rid : _members.ids())
    if (const CampWarMember& member = *_members.find(rid); member.marched >= week().monday - 7 * kDay) {
      people.push_back(_town.combat(rid));
      ++marched[member.camp];
    }
  if (people.empty())  // whoever has a camp may come any day
    for (const auto& [rid, camp] : _server.readAll("player.groupId"))
      if (SeatHall::campOf(camp.view())) people.push_back(_town.combat(rid));

  std::vector<std::pair<double, int>> camps[SeatHall::kCamps + 1];
  std::vector<double> everybody;
  for (int number = 1; number <= Neighbours::kTown; ++number) {
    const double combat = _town.combat(_town.roleId(number));
    everybody.push_back(combat);
    camps[SeatHall::campOf(Neighbours::campOf(number))].emplace_back(combat, number);
  }
  // Without anyone in a camp, the town itself is the scale.
  const double middle = middleOf(people.empty() ? everybody : people);

  const int fullest = *std::max_element(std::begin(marched), std::end(marched));
  const double low = paper["Ladder"].at(0).number(), high = paper["Ladder"].at(1).number();
  std::vector<CampWarArmy> drafted;
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) {
    SeatCamp& own = changeCamp(camp);
    // The old armies go before new ones are stored, so that a key which comes up again doesn't
    // lose its fresh army.
    for (const std::string& old : std::exchange(own.company, {})) _armies.erase(old);
    // Camps with fewer marchers get stronger neighbours, but one fewer is forgiven: with 5 in the
    // fullest camp and 2 here, `Keener` counts 5 - 2 - 1 = 2 times.
    const double keener =
        std::clamp((fullest - marched[camp] - 1) * paper["Keener"].number(), 0.0, paper["KeenerLimit"].number());
    auto& free = camps[camp];
    for (int step = 0; step < company && !free.empty(); ++step) {
      // With a middle of 1000, a ladder from 0.8 to 1.2 and a company of 5, the steps want 800,
      // 900, 1000, 1100 and 1200. A keener of 0.1 adds 100 to each. max() avoids a division by
      // zero for a company of one.
      const double want = middle * (low + (high - low) * step / std::max(1, company - 1) + keener);
      const auto nearest = nearestTo(free, want, [](const auto& one) { return one.first; });
      const Resident one = _town.resident(_town.roleId(nearest->second));
      CampWarArmy army;
      army.rid = one.roleId, army.name = one.name, army.camp = camp, army.combat = nearest->first;
      army.hero = _server.world().config().getDataByNameIdAndKey("PlayerHead", one.head, "HeroBelong").text();
      army.at = hall().homeOf(camp);
      army.rested = _time;
      // Nobody is drafted twice. This invalidates `nearest`, so its values are read before.
      free.erase(nearest);
      own.company.push_back(army.key());
      _armies.edit(army.key()) = army;
      drafted.push_back(std::move(army));
    }
  }

  constexpr int kHighest = 5;  // level of a seat
  std::vector<CampWarArmy>& ushers = changeWeek().ushers;
  ushers.clear();
  const double weak = paper["Usher"].at(0).number(), strong = paper["Usher"].at(1).number();
  // The index in `ushers` is the level, and level 0 has a share of its own. From 0.5 to 1.3, level
  // 3 gets 0.5 + 0.8 * 2 / 4 = 0.9. One neighbour may serve for several levels, as nobody is
  // removed from `drafted`. Without a draft the list stays empty.
  for (int level = 0; level <= kHighest && !drafted.empty(); ++level) {
    const double share = level ? weak + (strong - weak) * (level - 1) / (kHighest - 1) : paper["Coat"].number();
    const CampWarArmy& like = *nearestTo(drafted, share * middle, [](const CampWarArmy& one) { return one.combat; });
    CampWarArmy& usher = ushers.emplace_back();
    usher.rid = like.rid, usher.hero = like.hero, usher.combat = like.combat;
    usher.number = 0;
  }
}

/// Each camp sends somebody, in an order that favours nobody.
void SeatWar::marchOut() {
  const Value& paper = _server.world().config().constant("GB_Paper");
  GeneralRandom& random = _server.world().random();
  SeatWeek& week = changeWeek();
  const std::int64_t morning = (week.slot - week.monday) % kDay;  // since 05:00
  const std::int64_t begins = sinceMorning(paper["Begin"]);
  const std::int64_t ends = sinceMorning(paper["End"]);
  // Counted from the first slot of the day: with slots of 30 minutes, every fourth one renews the
  // goals.
  const bool goals = (morning - begins) % (kGoalHours * kHour) == 0;
  std::vector<int> camps;
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp)
    camps.insert(camps.begin() + random.random(0, static_cast<int>(camps.size())), camp);
  // Happens once a day, and relies on the last slot of a day leading exactly to `begins`.
  if (morning == begins) give();
  for (const int camp : camps) {
    const SeatCamp& own = this->camp(camp);
    const bool lost = own.goal < 0 || hall().way(week.owners, camp, hall().homeOf(camp), own.goal).empty();
    // A goal that was named stays, even when no way leads there. The goal is renewed before the
    // next choose(), which gives it a bonus but may still pick another seat.
    if (!own.named && (goals || lost)) changeCamp(camp).goal = choose(camp, 1);
    if (const int to = choose(camp, kLots); to >= 0) send(camp, to);
  }
  // Followers of the last hour stay although they are done, because follow() counts them for its
  // limit.
  std::erase_if(week.follows, [&](const SeatWeek::Follow& one) { return one.done && one.time < _time - kHour; });
  const std::int64_t next = morning + paper["Minutes"].integer() * kMinute;
  // If marches run from hour 3 to 18, the slot at 17:30 moves on by 24 - 17.5 + 3 = 9.5 hours, to
  // hour 3 of the next day.
  week.slot += next < ends ? next - morning : kDay - morning + begins;
}

/// The best foreign seat that can be reached, or -1.
int SeatWar::choose(int camp, double lots) {
  const SeatHall& hall = this->hall();
  const SeatWeek& week = this->week();
  ConfigReader& config = _server.world().config();
  const double against = config.constant("GB_Paper")["Leader"].number();
  const std::vector<bool> own = hall.connected(week.owners, camp);
  const int leader = byPoints().front(), goal = this->camp(camp).goal;
  std::vector<int> rings;
  if (bell() - _time <= kGoalHours * kHour)
    rings = hall.marked(config.getDataByNameIdAndKey("GBCEvent", bellId(), "Param")["point"]);
  int best = -1;
  double most = 0;
  for (int place = 0; place < static_cast<int>(hall.seats().size()); ++place) {
    const SeatHall::Seat& seat = hall.seat(place);
    // A seat qualifies only if it borders on one that is connected to the camp.
    if (seat.home || week.owner(place) == camp ||
        std::none_of(seat.next.begin(), seat.next.end(), [&](int next) { return own[static_cast<std::size_t>(next)]; }))
      continue;
    // With 3 lots, a level 1 seat that draws 0.9 gets 3.7 and beats a level 3 seat that draws 0.1,
    // with 3.3. With 1 lot it loses, 1.9 to 3.1.
    double worth = seat.level + lots * _server.world().random().rand();
    // Has no effect for the leading camp itself, whose own seats are skipped above.
    if (week.owner(place) == leader) worth += against;
    // Worth two levels, and given once even if the seat is both goal and marked.
    if (goal == place || std::find(rings.begin(), rings.end(), place) != rings.end()) worth += 2;
    if (worth > most) most = worth, best = place;
  }
  return best;
}

/// Somebody who is free goes there, or to the nearest seat that can be had when that one can't: who it was, or "". Of
/// several lots the strongest one goes.
std::string SeatWar::send(int camp, int to, int lots) {
  const SeatHall& hall = this->hall();
  const SeatWeek& week = this->week();
  const int home = hall.homeOf(camp);
  // Spreads out from `to` step by step, so the first match below is the nearest. The list grows
  // during the loop, hence the index.
  std::vector<int> goals{to};
  for (std::size_t i = 0; i < goals.size(); ++i)
    for (const int next : hall.seat(goals[i]).next)
      if (std::find(goals.begin(), goals.end(), next) == goals.end()) goals.push_back(next);
  const auto goal = std::find_if(goals.begin(), goals.end(), [&](int place) {
    return !hall.seat(place).home && week.owner(place) != camp && !hall.way(week.owners, camp, home, place).empty();
  });
  if (goal == goals.end()) return {};
  const double least = rules()["MarchLeastHP"].number();
  std::vector<CampWarArmy> free;
  for (const std::string& key : this->camp(camp).company) {
    // A copy, so that looking at an army's present health doesn't change the stored one.
    CampWarArmy army = *_armies.find(key);
    heal(army);
    if (army.state == CampWarTeamState::kHome && army.health() >= least) free.push_back(army);
  }
  if (free.empty()) return {};
  const CampWarArmy* best = nullptr;
  // The same army may be drawn twice. `lots` must be at least 1, or `best` stays null. random()
  // counts from 1 here.
  for (; lots > 0; --lots) {
    const int lot = _server.world().random().random(static_cast<int>(free.size())) - 1;
    const CampWarArmy& drawn = free[static_cast<std::size_t>(lot)];
    if (!best || strength(drawn) > strength(*best)) best = &drawn;
  }
  depart(_armies.edit(best->key()), *goal);
  return best->rid;
}

// Queues companions for an army that marches, spaced by `FollowMinutes`. Nobody departs here.
void SeatWar::follow(const CampWarArmy& army) {
  const Value& paper = _server.world().config().constant("GB_Paper");
  const std::int64_t apart = paper["FollowMinutes"].integer() * kMinute;
  const std::int64_t begins = sinceMorning(paper["Begin"]);
  const std::int64_t ends = sinceMorning(paper["End"]);
  SeatWeek& week = changeWeek();
  for (int i = 1; i <= paper["Follow"].integer(); ++i) {
    // Includes entries that are still to come and those added by this very loop, so the limit may
    // let the first follower in and stop the second.
    const auto lately = std::count_if(week.follows.begin(), week.follows.end(), [&](const SeatWeek::Follow& one) {
      return one.camp == army.camp && one.time > _time - kHour;
    });
    if (lately >= paper["FollowLimit"].integer()) return;
    std::int64_t time = _time + i * apart;
    // Keeps the spacing after the break: if marches end at hour 18 and begin at 3, followers due
    // at 18:05 and 18:15, ten minutes apart, come at 3:10 and 3:20.
    if (const std::int64_t day = (time - week.monday) % kDay; day < begins || day >= ends)  // nobody marches at night
      time += (day < begins ? begins : begins + kDay) - day + i * apart;
    week.follows.push_back({time, army.camp, army.to, army.rid});
  }
}

/// What the neighbours give to their camp's inventions each day.
void SeatWar::give() {
  const Value& paper = _server.world().config().constant("GB_Paper");
  for (int number = 1; number <= SeatHall::kCamps; ++number) {
    const SeatCamp& camp = this->camp(number);
    CampWarMember nobody;
    nobody.camp = number;
    std::int64_t left = paper["Gift"].integer() * paper["Company"].integer();
    while (left > 0) {
      // Read anew in each round, because help() changes levels and progress.
      const CampWarTechnology techs = this->techs(nobody);
      // The recommended tech comes first. Otherwise it is the one with the lowest level that can
      // be unlocked, and the first in the list among equals.
      std::string chosen = techs.isTechPointCanUnlock(camp.recommended) ? camp.recommended : std::string();
      if (chosen.empty())
        for (const Value& line : techs.getGroupTechPointIdList())
          for (const Value& id : line.items())
            if (techs.isTechPointCanUnlock(id.text()) &&
                (chosen.empty() || techs.getLevel(id.text()) < techs.getLevel(chosen)))
              chosen = id.text();
      if (chosen.empty()) break;
      // Never more than the next level needs: with 500 left, a price of 300 and 100 paid, 200 go
      // in and 300 remain for the next round.
      const std::int64_t given = std::min(left, techs.getPrice(chosen) - techs.getExp(chosen));
      // Without this, a tech that takes nothing would keep the loop running forever.
      if (given <= 0) break;
      left -= given;
      help(number, chosen, given);
    }
  }
}

// Raises the tech by one level at most, and progress starts again from 0: 250 of 300 plus 100
// gives a level and no remainder. The camp's players who have the hall open hear of it, and the
// caller gets the same value.
Value SeatWar::help(int camp, const std::string& tech, std::int64_t amount) {
  CampWarMember nobody;
  nobody.camp = camp;
  // The price of the present level, so it is read before the progress changes.
  const std::int64_t price = techs(nobody).getPrice(tech);
  CampWarTechnology::Shared& now = changeCamp(camp).techs[tech];
  now.exp += amount;
  if (now.exp >= price) ++now.level, now.exp = 0;
  const Value told = Value::map({{"id", tech}, {"level", now.level}, {"exp", now.exp}});
  tell(kGroupTechLevelUp, told, camp);
  return told;
}

}  // namespace qel
