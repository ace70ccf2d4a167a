#pragma once

#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

namespace qel {

/// The skills that the player's heroes have got for achievements. They only work on the Moth Map.
class MythDpSkills {
 public:
  explicit MythDpSkills(World& world) : _effect(world, AttrSystemName::kMythDp) {
    constexpr std::string_view kPart = "mythData.dpSkills";
    _connection = world.get<PlayerSync>().onChange(kPart, [this, &world, kPart](const Value&) {
      std::vector<EffectLevel> skills;
      for (const auto& [id, level] : world.get<PlayerSync>().part(kPart).members())
        skills.push_back({std::string(id), level.asInt()});
      _effect.refreshEffectBySkillIds(skills);
    });
  }

 private:
  SkillEffect _effect;
  Connection _connection;
};

}  // namespace qel
