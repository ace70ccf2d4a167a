#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/ConfigReader.h"

namespace qel {

/// The kinds of skill slot. Each is also the field of "HeroBase" with the skills of that kind.
struct SkillSlotType {
  static constexpr std::string_view kNormal = "NormalSkill";
  static constexpr std::string_view kUnique = "UniqueSkill";
  static constexpr std::string_view kSkill = "Skill";
  static constexpr std::string_view kPassive = "PassiveSkill";
  static constexpr std::string_view kSoul = "SoulSkill";
  static constexpr std::string_view kStarSkill = "StarSkill";
};

/// Which slots there are of each kind: the same for every hero.
class SkillSlots {
 public:
  explicit SkillSlots(ConfigReader& config) : _slots(config.constant("Hero_SkillSlot")) {}

  /// The data may hold one id or a list.
  std::vector<std::string> ofKind(std::string_view kind) const {
    const Value& found = _slots[kind];
    if (found.isText()) return {found.text()};
    std::vector<std::string> ids;
    for (const Value& id : found.items()) ids.push_back(id.text());
    return ids;
  }
  std::string firstOfKind(std::string_view kind) const {
    const std::vector<std::string> ids = ofKind(kind);
    return ids.empty() ? std::string() : ids.front();
  }
  /// The kind of the slot, a SkillSlotType; "" for an unknown slot.
  std::string kindOf(std::string_view slotId) const {
    for (const auto& [kind, found] : _slots.members())
      for (const std::string& id : ofKind(kind))
        if (id == slotId) return std::string(kind);
    return {};
  }

 private:
  const Value& _slots;
};

}  // namespace qel
