#pragma once

#include <cstdint>

#include "common/Fields.h"

/// The messages of a fight against the computer, the same for every mode. The server plays the fight again from the
/// inputs that the client reports, and trusts nothing else in the report.
namespace qel::protocol {

/// {playerData: the player's side, logicSeed, dataSeed}, and more in some modes. Server and client both build the
/// battle from this document, so neither changes it.
using BegunFight = Value;

struct FightReport {
  // The logicSeed of the fight that is reported. A report of the last fight, repeated because its answer was lost, gets
  // the same answer again.
  std::int64_t battle = 0;
  Value resultData;
  FIELDS(battle, resultData)
};

struct FightEnd {
  // kBattleSideA when the player has won.
  int result = 0;
  // The health that the opponents had at the end, and what they had at the beginning.
  double hp = 0, hpTotal = 0;
  FIELDS(result, hp, hpTotal)
};

}  // namespace qel::protocol
