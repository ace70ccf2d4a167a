#pragma once

#include "engine/Node.h"

namespace qel {

/// Rays of light from the middle of the node over the whole screen, drawn behind a prize.
class Rays : public Node {
 public:
  Rays();
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;
};

}  // namespace qel
