#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "qel/gameplay/campwar/model/CampWarTechnology.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

namespace qel {

/// What inventions give the player's heroes, in the Seat War and nowhere else. Whoever learns of a new level says so
/// here, on client and server alike; all attributes follow.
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
  // Heroes are worked out anew only when it changes.
  std::vector<AttrEffect> _given;
};

}  // namespace qel
