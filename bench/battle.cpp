// Measures how much faster than real time battles are simulated, and whether memory grows: six heroes against six, the
// computer on both sides, with records.
//
//   bench-battle [battles] [passive skills a fighter] [the beginning of the skills' names, such as "SoulSkill_"]
#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <ctime>

#include "battle/Teams.h"
#include "qel/battle/core/skill/SkillIndex.h"

using namespace qel;

namespace {

/// Gives each fighter `count` passive skills whose names begin with `family`. All of these skills come in turn.
void addPassives(BattleSetup& setup, int count, std::string_view family) {
  std::vector<std::string> passives;
  for (const auto& [name, definition] : SkillIndex::instance().all())
    if (!definition.entry("") && name.starts_with(family)) passives.push_back(name);
  if (passives.empty()) return;
  std::size_t next = 0;
  for (PlayerSetup* player : {&setup.playerA, &setup.playerB})
    for (WaveMember& member : player->waves.front().formation)
      for (int i = 0; i < count; ++i) {
        const std::string& name = passives[next++ % passives.size()];
        member.fighter.skills.push_back({name, name, SkillKind::Passive, 1, 0, {}});
      }
}

}  // namespace

int main(int argc, char** argv) {
  const int battles = std::max(argc > 1 ? std::atoi(argv[1]) : 200, 1);
  BattleSetup setup = battleOfHeroes();
  addPassives(setup, argc > 2 ? std::atoi(argv[2]) : 0, argc > 3 ? argv[3] : "");
  double played = 0;
  std::size_t events = 0;
  std::size_t before = 0;
  // The processor time of this program, so that other programs don't count.
  const std::clock_t start = std::clock();
  for (int i = 0; i < battles; ++i) {
    // Memory counts from here on, because everything that is created only once exists by now.
    if (i == battles / 10) before = mallinfo2().uordblks;
    BattleSimulator battle(setup, {i, i});
    battle.run();
    played += battle.frame() / 30.0;
    for (const Timeline& line : battle.records().timelines()) events += line.events.size();
  }
  const double took = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
  std::printf("%d battles of %.1f s and %zu events each, %.2f ms a battle: %.0f times faster than they play\n", battles,
              played / battles, events / battles, took / battles * 1000, played / took);
  const long grown = static_cast<long>(mallinfo2().uordblks) - static_cast<long>(before);
  std::printf("memory in use grew by %ld bytes over the last %d battles\n", grown, battles - battles / 10);
}
