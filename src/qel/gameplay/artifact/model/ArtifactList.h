#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/artifact/model/Artifact.h"

namespace qel {

/// All artifacts that there are, in their order, owned or not.
class ArtifactList {
 public:
  explicit ArtifactList(World& world);

  const std::vector<std::unique_ptr<Artifact>>& getList() const { return _artifacts; }
  /// Null for an unknown id.
  Artifact* getArtifactById(std::string_view id) const;

 private:
  std::vector<std::unique_ptr<Artifact>> _artifacts;
  std::vector<Connection> _connections;
};

}  // namespace qel
