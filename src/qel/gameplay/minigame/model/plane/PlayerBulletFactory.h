#pragma once

#include <vector>

#include "qel/gameplay/minigame/model/plane/MiniPlanePoint.h"

namespace qel {

/// When the flyer's guns fire, each by its own intervals. They stay where they are: it only points at them.
class PlayerBulletFactory {
 public:
  explicit PlayerBulletFactory(const std::vector<PlaneGun>& guns);
  /// Other guns begin anew.
  void setGuns(const std::vector<PlaneGun>& guns);
  /// Those that fire in this step.
  std::vector<const PlaneGun*> fire(double seconds);

 private:
  struct Timer {
    const PlaneGun* gun;
    double elapsed = 0;
    std::size_t delay = 0;
    // For its beginning
    bool waits = false;
  };
  std::vector<Timer> _timers;
};

}  // namespace qel
