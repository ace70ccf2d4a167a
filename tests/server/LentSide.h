#pragma once

#include <initializer_list>
#include <string>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/ladder/model/LentHeroes.h"

namespace qel {

/// The cards with which sides in tests fight, and the computer's rules for them.
inline const Value& lentHand(World& world) { return world.config().requireRecordById("RTPKGrade", "5")["Hand"]; }

/// One side of a live fight, with heroes that are lent to both players.
inline Value lentSide(World& world, const std::string& rid, std::initializer_list<const char*> heroes) {
  Value waves = Value::map();
  for (const std::string id : heroes) waves.set(std::to_string(waves.size() + 1), "RTPK_" + id);
  return LentHeroes(world).side(Value::map({{"rid", rid}, {"nickname", rid}}), waves, lentHand(world), 0);
}

}  // namespace qel
