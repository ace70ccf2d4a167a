// The neighbours who fight for each camp: companies of like strength, whatever the town's age.
#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "server/features/campwar/SeatWar.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

namespace {

constexpr std::int64_t kMinute = 60'000, kHour = 60 * kMinute, kDay = 24 * kHour;
constexpr std::int64_t kGoalHours = 2;
constexpr double kLots = 3;

double middleOf(std::vector<double> numbers) {
  if (numbers.empty()) return 0;
  const auto middle = numbers.begin() + static_cast<std::ptrdiff_t>(numbers.size() / 2);
  std::nth_element(numbers.begin(), middle, numbers.end());
  return *middle;
}

}  // namespace

void SeatWar::draft(SeatWeek& week) {
  const Value& paper = _server.world().config().constant("GB_Paper");
  const int company = static_cast<int>(paper["Company"].integer());
  std::vector<double> people;
  int marched[SeatHall::kCamps + 1] = {};
  for (const auto& [rid, member] : week.members) {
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
  week.middle = middleOf(people.empty() ? everybody : people);

  std::erase_if(week.armies, [](const auto& one) { return Neighbours::isNeighbour(one.second.rid); });
  const int fullest = *std::max_element(std::begin(marched), std::end(marched));
  const double low = paper["Ladder"].at(0).number(), high = paper["Ladder"].at(1).number();
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp) {
    const double keener = std::clamp((fullest - marched[camp] - 1) * paper["Keener"].number(), 0.0,
                                     paper["KeenerLimit"].number());
    auto& free = camps[camp];
    for (int step = 0; step < company && !free.empty(); ++step) {
      const double want = week.middle * (low + (high - low) * step / std::max(1, company - 1) + keener);
      const auto nearest = std::min_element(free.begin(), free.end(), [want](const auto& a, const auto& b) {
        return std::abs(a.first - want) < std::abs(b.first - want);
      });
      const Resident one = _town.resident(_town.roleId(nearest->second));
      CampWarArmy army;
      army.rid = one.roleId, army.name = one.name, army.camp = camp, army.combat = nearest->first;
      army.hero = _server.world().config().getDataByNameIdAndKey("PlayerHead", one.head, "HeroBelong").text();
      army.at = hall(week).homeOf(camp);
      army.rested = week.time;
      free.erase(nearest);
      const std::string key = army.key();
      week.armies.emplace(key, std::move(army));
    }
  }
}

/// Each camp sends somebody, in an order that favours nobody.
void SeatWar::marchOut(SeatWeek& week) {
  const Value& paper = _server.world().config().constant("GB_Paper");
  GeneralRandom& random = _server.world().random();
  const std::int64_t morning = (week.slot - week.monday) % kDay;  // since 05:00
  const std::int64_t begins = sinceMorning(paper["Begin"]);
  const std::int64_t ends = sinceMorning(paper["End"]);
  const bool goals = (morning - begins) % (kGoalHours * kHour) == 0;
  std::vector<int> camps;
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp)
    camps.insert(camps.begin() + random.random(0, static_cast<int>(camps.size())), camp);
  if (morning == begins) give(week);
  for (const int camp : camps) {
    SeatCamp& own = week.camp(camp);
    const bool lost = own.goal < 0 || hall(week).way(week.owners, camp, hall(week).homeOf(camp), own.goal).empty();
    if (!own.named && (goals || lost)) own.goal = choose(week, camp, 1);
    if (const int to = choose(week, camp, kLots); to >= 0) send(week, camp, to);
  }
  std::erase_if(week.follows, [&](const SeatWeek::Follow& one) { return one.done && one.time < week.time - kHour; });
  const std::int64_t next = morning + paper["Minutes"].integer() * kMinute;
  week.slot += next < ends ? next - morning : kDay - morning + begins;
}

