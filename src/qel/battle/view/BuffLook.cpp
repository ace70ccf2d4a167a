#include "qel/battle/view/BuffLook.h"

#include <algorithm>
#include <map>

namespace qel {

BuffLook lookOfBuff(std::string_view display) {
  static const std::map<std::string_view, BuffLook> kLooks{
      {"Daze", {"stun", "stun", 0, true}},
      {"Freeze", {"freeze", "freeze", 0, true}},
      {"Silence", {"hush", "hush", 1, true}},
      {"Numb", {"lock", "stiff", 1, true}},
      {"Burn", {"burn", "burn", 2, true}},
      {"Fire_Yellow", {"burn", "burn", 4, true}},
      {"Fire_Purple", {"burn", "burn", 4, true}},
      {"Boom_Purple", {"burn", "burn_big", 4, true}},
      {"Poison", {"poison", "soggy", 2, true}},
      {"Blood", {"bleed", "torn", 2, true}},
      {"Vasmors", {"debuff", "debuff", 3, true}},
      {"Shield", {"shield", "shield", 1}},
      {"DamageImmunity", {"shield", "shield", 0}},
      {"NeverDie", {"encore", "revive", 1}},
      {"Taunt", {"guard", "buff", 1}},
      {"Absorption", {"heal", "heal", 3}},
      {"RPUp", {"rage", "buff", 3}},
      {"RPDown", {"debuff", "debuff", 3, true}},
      {"Dispel", {"buff", "wipe", 5}},
  };
  if (const auto found = kLooks.find(display); found != kLooks.end()) return found->second;
  const bool down = display.find("Down") != std::string_view::npos;
  return down ? BuffLook{"debuff", "debuff", 3, true} : BuffLook{"buff", "buff", 4};
}

std::vector<BuffSign> buffSigns(const BattleRoleModel& role, double time) {
  std::vector<BuffSign> signs;
  for (const BattleRoleModel::Buff& buff : role.buffs()) {
    const double end = role.endOf(buff);
    const double left = end > 0 ? std::max(0.0, end - time) : 0;
    const double share = end > buff.begins ? left / (end - buff.begins) : 1;
    for (const std::string& display : buff.displays) {
      const BuffLook look = lookOfBuff(display);
      const auto same = std::find_if(signs.begin(), signs.end(), [&](const BuffSign& sign) {
        return std::string_view(sign.look.icon) == look.icon;
      });
      if (same == signs.end()) {
        signs.push_back({look, display, 1, left, share});
      } else {
        ++same->count;
        if (left > same->left) same->left = left, same->share = share;
      }
    }
  }
  std::stable_sort(signs.begin(), signs.end(),
                   [](const BuffSign& a, const BuffSign& b) { return a.look.rank < b.look.rank; });
  return signs;
}

}  // namespace qel
