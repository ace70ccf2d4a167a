#pragma once

#include "engine/Node.h"

namespace qel {

/// Strips of paper that rush past behind whoever has the stage alone: the air of a unique skill. As large as the
/// screen.
class SpeedLines : public Node {
 public:
  SpeedLines();
  /// `side` is where the skill strikes: 1 to the right, -1 to the left.
  void start(Color color, float side);
  void stop();

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  Color _color;
  float _side = 1;
  float _time = 0;
};

}  // namespace qel