/// The best foreign seat that can be reached, or -1.
int SeatWar::choose(SeatWeek& week, int camp, double lots) {
  const SeatHall& hall = this->hall(week);
  const std::vector<bool> own = hall.connected(week.owners, camp);
  const int leader = byPoints(week).front();
  std::vector<int> rings;
  if (bell(week) - week.time <= kGoalHours * kHour) {
    ConfigReader& config = _server.world().config();
    const int bells = static_cast<int>(config.constant("GB_Events").size());
    const std::string id =
        "Event_Event_D" + std::to_string(week.rung / bells + 1) + "_" + std::to_string(week.rung % bells + 1);
    for (const Value& point : config.getDataByNameIdAndKey("GBCEvent", id, "Param")["point"].items())
      rings.push_back(hall.placeOf(1000 * (point.at(0).integer() - 1) + point.at(1).integer() - 1));
  }
  int best = -1;
  double most = 0;
  for (int place = 0; place < static_cast<int>(hall.seats().size()); ++place) {
    const SeatHall::Seat& seat = hall.seat(place);
    if (seat.home || week.owner(place) == camp ||
        std::none_of(seat.next.begin(), seat.next.end(), [&](int next) { return own[static_cast<std::size_t>(next)]; }))
      continue;
    const Value& paper = _server.world().config().constant("GB_Paper");
    double worth = seat.level + lots * _server.world().random().rand();
    if (week.owner(place) == leader) worth += paper["Leader"].number();
    if (week.camp(camp).goal == place || std::find(rings.begin(), rings.end(), place) != rings.end()) worth += 2;
    if (worth > most) most = worth, best = place;
  }
  return best;
}

/// Somebody who is free goes there, or to a seat beside it when there is no way any more.
void SeatWar::send(SeatWeek& week, int camp, int to) {
  const SeatHall& hall = this->hall(week);
  const int home = hall.homeOf(camp);
  std::vector<int> goals{to};
  for (const int next : hall.seat(to).next) goals.push_back(next);
  const auto goal = std::find_if(goals.begin(), goals.end(), [&](int place) {
    return !hall.seat(place).home && week.owner(place) != camp && !hall.way(week.owners, camp, home, place).empty();
  });
  if (goal == goals.end()) return;
  const double least = rules()["MarchLeastHP"].number();
  std::vector<CampWarArmy*> free;
  for (auto& [key, army] : week.armies)
    if (army.camp == camp && army.state == CampWarTeamState::kHome && Neighbours::isNeighbour(army.rid)) {
      rest(week, army);
      if (army.health() >= least) free.push_back(&army);
    }
  if (free.empty()) return;
  const int lot = _server.world().random().random(static_cast<int>(free.size())) - 1;
  depart(week, *free[static_cast<std::size_t>(lot)], *goal);
}

void SeatWar::follow(SeatWeek& week, const CampWarArmy& army) {
  const Value& paper = _server.world().config().constant("GB_Paper");
  const std::int64_t apart = paper["FollowMinutes"].integer() * kMinute;
  const std::int64_t begins = sinceMorning(paper["Begin"]);
  const std::int64_t ends = sinceMorning(paper["End"]);
  for (int i = 1; i <= paper["Follow"].integer(); ++i) {
    const auto lately = std::count_if(week.follows.begin(), week.follows.end(), [&](const SeatWeek::Follow& one) {
      return one.camp == army.camp && one.time > week.time - kHour;
    });
    if (lately >= paper["FollowLimit"].integer()) return;
    std::int64_t time = week.time + i * apart;
    if (const std::int64_t day = (time - week.monday) % kDay; day < begins || day >= ends)  // nobody marches at night
      time += (day < begins ? begins : begins + kDay) - day + i * apart;
    week.follows.push_back({time, army.camp, army.to});
  }
}

/// What the neighbours give to their camp's inventions each day.
void SeatWar::give(SeatWeek& week) {
  const Value& paper = _server.world().config().constant("GB_Paper");
  for (int number = 1; number <= SeatHall::kCamps; ++number) {
    SeatCamp& camp = week.camp(number);
    CampWarMember nobody;
    nobody.camp = number;
    std::int64_t left = paper["Gift"].integer() * paper["Company"].integer();
    while (left > 0) {
      const CampWarTechnology techs = this->techs(week, nobody);
      std::string chosen = techs.isTechPointCanUnlock(camp.recommended) ? camp.recommended : std::string();
      for (const Value& line : techs.getGroupTechPointIdList())
        for (const Value& id : line.items())
          if (chosen != camp.recommended || chosen.empty())
            if (techs.isTechPointCanUnlock(id.text()) &&
                (chosen.empty() || techs.getLevel(id.text()) < techs.getLevel(chosen)))
              chosen = id.text();
      if (chosen.empty()) return;
      CampWarTechnology::Shared& tech = camp.techs[chosen];
      const std::int64_t given = std::min(left, techs.getPrice(chosen) - tech.exp);
      left -= given;
      tech.exp += given;
      if (tech.exp >= techs.getPrice(chosen)) ++tech.level, tech.exp = 0;
      if (given <= 0) return;
    }
  }
}

}  // namespace qel
