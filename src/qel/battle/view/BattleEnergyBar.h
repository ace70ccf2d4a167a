#pragma once

#include "engine/Node.h"

namespace qel {

class Bar;
class Label;

/// The energy of the player: a lantern that holds the whole points, and the row of papers below it. While it gathers it
/// glows and sparks rise in it; while it stands still it is calm. It never asks the battle; whoever knows tells it what
/// there is.
class BattleEnergyBar : public Node {
 public:
  BattleEnergyBar();
  /// Points, with their fractions.
  void show(double points, double capacity);
  /// Lights up from nothing to what there is, point after point.
  void addInitAnim() { _opened = 0; }
  /// Something that costs so much was tapped in vain.
  void refuse();

  static constexpr Size kSize{108, 132};

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  Label* _points;
  Bar* _steps;
  int _whole = -1;
  float _fraction = 0;
  double _last = 0;
  // Seconds since it last grew; those of the sparks.
  float _still = 1, _sparks = 0;
  // From 0, calm, to 1.
  float _gathers = 0;
  // After a new point.
  float _flash = 0;
  // Points that the opening shows by now.
  double _opened = 1e9;
};

}  // namespace qel
