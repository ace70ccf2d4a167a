#pragma once

#include <vector>

#include "engine/Node.h"

namespace qel {

/// A string that hangs through some points of the node, or the dots of the way that somebody walks there.
class PaperString : public Node {
 public:
  explicit PaperString(Color paper = Color::hex(0xE0A670));
  /// The points count from the lower left corner of the node.
  void setPoints(std::vector<Vec2> points) { _points = std::move(points); }
  /// How far the string hangs down in the middle between two points.
  void setSag(float sag) { _sag = sag; }
  void setDotted(bool dotted) { _dotted = dotted; }

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  /// The points of setPoints(), with more between them where the string sags.
  std::vector<Vec2> curve() const;
  void drawDots(Renderer& renderer, const Transform& world, const Look& look) const;

  Color _paper;
  std::vector<Vec2> _points;
  float _sag = 0;
  bool _dotted = false;
};

}  // namespace qel
