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
    Size size;           // of the window
    float interval = 0;  // from one copy to the next
    LoopDir loopDir = LoopDir::kLeft;
    Vec2 startPos;  // lower left corner of the first copy
    std::string res;
    float speed = 0;  // design pixels a second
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
  void place();
  Config _config;
  float _moved = 0;  // within one interval, right and up positive
  bool _playing = false;
};

}  // namespace qel
