#pragma once

#include <string_view>

#include "engine/Node.h"

namespace qel {

class Bar;
class Label;

/// The energy of the player: a lantern that holds the whole points, and the row of papers below it. It never asks the
/// battle; whoever knows tells it what there is.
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
  float _flash = 0;      // after a new point
  double _opened = 1e9;  // points that the opening shows by now
};

/// Where a tap would land: the bar of a running combo, with the marker that wanders over it.
class ComboProgressBar : public Node {
 public:
  ComboProgressBar();
  /// Milliseconds since the bar opened, of `length`; the node hides when it is over.
  void show(double elapsed, double length);
  void hide() { setVisible(false); }
  /// What the bar is for, above it; an empty text takes it away.
  void setHint(std::string_view text);

  static constexpr Size kSize{330, 20};

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  Label* _hint;
  double _elapsed = 0, _length = 1;
};

}  // namespace qel
