#pragma once

#include "engine/Node.h"

namespace qel {

/// Lines that rush past behind the fighter who plays a unique skill. As large as the screen.
class SpeedLines : public Node {
 public:
  SpeedLines();
  /// `side` is where the skill hits: 1 to the right, -1 to the left. With 0 seconds the lines stay until stop().
  void start(Color color, float side, float seconds = 0);
  void stop();

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  Color _color;
  float _side = 1;
  float _time = 0;
  // Seconds until the lines go; 0 if they wait for stop().
  float _left = 0;
};

}  // namespace qel
