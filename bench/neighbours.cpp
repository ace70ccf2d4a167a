// Measures how much time the server's neighbours (players whom the server simulates) take, and how strong they are
// compared with a person who plays half an hour a day.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "protocol/Frame.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "server/core/LocalServer.h"
#include "server/neighbours/Contest.h"
#include "server/neighbours/Neighbours.h"

using namespace qel;

namespace {

// Times a single call, unlike a best of many, so callers divide by their own counts.
double millis(const std::function<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// One point of the person's progress. The entries of kPerson must be in rising order of days,
// since main() only moves its clock forward and playArena() interpolates between neighbouring
// entries.
struct Day {
  int day, level;
  double combat;
};
// The day, level and power of a person who plays half an hour a day.
constexpr Day kPerson[] = {{1, 10, 950},    {3, 19, 2500},   {7, 25, 7400},   {14, 31, 11400},
                           {30, 39, 19300}, {60, 48, 31200}, {90, 54, 43800}, {120, 59, 55700}};

/// Lets neighbours fight, and prints how often the stronger one wins beside what Neighbours::chance() says.
void fight(LocalServer& server, const Value& arena) {
  const Neighbours& town = server.game().get<Neighbours>();
  constexpr double kSteps[] = {1.05, 1.1, 1.17, 1.25, 1.38};
  // Pairs of combat and role id, so that sorting orders them by combat and a binary search can
  // find a rival of a given strength.
  std::vector<std::pair<double, std::string>> order;
  for (int number = 1; number <= Neighbours::kPerTown; ++number)
    order.emplace_back(town.combat(town.roleId(number)), town.roleId(number));
  std::ranges::sort(order);
  double took = 0;
  int fights = 0;
  for (const double step : kSteps) {
    int won = 0, fought = 0;
    // Leaves out the hundred weakest and takes every third of the others, until 300 fights have
    // taken place.
    for (std::size_t i = 100; i < order.size() && fought < 300; i += 3) {
      const auto rival = std::lower_bound(order.begin(), order.end(), std::pair(order[i].first * step, std::string()));
      // Accepts a rival at most 1% above the wanted strength. For a combat of 1000 and a step of
      // 1.25, that is 1250 to 1262.5.
      if (rival == order.end() || rival->first > order[i].first * step * 1.01) continue;
      const Value a = town.team(rival->second, "ARENA", "BM_ArenaSeason_1"),
                  b = town.team(order[i].second, "ARENA", "BM_ArenaSeason_1");
      // The attacker has an advantage, so each side attacks every second time.
      const bool first = fought % 2 == 0;
      took += millis([&] {
        // The seeds change with each fight but are the same in every run. Setting up the battle is
        // part of the measured time.
        BattleSimulator battle(
            duelBattle(server.game().world(), arena, first ? a : b, first ? b : a, "Arena_PowPunish"),
            {static_cast<std::int64_t>(i), fought});
        // `a` is the stronger one. It is side A if `first`, so a win of side A counts for it then;
        // otherwise each other result does.
        won += (battle.run().result == kBattleSideA) == first;
      });
      ++fought;
    }
    fights += fought;
    // The division by at least 1 covers a step for which no pair was found.
    std::printf("stronger by %2.0f%%: %d of 100 fights won, reckoned %.0f\n", step * 100 - 100,
                won * 100 / std::max(fought, 1), 100 * Neighbours::chance(step, 1));
  }
  std::printf("a fight: %.2f ms\n", took / fights);
}

/// Prints which place in the arena the person reaches with five fights a day.
void playArena(ConfigReader& config, const Strings& strings, const Value& arena) {
  // `place` is indexed by the day and sums over all towns; the averages are taken when printing.
  double place[121] = {}, won = 0, fought = 0, attacked = 0, hour = 0;
  constexpr int kTowns = 10;
  for (int seed = 1; seed <= kTowns; ++seed) {
    // Each town has its own clock and server, so every seed starts from the first day.
    ManualClock clock;
    LocalServer server(clock, config, strings, {.seed = static_cast<std::uint64_t>(seed)});
    server.game().request("1_1", kRequestPlayerInfo);
    Contest contest(server.game(), {.id = "bench",
                                    .function = "Arena",
                                    .teamType = "ARENA",
                                    .battle = arena,
                                    .onAttacked = [&](PlayerData&, const ContestFight&) { ++attacked; }});
    GeneralRandom random(static_cast<std::uint64_t>(seed));
    PlayerData& person = *server.game().player("1_1");
    for (int day = 1; day <= 60; ++day) {
      clock.advance(86400);
      double combat = 0;
      // Interpolates between two entries: day 5 lies halfway from 2500 on day 3 to 7400 on day 7,
      // which gives 4950. A day that ends one stretch and begins the next gets the same value from
      // both.
      for (std::size_t i = 1; i < std::size(kPerson); ++i)
        if (const Day& from = kPerson[i - 1], &to = kPerson[i]; day >= from.day && day <= to.day)
          combat = from.combat + (to.combat - from.combat) * (day - from.day) / (to.day - from.day);
      person.set("player.topHeroesCombat", combat);
      person.secret("neighbours.seen") = server.game().world().serverMillis();
      // The clock has moved a whole day, so this time covers a day of the contest. The last line
      // divides by 24 to get an hour.
      hour += millis([&] { contest.poll(std::chrono::hours(1)); });
      // The arena opens on the second day.
      if (day < 2) continue;
      for (int tries = 0; tries < 5; ++tries) {
        // The strongest rival whom the person is likely to beat, else the weakest.
        const auto rivals = contest.rivals(person);
        const Neighbours& town = server.game().get<Neighbours>();
        // Starts with the last rival and walks to the front without stopping, so the likely win
        // nearest the front is kept. This relies on a list that is not empty and has the strongest
        // first.
        auto chosen = rivals.back();
        for (auto it = rivals.rbegin(); it != rivals.rend(); ++it)
          if (Neighbours::chance(combat, town.combat(it->roleId)) > 0.5) chosen = *it;
        ++fought;
        // The person's fights are drawn by chance, not simulated. A lost one changes nothing in
        // the contest; only a won one goes on to challenge().
        if (random.rand() >= Neighbours::chance(combat, town.combat(chosen.roleId))) continue;
        ++won;
        contest.challenge(person, chosen.roleId, Contest::Way::Sweep);
      }
      // Taken after the day's five tries.
      place[day] += contest.placeOf("1_1");
    }
  }
  for (const int day : {2, 7, 14, 30, 60}) std::printf("day %2d: place %.0f\n", day, place[day] / kTowns);
  std::printf("%.0f of 100 fights won, %.1f attacks a day, an hour of the contest %.3f ms\n", 100 * won / fought,
              attacked / kTowns / 60, hour / kTowns / 60 / 24);
}

}  // namespace

int main() {
  ManualClock clock;
  ConfigReader config;
  const Strings strings;
  LocalServer server(clock, config, strings, {.seed = 5});
  const Neighbours& town = server.game().get<Neighbours>();
  // Nothing may ask this town for a combat earlier, or the work of the first request would escape
  // the measurement.
  std::printf("the first morning: %.1f ms\n", millis([&] { town.combat("n1_1"); }));
  clock.advance(86400);
  // The same question after a day has passed, so the difference shows what the new day costs.
  std::printf("a day's strengths: %.2f ms\n", millis([&] { town.combat("n1_1"); }));
  const int teams = 200;
  const double took = millis([&] {
    for (int number = 1; number <= teams; ++number) town.team(town.roleId(number), "ARENA");
  });
  std::printf("a team: %.2f ms\n", took / teams);

  int today = 1;
  for (const Day& person : kPerson) {
    // Advances only by the days since the previous entry: from day 3 to day 7 it is four days.
    clock.advance(86400.0 * (person.day - today));
    today = person.day;
    int weaker = 0, like = 0, stronger = 0, peers = 0;
    // The power of all neighbours who are at the person's level.
    double peersCombat = 0;
    for (int number = 1; number <= Neighbours::kPerTown; ++number) {
      const double combat = town.combat(town.roleId(number));
      if (town.level(town.roleId(number)) == person.level) peersCombat += combat, ++peers;
      // Raises exactly one of three counters. Beside a person with 2500, a neighbour below 2250 is
      // weaker, one above 2750 stronger, and the rest are alike.
      ++(combat < person.combat * 0.9 ? weaker : combat > person.combat * 1.1 ? stronger : like);
    }
    // Without peers the ratio prints as 0, which avoids a division by zero.
    std::printf("day %3d: %3d weaker, %3d alike, %3d stronger; %d peers with %.2f of the combat\n", person.day, weaker,
                like, stronger, peers, peers ? peersCombat / peers / person.combat : 0);
  }

  Value arena = Value::map({{"StageBattleConfig", "SB_ArenaSeason_1"}, {"BattleMatrix", "BM_ArenaSeason_1"}});
  arena.set("AiRules", Value::list({"AI_PVP"}));
  // When time runs out, side B wins. In fight() that is the defender, so an attacker has to win in
  // time.
  arena.set("VictoryConditions", Value::list({Value::map({{"type", "TimeOut"}, {"winner", "SideB"}})}));
  fight(server, arena);
  playArena(config, strings, arena);
}
