#include "qel/battle/view/BuffLook.h"

#include <algorithm>
#include <map>

#include "engine/art/Icons.h"

namespace qel {

namespace {

/// How a buff with this display name shows. The icon is empty if the usual one is right.
BuffLook listedLookOf(std::string_view display) {
  using Particles = BuffLook::Particles;
  static const std::map<std::string_view, BuffLook> kLooks{
      {"Daze", {"", "stun", 0, true, Particles::Stars}},
      {"Freeze", {"", "freeze", 0, true, Particles::Ice}},
      {"Silence", {"", "hush", 1, true}},
      {"Numb", {"", "stiff", 1, true}},
      {"Burn", {"", "burn", 2, true, Particles::Embers}},
      {"Fire_Yellow", {"burn", "burn", 4, true, Particles::Embers}},
      {"Fire_Purple", {"burn", "burn", 4, true, Particles::Violet}},
      {"Boom_Purple", {"burn", "burn_big", 4, true, Particles::Violet}},
      {"Poison", {"", "soggy", 2, true, Particles::Drops}},
      {"Blood", {"", "torn", 2, true, Particles::Shreds}},
      {"Vasmors", {"", "debuff", 3, true}},
      {"Shield", {"", "shield", 1}},
      {"DamageImmunity", {"", "shield", 0}},
      {"NeverDie", {"", "revive", 1}},
      {"Taunt", {"", "buff", 1}},
      {"Absorption", {"", "heal", 3}},
      {"RPUp", {"", "buff", 3}},
      {"RPDown", {"", "debuff", 3, true}},
      {"DoubleOverLord", {"Buff_OverLord", "buff", 4}},
      {"TripleOverLord", {"Buff_OverLord", "buff", 4}},
      {"Dispel", {"buff", "wipe", 5}},
      {"Retribution", {"", "burn", 2, true}},
      {"RagingFire", {"", "burn", 2, true, Particles::Embers}},
      {"CursedFire", {"", "burn", 3, true, Particles::Violet}},
      {"Maim", {"", "debuff", 3, true}},
      {"Melt", {"", "debuff", 3, true}},
      {"PemiroaInjured", {"", "debuff", 3, true}},
      {"AddDamage", {"", "debuff", 4, true}},
      {"Senwa", {"", "debuff", 5, true}},
      {"Tovra", {"", "debuff", 5, true}},
  };
  if (const auto found = kLooks.find(display); found != kLooks.end()) return found->second;
  const bool down = display.find("Down") != std::string_view::npos;
  return down ? BuffLook{"", "debuff", 3, true} : BuffLook{"", "buff", 4};
}

/// Whether a buff no longer does what its sign says. Shields and extra lives may be used up long before the buff ends.
bool isSpent(const BattleRoleModel& role, std::string_view display) {
  return (display == "Shield" && role.shield <= 0) || (display == "NeverDie" && role.extraLives <= 0);
}

}  // namespace

const BuffLook& lookOfBuff(std::string_view display) {
  // Kept, because the look is asked for every fighter in every frame.
  static std::map<std::string, BuffLook, std::less<>> known;
  if (const auto found = known.find(display); found != known.end()) return found->second;
  BuffLook look = listedLookOf(display);
  const std::string own = "Buff_" + std::string(display);
  if (look.icon.empty()) look.icon = art::hasIcon(own) ? own : look.harmful ? "debuff" : "buff";
  return known.emplace(display, std::move(look)).first->second;
}

std::vector<BuffSign> buffSigns(const BattleRoleModel& role, double time) {
  std::vector<BuffSign> signs;
  for (const BattleRoleModel::Buff& buff : role.buffs()) {
    double end = role.endOf(buff);
    // Skills write "for good" as a very long time. Silence ends with a turn, mostly long before its time is over.
    if (end - buff.begins > rules::kLongestBattle / 2 || buff.group == "SILENCE") end = 0;
    const double left = end > 0 ? std::max(0.0, end - time) : 0;
    const double share = end > buff.begins ? left / (end - buff.begins) : 1;
    for (const std::string& display : buff.displays) {
      if (isSpent(role, display)) continue;
      const BuffLook& look = lookOfBuff(display);
      const auto same = std::ranges::find_if(signs, [&](const BuffSign& sign) { return sign.look.icon == look.icon; });
      if (same == signs.end()) {
        signs.push_back({look, display, 1, left, share});
      } else {
        ++same->count;
        if (left > same->left) {
          same->left = left;
          same->share = share;
        }
      }
    }
  }
  // A buff may give several extra lives, and stays when they are used up.
  for (BuffSign& sign : signs)
    if (sign.display == "NeverDie") sign.count = static_cast<int>(role.extraLives);
  std::ranges::stable_sort(signs, [](const BuffSign& a, const BuffSign& b) { return a.look.rank < b.look.rank; });
  return signs;
}

}  // namespace qel
