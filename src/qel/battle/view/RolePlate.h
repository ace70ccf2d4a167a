#pragma once

#include <vector>

#include "engine/Node.h"
#include "engine/Picture.h"

namespace qel {

class PaperBrush;

/// What hangs above a fighter's hat: health, flair, and what is on it. Lost health stays pale for a moment, so that a
/// blow can be seen. Stands with its foot on its position.
class RolePlate : public Node {
 public:
  struct State {
    Picture icon;
    // Share of its time that is still to come.
    float left = 1;
    int count = 1;
    bool operator==(const State& o) const {
      return icon.texture == o.icon.texture && icon.area == o.icon.area && left == o.left && count == o.count;
    }
  };

  /// States stand at the outer end: left of the plate for fighters on the left.
  explicit RolePlate(bool left);

  /// Shares from 0 to 1; a shield counts as a share of full health.
  void show(float health, float flair, float shield);
  void showStates(std::vector<State> states) { _states = std::move(states); }
  void setTarget(bool target) { _target = target; }
  /// With all its states.
  Rect area() const;

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  void drawHealth(PaperBrush& brush) const;
  void drawArrow(Renderer& renderer, const Transform& world, const Look& look) const;

  bool _left;
  bool _target = false;
  float _health = 1, _flair = 0, _shield = 0;
  // Follows the health
  float _pale = 1;
  // Before it does
  float _wait = 0;
  // Of a full flair.
  float _glow = 0;
  std::vector<State> _states;
};

}  // namespace qel
