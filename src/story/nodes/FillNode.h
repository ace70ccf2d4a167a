#pragma once

#include "engine/Node.h"

namespace qel {

/// One colour over its whole size.
class FillNode : public Node {
 public:
  explicit FillNode(Color color) { setColor(color), setTouchable(false); }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
};

}  // namespace qel
