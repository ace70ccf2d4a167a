#pragma once

#include "engine/Node.h"

namespace qel {

/// The grain of the paper, over everything; stands in front of the whole stage.
class Grain : public Node {
 public:
  Grain() { setTouchable(false); }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;
};

}  // namespace qel
