#pragma once

#include <string>

#include "story/StageNode.h"

namespace qel {

/// The icon of an item or a currency.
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
