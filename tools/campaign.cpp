// Sends newcomers through the campaign and shows where they get stuck, and what it takes to go on.
//
//   tool-campaign [--players 10] [--until M01P08] [--grow always]
//
// Others spend what they have only when they were "beaten", or "never".
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <map>

#include "config/Strings.h"
#include "support/Newcomer.h"

using namespace qel;

int main(int argc, char** argv) {
  int players = 10;
  std::string until = "M01P08";
  Newcomer::Habit habit = Newcomer::Habit::Always;
  for (int i = 1; i + 1 < argc; i += 2) {
    if (!std::strcmp(argv[i], "--players")) players = std::atoi(argv[i + 1]);
    if (!std::strcmp(argv[i], "--until")) until = argv[i + 1];
    if (!std::strcmp(argv[i], "--grow") && !std::strcmp(argv[i + 1], "beaten")) habit = Newcomer::Habit::Beaten;
    if (!std::strcmp(argv[i], "--grow") && !std::strcmp(argv[i + 1], "never")) habit = Newcomer::Habit::Never;
  }

  struct Tally {
    int fights = 0, atOnce = 0, through = 0, stars = 0;
    double seconds = 0, combat = 0, level = 0, stamina = 0;
  };
  ManualClock clock;
  ConfigReader config;
  const Strings strings;
  std::map<std::string, Tally> points;
  for (int seed = 1; seed <= players; ++seed) {
    Newcomer newcomer(clock, config, strings, seed, habit);
    for (const char* map : {"M01", "M02"})
      for (const Value& point : config.getRecordById("StageMap", map)["SubPoint"].items()) {
        if (point.text() > until) continue;
        Tally& tally = points[point.text()];
        const Newcomer::Way way = newcomer.win(point.text());
        tally.fights += way.fights;
        tally.seconds += way.seconds;
        if (!way.through) break;
        ++tally.through;
        tally.atOnce += way.fights == 1;
        tally.stars += way.stars;
        tally.combat += way.combat;
        tally.level += newcomer.level();
        tally.stamina += newcomer.spentStamina();
      }
  }
  std::printf("%-8s %7s %7s %7s %7s %7s %9s %6s %8s\n", "point", "through", "at once", "fights", "seconds", "stars",
              "combat", "level", "stamina");
  for (const auto& [id, tally] : points) {
    const double n = std::max(1, tally.through);
    std::printf("%-8s %6.0f%% %6.0f%% %7.1f %7.0f %7.1f %4.0f/%-4.0f %6.1f %8.0f\n", id.c_str(),
                100.0 * tally.through / players, 100.0 * tally.atOnce / players, tally.fights / n,
                tally.seconds / std::max(1, tally.fights), tally.stars / n, tally.combat / n,
                config.getRecordById("StagePoint", id)["CombatValue"].number(), tally.level / n, tally.stamina / n);
  }
}
