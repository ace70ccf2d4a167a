#pragma once

#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

namespace qel {

/// What finds on the Moth Map have taught the player's heroes: it helps them there.
class MythDpSkills {
 public:
  explicit MythDpSkills(World& world) : _effect(world, AttrSystemName::kMythDp) {
    _connection = world.get<PlayerSync>().onChange("mythData.dpSkills", [this](const Value& skills) {
      for (const auto& [id, level] : skills.members()) _skills.push_back({std::string(id), level.asInt()});
      _effect.refreshEffectBySkillIds(_skills);
    });
  }

 private:
  SkillEffect _effect;
  std::vector<EffectLevel> _skills;
  Connection _connection;
};

}  // namespace qel
