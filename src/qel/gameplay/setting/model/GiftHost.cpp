#include "qel/gameplay/setting/model/GiftHost.h"

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

namespace {
const Value& stages(World& world) { return world.config().constant("CDKeyProtrait")["words"]; }
}  // namespace

std::string GiftHost::poke() {
  ++_pokes;
  const Value& next = stages(_world).at(_stage + 1);
  if (!next.isNull() && _pokes >= next["time"].integer()) ++_stage;
  return remark();
}

std::string GiftHost::remark() const {
  const Value& words = stages(_world).at(_stage)["desc"];
  if (words.empty()) return {};
  return words.at(static_cast<std::size_t>(_world.random().random(static_cast<int>(words.size())) - 1)).text();
}

}  // namespace qel
