// How much faster than it plays a battle is simulated, and what it leaves in memory: six against six, the computer on
// both sides, records on.
//
//   bench-battle [battles] [passives a fighter]
#include <malloc.h>

#include <cstdio>
#include <ctime>

#include "battle/Teams.h"
#include "qel/battle/core/skill/SkillIndex.h"

using namespace qel;

namespace {

/// Everybody gets so many of the skills that Shadows bring along, each time the next ones.
void addPassives(PlayerSetup& player, int count) {
  constexpr std::string_view kOfShadows = "SoulSkill_";
  const auto& all = SkillIndex::instance().all();
  auto next = all.lower_bound(kOfShadows);
  for (WaveMember& member : player.waves.front().formation)
    for (int i = 0; i < count; ++i, ++next) {
      if (!next->first.starts_with(kOfShadows)) next = all.lower_bound(kOfShadows);
      member.fighter.skills.push_back({next->first, next->first, SkillKind::Passive, 1, 0, {}});
    }
}

}  // namespace

int main(int argc, char** argv) {
  const int battles = argc > 1 ? std::atoi(argv[1]) : 200;
  BattleSetup setup = battleOfHeroes();
  for (PlayerSetup* player : {&setup.playerA, &setup.playerB}) addPassives(*player, argc > 2 ? std::atoi(argv[2]) : 0);
  double played = 0;
  std::size_t events = 0;
  std::size_t before = 0;
  const std::clock_t start = std::clock();  // of this program, whatever else the machine does
  for (int i = 0; i < battles; ++i) {
    if (i == battles / 10) before = mallinfo2().uordblks;  // by then, everything that is made once is there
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
