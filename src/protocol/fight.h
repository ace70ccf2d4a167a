#pragma once

#include <cstdint>

#include "common/Fields.h"

/// How a fight against the computer ends, the same for every mode: what the player's device has seen, and what the
/// server has, which fights it again from the reported inputs and believes nothing else.
namespace qel::protocol {

struct FightReport {
  // The fight's logicSeed. A result counts for its own fight alone, and whoever missed the last one's answer hears it
  // again.
  std::int64_t battle = 0;
  Value resultData;
  FIELDS(battle, resultData)
};

struct FightEnd {
  // kBattleSideA when the player has won.
  int result = 0;
  // What the opponents had left.
  double hp = 0, hpTotal = 0;
  FIELDS(result, hp, hpTotal)
};

}  // namespace qel::protocol
