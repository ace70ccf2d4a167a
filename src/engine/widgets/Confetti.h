#pragma once

#include "engine/Node.h"

namespace qel {

/// Cut paper that keeps falling over its area.
class Confetti : public Node {
 public:
  explicit Confetti(int pieces = 26);
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  int _pieces;
  float _time = 0;
};

}  // namespace qel
