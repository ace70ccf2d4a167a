#pragma once

#include "engine/Node.h"

namespace qel {

class Bar;
class Label;

/// Shows the player's energy: a lantern with the number of whole points, and a bar below it. The lantern glows while
/// energy grows. It knows no battle; its owner calls show().
class BattleEnergyBar : public Node {
 public:
  BattleEnergyBar();
  /// Energy in points; the fraction shows how near the next point is.
  void show(double points, double capacity);
  /// Opening animation: counts from 0 up to the current energy.
  void addInitAnim() { _opened = 0; }
  /// Shakes the number, because the player has tapped something that costs more energy than there is.
  void refuse();

  static constexpr Size kSize{108, 132};

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  Label* _points;
  // The bar below the lantern, with a step for each tenth of the capacity.
  Bar* _steps;
  // The whole points on the screen, -1 before the first show(), and how near the next point is, from 0 to 1.
  int _whole = -1;
  float _fraction = 0;
  // The energy of the last show().
  double _last = 0;
  // Seconds since the energy last grew, and the animation time of the sparks.
  float _still = 1, _sparks = 0;
  // How much the lantern glows because energy grows, from 0 to 1.
  float _gathers = 0;
  // Brightness after a new point, falling from 1 to 0.
  float _flash = 0;
  // Points that the opening animation has reached; more than anybody has when it is over.
  double _opened = 1e9;
};

}  // namespace qel
