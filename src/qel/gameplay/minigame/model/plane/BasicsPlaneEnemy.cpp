/*
 * Runs the way, the firing clock and the hit points of one thing that flies in from the right. The
 * constructor finds its size by type name, picks its height and starts it out of sight. In each
 * tick it is first moved and then asked how many shots fell due.
 */
#include "qel/gameplay/minigame/model/plane/BasicsPlaneEnemy.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

#include "qel/gameplay/minigame/model/GameField.h"

namespace qel {
namespace {

constexpr PlaneEnemyKind kKinds[] = {{"kPlane1", PlaneEnemyType::kPlane1, 130, 100, {-30, 10}},
                                     {"kPlane2", PlaneEnemyType::kPlane2, 120, 90, {-30, 26}},
                                     {"kPlane3", PlaneEnemyType::kPlane3, 340, 200, {-60, 0}},
                                     {"kPlane4", PlaneEnemyType::kPlane4, 190, 110, {-25, 0}},
                                     {"kPlane5", PlaneEnemyType::kPlane5, 50, 50, {}},
                                     {"kBomb", PlaneEnemyType::kBomb, 37, 37, {}},
                                     {"kGold", PlaneEnemyType::kGold, 37, 37, {}},
                                     {"kDiamond", PlaneEnemyType::kDiamond, 37, 37, {}},
                                     {"kPiece", PlaneEnemyType::kPiece, 37, 37, {}}};

}  // namespace

const PlaneEnemyKind& planeEnemyKind(std::string_view name) {
  const auto found =
      std::find_if(std::begin(kKinds), std::end(kKinds), [&](const auto& one) { return one.name == name; });
  // An unknown name gets the first entry, kPlane1.
  return found == std::end(kKinds) ? kKinds[0] : *found;
}

BasicsPlaneEnemy::BasicsPlaneEnemy(int number, const MiniPlaneEnemy& config, GeneralRandom& random)
    : _number(number), _config(config), _kind(planeEnemyKind(config.type)), _hp(config.hp) {
  const int low = config.appearPlace.front(), high = config.appearPlace.back();
  const double share = low == high ? low : random.random(low, high);
  // The inner max keeps the upper limit from falling below the lower one, which std::clamp doesn't
  // allow.
  _height =
      std::clamp(kFieldHeight * share / 100, _kind.height, std::max(kFieldHeight - _kind.height / 2, _kind.height));
  _place = {kFieldWidth + _kind.width, _height};
  if (!config.shots.empty()) _untilShot = config.shots.front().first / 1000;
}

void BasicsPlaneEnemy::move(double seconds) {
  _time += seconds;
  const auto& way = _config.way;
  // The stop begins stop[0] pixels inside the right edge and lasts until `_stayed` reaches
  // stop[1]. The wave goes on meanwhile, since it follows `_time`.
  const bool stays = way.stop.size() == 2 && _place.x <= kFieldWidth - way.stop[0] && _stayed < way.stop[1];
  if (stays)
    _stayed += seconds;
  else
    _place.x -= way.speed * seconds;
  if (way.wave.size() == 2) _place.y = _height + way.wave[0] * std::sin(_time * 2 * std::numbers::pi / way.wave[1]);
}

int BasicsPlaneEnemy::shots(double seconds) {
  // No enemy fires before it is in sight.
  if (_config.shots.empty() || !hurtsFlyer() || _place.x > kFieldWidth) return 0;
  int times = 0;
  // The remainder counts towards the next shot: with 0.01 left, a step of 0.05 and `every` 1000,
  // one shot falls due and 0.96 remains. `every` has to be above 0, or the loop never ends.
  for (_untilShot -= seconds; _untilShot <= 0; _untilShot += _config.shots.front().every / 1000) ++times;
  return times;
}

bool BasicsPlaneEnemy::hurt(int points) {
  // A beaten enemy reports false, so its defeat is counted once.
  if (isDied()) return false;
  _hp -= points;
  return isDied();
}

}  // namespace qel
