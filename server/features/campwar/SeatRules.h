#pragma once

#include <cstdint>

#include "common/Value.h"

namespace qel {

// The formulas of the Seat War. They need nothing but numbers from its tables.

// In milliseconds.
inline constexpr std::int64_t kHour = 3'600'000, kDay = 24 * kHour;

/// How many tickets a foreign seat has when neighbours draw lots where to march: the better the seat, the more.
/// `wanted` is the camp's goal, or a seat whose bell rings soon. `rules` is "GB_Paper".
double seatTickets(const Value& rules, int level, bool heldByLeader, bool wanted);

/// How strong one of a camp's neighbours should be, as a share of the median real player's combat. `step` is the
/// neighbour's number from 0, the weakest first; `missing`, how many more real players the fullest camp has. `rules` is
/// "GB_Paper".
double neighbourStrength(const Value& rules, int step, int missing);

/// The factor on the attributes of a camp's heroes: 1, or more with few seats. `rules` is "GroupAttr" of the map.
double attributeFactorFor(const Value& rules, int seats);

/// The share of health that a victor keeps in a fight that is only calculated. `rules` is "GB_Rules".
double keptAfterWin(const Value& rules, double victor, double loser);

/// How many crystals (IR_CrystalStone) a player gets for so many goods that are left of a season. `rules` is
/// "GB_SeasonChange".
std::int64_t crystalsFor(const Value& rules, std::int64_t left);

}  // namespace qel
