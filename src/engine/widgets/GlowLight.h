#pragma once

#include "engine/Node.h"

namespace qel {

/// A soft round light, as large as the node, behind what the player should look at.
class GlowLight : public Node {
 public:
  explicit GlowLight(Color light = Color::hex(0xFFB55A, 170));

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  Color _light;
};

}  // namespace qel
