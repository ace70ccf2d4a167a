/*
 * Keeps one timer for each gun that can fire and steps it through the gun's intervals in a circle.
 */
#include "qel/gameplay/minigame/model/plane/PlayerBulletFactory.h"

#include <utility>

namespace qel {

PlayerBulletFactory::PlayerBulletFactory(const std::vector<PlaneGun>& guns) { setGuns(guns); }

void PlayerBulletFactory::setGuns(const std::vector<PlaneGun>& guns) {
  _timers.clear();
  // Guns without intervals are left out, because fire() reads an interval from every timer.
  for (const PlaneGun& gun : guns)
    if (gun.type == "MOVE" && !gun.factor.delayTime.empty())
      _timers.push_back({.gun = &gun, .waits = gun.factor.beginDelayTime > 0});
}

std::vector<const PlaneGun*> PlayerBulletFactory::fire(double seconds) {
  std::vector<const PlaneGun*> fired;
  for (Timer& timer : _timers) {
    const PlaneGun::Factor& factor = timer.gun->factor;
    timer.elapsed += seconds;
    if (timer.waits) {
      if (timer.elapsed < factor.beginDelayTime / 1000) continue;
      timer.waits = false;
      timer.elapsed = 0;
    }
    // A gun fires at most once a call, and time beyond the interval is dropped. Intervals of 100
    // and 300 give waits of 0.1, 0.3 and 0.1 seconds.
    if (timer.elapsed < factor.delayTime[timer.delay] / 1000) continue;
    timer.elapsed = 0;
    timer.delay = (timer.delay + 1) % factor.delayTime.size();
    fired.push_back(timer.gun);
  }
  return fired;
}

}  // namespace qel
