#pragma once

#include <string_view>

#include "common/Value.h"

namespace qel {

class World;

inline constexpr std::string_view kRuxMode1V1 = "1V1", kRuxMode3V3 = "3V3";
/// How little a difference in strength adds to itself: see CombatGap.
inline constexpr std::string_view kRuxPunish = "RUX_PowPunish";

/// What duelBattle has to know of a fight of Top Billing. In the last rounds three heroes come one after the other.
Value makeRuxConfig(World& world, std::string_view mode);

}  // namespace qel
