#pragma once

#include <string_view>

#include "common/Value.h"

namespace qel {

class World;

inline constexpr std::string_view kRuxMode1V1 = "1V1", kRuxMode3V3 = "3V3";
/// The constant that says how much a difference in combat power favours the stronger side: see CombatGap.
inline constexpr std::string_view kRuxPunish = "RUX_PowPunish";

/// The settings of a Top Billing fight for duelBattle. In the mode 3V3 three heroes come one after the other.
Value makeRuxConfig(World& world, std::string_view mode);

}  // namespace qel
