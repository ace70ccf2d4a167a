#pragma once

#include "engine/Node.h"

namespace qel {

/// Lies over a button that comes up where a finger may still be tapping, and takes those taps: they were meant for what
/// stood there before. It goes as soon as none has come for a moment.
class HasteGuard : public Node {
 public:
  HasteGuard() { needUpdates(true); }
  /// Once more for the same button begins the moment anew.
  static void cover(Node& button);

  bool hits(Vec2 point) const override { return parent() && parent()->hits(point); }
  bool onTouch(const Touch& touch) override;
  void update(float seconds) override;
  std::unique_ptr<Node> clone() const override { return std::make_unique<Node>(); }

 private:
  // Seconds since the last tap.
  float _quiet = 0;
};

}  // namespace qel
