#pragma once

#include <vector>

#include "engine/Node.h"
#include "engine/Picture.h"

namespace qel {

class PaperBrush;

/// The plate above a fighter's head: health, rage and buffs. Lost health stays pale for a moment, so that a hit can be
/// seen. Its position is the middle of its lower edge.
class RolePlate : public Node {
 public:
  struct State {
    Picture icon;
    // The share of the buff's time that is left.
    float left = 1;
    int count = 1;
    bool operator==(const State& o) const {
      return icon.texture == o.icon.texture && icon.area == o.icon.area && left == o.left && count == o.count;
    }
  };

  /// The signs of buffs stand at the plate's outer end: on the left for fighters on the left.
  explicit RolePlate(bool left);

  /// Shares from 0 to 1; a shield counts as a share of full health.
  void show(float health, float rage, float shield);
  void showStates(std::vector<State> states) { _states = std::move(states); }
  void setTarget(bool target) { _target = target; }
  /// The plate with the signs of all buffs, in its parent's coordinates.
  Rect area() const;

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  void drawHealth(PaperBrush& brush) const;
  void drawArrow(Renderer& renderer, const Transform& world, const Look& look) const;

  bool _left;
  bool _target = false;
  float _health = 1, _rage = 0, _shield = 0;
  // The pale part of the health bar; it follows `_health`.
  float _pale = 1;
  // Seconds until `_pale` begins to fall.
  float _wait = 0;
  // Animation time of full rage and of the target's arrow, from 0 to 2π.
  float _glow = 0;
  std::vector<State> _states;
};

}  // namespace qel
