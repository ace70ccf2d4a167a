#pragma once

#include "engine/Node.h"

namespace qel {

/// Rays of light from its middle, as far as its size reaches: behind a prize.
class Rays : public Node {
 public:
  Rays();
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;
};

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
