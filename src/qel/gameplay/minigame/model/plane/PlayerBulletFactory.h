#pragma once

#include <vector>

#include "qel/gameplay/minigame/model/plane/MiniPlanePoint.h"

namespace qel {

/// Tells when the flyer's guns fire, each by its own intervals. The guns have to outlive this object, which only points
/// at them.
class PlayerBulletFactory {
 public:
  explicit PlayerBulletFactory(const std::vector<PlaneGun>& guns);
  /// Changes to other guns. Their intervals begin anew.
  void setGuns(const std::vector<PlaneGun>& guns);
  /// The guns that fire within these seconds.
  std::vector<const PlaneGun*> fire(double seconds);

 private:
  struct Timer {
    const PlaneGun* gun;
    // Seconds since the gun's last shot.
    double elapsed = 0;
    // The current interval, as an index of `delayTime`.
    std::size_t delay = 0;
    // `beginDelayTime` isn't over yet.
    bool waits = false;
  };
  std::vector<Timer> _timers;
};

}  // namespace qel
