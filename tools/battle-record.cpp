// Prints a fingerprint of the records of a hundred battles. Builds of every compiler and setting must print the same.
#include <cstdio>

#include "battle/Teams.h"
#include "common/Json.h"

using namespace qel;

int main() {
  std::uint64_t fingerprint = 14695981039346656037u;
  for (int seed = 0; seed < 100; ++seed) {
    BattleSetup setup = seed % 3 == 0 ? battleOf() : seed % 3 == 1 ? battleOfHeroes() : battleInWaves();
    if (seed % 5 == 0) {
      setup.mode = "TurnBased";
      setup.playerA.ai.kind = setup.playerB.ai.kind = AIKind::Turns;
    }
    BattleSimulator battle(setup, {seed, seed});
    battle.run();
    for (const char letter : writeJson(battle.records().dumpRecords()))
      fingerprint = (fingerprint ^ static_cast<unsigned char>(letter)) * 1099511628211u;
  }
  std::printf("%016llx\n", static_cast<unsigned long long>(fingerprint));
}
