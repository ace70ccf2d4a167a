/*
 * Builds one artifact for each key of "ArtifactMain", sorts them by index and keeps them in step
 * with the player's data under "develop.artifacts".
 */
#include "qel/gameplay/artifact/model/ArtifactList.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

ArtifactList::ArtifactList(World& world) {
  for (const std::string& id : world.config().getKeysOfTable("ArtifactMain"))
    _artifacts.push_back(std::make_unique<Artifact>(world, id));
  std::ranges::stable_sort(_artifacts, [](const auto& a, const auto& b) { return a->getIndex() < b->getIndex(); });
  auto& player = world.get<PlayerSync>();
  // `changed` only tells which artifacts are concerned; their data is read from the whole part,
  // after a deletion too. The callbacks hold `this`, so the list must not move in memory.
  const auto refresh = [this, &player](const Value& changed) {
    const Value all = player.part("develop.artifacts");
    for (const auto& artifact : _artifacts)
      if (changed.contains(artifact->getId())) artifact->synchronize(all[artifact->getId()]);
  };
  _connections.push_back(player.onChange("develop.artifacts", refresh));
  _connections.push_back(player.onDelete("develop.artifacts", refresh));
}

Artifact* ArtifactList::getArtifactById(std::string_view id) const {
  const auto found = std::ranges::find_if(_artifacts, [&](const auto& artifact) { return artifact->getId() == id; });
  return found == _artifacts.end() ? nullptr : found->get();
}

}  // namespace qel
