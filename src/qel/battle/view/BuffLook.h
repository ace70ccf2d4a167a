#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "qel/battle/view/BattleRoleModel.h"

namespace qel {

/// How a buff shows on the fighter that has it.
struct BuffLook {
  /// What flies about the puppet meanwhile.
  enum class Papers : std::uint8_t { None, Stars, Ice, Embers, Violet, Drops, Shreds };
  // Of the art data.
  std::string icon;
  // When it begins
  const char* sound;
  // Lower ones matter more.
  int rank;
  bool harmful = false;
  Papers papers = Papers::None;
};
/// Of a buff's display name. Its picture is "Buff_" and that name; where nobody drew one, all favours look alike, and
/// all harm.
const BuffLook& lookOfBuff(std::string_view display);

/// The signs that a fighter shows, the most important first, alike ones as one.
struct BuffSign {
  BuffLook look;
  std::string display;
  int count = 1;
  // Milliseconds; 0 until something happens.
  double left = 0;
  // Of its time
  double share = 1;
};
std::vector<BuffSign> buffSigns(const BattleRoleModel& role, double time);

}  // namespace qel
