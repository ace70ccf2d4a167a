#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "qel/gameplay/campwar/model/CampWarTechnology.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

namespace qel {

/// What techs give the player's heroes, in the Seat War alone. After a tech has changed its level, client and server
/// call refreshEffect, and the heroes' attributes follow.
class CampWarEffectManager {
 public:
  explicit CampWarEffectManager(World& world) : _effect(world, AttrSystemName::kCampWar) {}

  void refreshEffect(const CampWarTechnology& techs) {
    std::vector<AttrEffect> effects = techs.createEffectData();
    const auto alike = [](const AttrEffect& a, const AttrEffect& b) {
      return a.attrType == b.attrType && a.attrNum == b.attrNum;
    };
    if (std::equal(effects.begin(), effects.end(), _given.begin(), _given.end(), alike)) return;
    _given = effects;
    _effect.createEffect(std::move(effects));
  }

 private:
  SkillEffect _effect;
  // The present effects. Attributes are computed anew only when these change.
  std::vector<AttrEffect> _given;
};

}  // namespace qel
