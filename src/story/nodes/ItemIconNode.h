#pragma once

#include <string>

#include "story/StageNode.h"

namespace qel {

/// Goods or a currency, as players know them.
class ItemIconNode : public StageNode {
 public:
  struct Config : StageNodeProps {
    std::string itemId;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("itemId", itemId);
    }
  };
  ItemIconNode(RootNode& scene, std::string id, const Config& config);
};

}  // namespace qel
