#pragma once

#include "engine/Node.h"

namespace qel {

/// A star of paper with its shadow and its lit edge.
struct PaperStar {
  int points;
  // The radii of the points and of the dents between them
  float outer, inner;
  // How far the star is turned, in points of the star: 0.5 puts a dent on top.
  float turn;
  Color top, bottom, edge;
  // The star's height as a share of its width.
  float squeeze = 1;
};
void paintStar(Renderer& renderer, const Transform& transform, const Look& look, Vec2 middle, const PaperStar& star);

/// Paper stars behind something to celebrate: a red one and a golden one, as large as the node.
class Burst : public Node {
 public:
  /// `festive` adds the red star. Without it the burst suits a single thing on its card.
  explicit Burst(bool festive = true) : _festive(festive) { setSize({240, 160}); }
  /// The colour of the star behind, in place of red.
  void setPaper(Color paper) { _paper = paper; }
  Color paper() const { return _paper; }

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  bool _festive;
  Color _paper = Color::hex(0xE0506A);
};

}  // namespace qel
