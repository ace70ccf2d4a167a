#pragma once

#include <string>
#include <string_view>

namespace qel {

class Strings;

/// Explains the battle effects that a skill's text names, one line each: "Dizzy: can't play"; and what a school is. The
/// chapter of the Guide Book about them opens long after the first skill names one.
std::string explainBattleEffects(const Strings& strings, std::string_view skillText);

}  // namespace qel
