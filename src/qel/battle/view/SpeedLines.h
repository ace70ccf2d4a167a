#pragma once

#include "engine/Node.h"

namespace qel {

/// Strips of paper that rush past behind whoever has the stage alone: the air of a unique skill. As large as the
/// screen.
class SpeedLines : public Node {
 public:
  SpeedLines();
  /// `side` is where the skill strikes: 1 to the right, -1 to the left. They go after so many seconds, or with stop().
  void start(Color color, float side, float seconds = 0);
  void stop();

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  Color _color;
  float _side = 1;
  float _time = 0;
  // Seconds; 0 until somebody stops them.
  float _left = 0;
};

}  // namespace qel
