#pragma once

#include <cstdint>

#include "common/Fields.h"

/// A fight against the computer, the same for every mode: how it begins, what the player's device has seen, and what
/// the server has, which fights it again from the reported inputs and believes nothing else.
namespace qel::protocol {

/// {playerData: the player's side, logicSeed, dataSeed}, and what a mode adds. The server keeps it as it went out, and
/// both build the battle from it, so it stays the same document all the way.
using BegunFight = Value;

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
