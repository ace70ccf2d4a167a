#pragma once

#include <cstdint>

#include "common/Value.h"

namespace qel {

// The Seat War's arithmetic, which needs nobody and nothing but its tables.

// In milliseconds
inline constexpr std::int64_t kHour = 3'600'000, kDay = 24 * kHour;

/// How many tickets a foreign seat has when neighbours draw whither they march: every kind is fought for as often as it
/// is worth it. `wanted` is the camp's goal, or a seat whose bell rings soon. `rules` is "GB_Paper".
double seatTickets(const Value& rules, int level, bool heldByLeader, bool wanted);

/// The strength that is looked for at one step of a camp's company, as a share of the middle person's. `missing` is by
/// how many people the fullest camp is ahead. `rules` is "GB_Paper".
double companyStep(const Value& rules, int step, int missing);

/// By how much a camp with so few seats hits harder: 1 and more. `rules` is "GroupAttr" of the map.
double bannerFor(const Value& rules, int seats);

/// What a victor keeps of his health when a fight is only reckoned. `rules` is "GB_Rules".
double keptAfterWin(const Value& rules, double victor, double loser);

/// Glass for what a season has left. `rules` is "GB_SeasonChange".
std::int64_t glassFor(const Value& rules, std::int64_t left);

}  // namespace qel
