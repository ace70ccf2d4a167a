#pragma once

#include "engine/Node.h"

namespace qel {

/// Stars of coloured paper behind something that shines: a reward, a new hero. Layouts call it "burst".
class Burst : public Node {
 public:
  explicit Burst(Size size = {960, 470});

  /// Grows out of the middle and turns a little.
  void unfold();
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;
};

}  // namespace qel
