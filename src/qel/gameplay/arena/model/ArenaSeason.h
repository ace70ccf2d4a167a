#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

class World;

/// A season of an arena: players fight until `rests`, then nobody fights until `ends`, when the next season begins.
/// Times are server seconds.
struct ArenaSeason {
  // Counts the seasons of an arena from 1.
  int number = 0;
  // The season's row in the arena's table.
  std::string id;
  std::int64_t begins = 0, rests = 0, ends = 0;
  FIELDS(number, id, begins, rests, ends)
};

/// In which season `now` falls. The first one, a row of `table`, began with the game day of `opened`; each lasts its
/// "Duration" and rests for its "RestDuration", both in days, and leads to its "NextSeason".
ArenaSeason arenaSeasonAt(World& world, std::string_view table, std::string_view first, std::int64_t opened,
                          std::int64_t now);

/// The reward for a place, a row of "Reward"; "" for none. `rows` are ids of rows of "RankReward", whose `Rank` is
/// {first place, last place}.
std::string rankRewardOf(World& world, const Value& rows, int rank);

}  // namespace qel
