#pragma once

#include "engine/Node.h"

namespace qel {

/// Shows its other children only where its first one is, or, inverted, only where that one is not.
class Mask : public Node {
 public:
  explicit Mask(bool inverted = false) : _inverted(inverted) {}
  /// `shape` becomes the first child, which cuts all children that are added later.
  explicit Mask(std::unique_ptr<Node> shape, bool inverted = false) : _inverted(inverted) {
    add(std::move(shape), -1000);
  }

  void drawTree(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  bool _inverted;
};

}  // namespace qel
