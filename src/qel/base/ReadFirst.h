#pragma once

#include <utility>

#include "engine/Action.h"
#include "engine/Stage.h"

namespace qel {

/// Lies in a button that pays. Fingers that hammer on never get there, but a key has no other place to go: it presses
/// the button only when that was left alone for as long as it takes to read the price.
class ReadFirst : public Node {
 public:
  ReadFirst() { needUpdates(true); }
  void update(float seconds) override { _still = stage()->rests(*this) ? 0 : _still + seconds; }
  bool onKey(Key key) override {
    constexpr float kReading = 1.5f;
    if (key != Key::Enter || std::exchange(_still, 0) >= kReading) return false;
    if (!parent()->hasActions()) parent()->run(rock());
    return true;
  }

 private:
  // Seconds
  float _still = 0;
};

}  // namespace qel
