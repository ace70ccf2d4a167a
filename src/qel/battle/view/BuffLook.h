#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "qel/battle/view/BattleRoleModel.h"

namespace qel {

/// How a buff shows on the fighter that has it.
struct BuffLook {
  /// What flies about the figure while the buff lasts.
  enum class Particles : std::uint8_t { None, Stars, Ice, Embers, Violet, Drops, Shreds };
  // The name of an icon in the art data.
  std::string icon;
  // Played when the buff begins.
  const char* sound;
  // Buffs with lower ranks are shown first.
  int rank;
  bool harmful = false;
  Particles particles = Particles::None;
};
/// The icon of a display name is "Buff_" and that name. If there is no such icon, the buff has the common icon of
/// harmful buffs or that of helpful buffs.
const BuffLook& lookOfBuff(std::string_view display);

/// A sign for a fighter's buff. Buffs with the same icon share one sign.
struct BuffSign {
  BuffLook look;
  std::string display;
  int count = 1;
  // Milliseconds that are left; 0 if the buff has no time limit.
  double left = 0;
  // The share of the buff's time that is left.
  double share = 1;
};
/// The signs that a fighter shows, the most important first.
std::vector<BuffSign> buffSigns(const BattleRoleModel& role, double time);

}  // namespace qel
