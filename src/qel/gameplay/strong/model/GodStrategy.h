#pragma once

#include <vector>

#include "common/Value.h"

namespace qel {

class World;

/// Articles with players' advice, pinned ones first: rows "GodGuide_1", "GodGuide_2" and so on.
class GodStrategy {
 public:
  explicit GodStrategy(World& world);
  const std::vector<const Value*>& getListGodGuide() const { return _articles; }

 private:
  std::vector<const Value*> _articles;
};

}  // namespace qel
