#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Node.h"

namespace qel {

/// The way the picture moves.
enum class LoopDir { kLeft = 1, kRight, kUp, kDown };

/// Copies of one picture that pass through a window without end: a road, clouds, falling leaves. Idle until play().
class LoopWidget : public Node {
 public:
  struct Config {
    // Of the window through which the copies pass.
    Size size;
    // Pixels from one copy to the next.
    float interval = 0;
    LoopDir loopDir = LoopDir::kLeft;
    // Lower left corner of one copy; the others go on from it both ways.
    Vec2 startPos;
    std::string res;
    // Design pixels a second.
    float speed = 0;
  };
  explicit LoopWidget(const Config& config);

  void play() { _playing = true, needUpdates(true); }
  void stop() { _playing = false, needUpdates(false); }
  /// Goes the other way from here on.
  void reverse();

  void update(float seconds) override;
  bool showsChildrenAt(Vec2 point) const override { return hits(point); }
  void drawTree(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  void placeCopies();
  Config _config;
  // Pixels that the copies have moved, less than an interval; positive to the right and up.
  float _moved = 0;
  bool _playing = false;
};

}  // namespace qel
