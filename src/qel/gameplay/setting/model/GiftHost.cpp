/*
 * Picks a random line from the current stage of a config constant, and moves on a stage once
 * enough pokes were counted.
 */
#include "qel/gameplay/setting/model/GiftHost.h"

#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

namespace {
const Value& stages(World& world) { return world.config().constant("CDKeyProtrait")["words"]; }
}  // namespace

std::string GiftHost::poke() {
  ++_pokes;
  const Value& next = stages(_world).at(_stage + 1);
  // Pokes are counted in total, not per stage: with a "time" of 5, the fifth poke already answers
  // from the new stage.
  if (!next.isNull() && _pokes >= next["time"].integer()) ++_stage;
  return remark();
}

std::string GiftHost::remark() const {
  const Value& words = stages(_world).at(_stage)["desc"];
  if (words.empty()) return {};
  return oneOf(_world.random(), words).text();
}

}  // namespace qel
