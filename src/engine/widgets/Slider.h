#pragma once

#include "engine/Node.h"

namespace qel {

/// A knob on a track, moved by finger, wheel or code.
class Slider : public Node {
 public:
  Slider();

  /// Sets the place of the knob, from 0 to 100. moved() signals only what the player does, not this.
  void setPercent(float percent);
  float percent() const { return _percent; }
  Signal<float>& moved() { return _moved; }
  /// A disabled slider stands still and looks grey.
  void setEnabled(bool enabled) { _enabled = enabled; }
  bool enabled() const { return _enabled; }
  /// Lets the knob stop only at so many even steps; 0 lets it stop anywhere.
  void setSteps(int steps) { _steps = steps; }

  bool onTouch(const Touch& touch) override;
  bool onWheel(Vec2 steps) override;
  bool hits(Vec2 point) const override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  void moveTo(float percent);
  float _percent = 0;
  int _steps = 0;
  bool _enabled = true;
  bool _held = false;
  Signal<float> _moved;
};

}  // namespace qel
