#pragma once

#include <string_view>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/plane/MiniPlanePoint.h"

namespace qel {

/// What flies in during a kite fight. kPlane1 to kPlane4 hurt the flyer; the others are good to touch.
enum class PlaneEnemyType { kPlane1, kPlane2, kPlane3, kPlane4, kPlane5, kBomb, kGold, kDiamond, kPiece };

/// Pixels from the lower left corner of the field, or a distance or speed in both directions.
struct PlanePlace {
  double x = 0, y = 0;
};

/// The size of a type of enemy, and where its shots start, in pixels from its middle.
struct PlaneEnemyKind {
  std::string_view name;
  PlaneEnemyType type;
  double width, height;
  PlanePlace muzzle;
};
const PlaneEnemyKind& planeEnemyKind(std::string_view name);

/// One enemy, or one thing to touch, in the air. It knows its way and when it fires. PlaneWarController decides who
/// hits whom.
class BasicsPlaneEnemy {
 public:
  /// Enters beyond the right edge of the field.
  BasicsPlaneEnemy(int number, const MiniPlaneEnemy& config, GeneralRandom& random);

  void move(double seconds);
  /// How many times the enemy fires in these seconds. Each time it fires all shots of its fan.
  int shots(double seconds);
  /// Takes hit points away; true when none are left after that.
  bool hurt(int points = 1);

  // The screen finds the enemy's node by this number.
  int number() const { return _number; }
  const MiniPlaneEnemy& config() const { return _config; }
  const PlaneEnemyKind& kind() const { return _kind; }
  PlanePlace place() const { return _place; }
  PlanePlace muzzle() const { return {_place.x + _kind.muzzle.x, _place.y + _kind.muzzle.y}; }
  int hp() const { return _hp; }
  bool isDied() const { return _hp <= 0; }
  /// The boss. Beating it wins the play.
  bool isGameOverEnemy() const { return _config.isBoss == 1; }
  /// The enemy hurts the flyer. Everything else is there to be touched.
  bool hurtsFlyer() const { return _kind.type <= PlaneEnemyType::kPlane4; }
  /// Whether the flyer's shots hit the enemy. Shots pass through things that can only be touched.
  bool canBeHit() const { return _kind.type <= PlaneEnemyType::kBomb; }
  bool hasLeft() const { return _place.x < -_kind.width; }

 private:
  int _number;
  const MiniPlaneEnemy& _config;
  const PlaneEnemyKind& _kind;
  PlanePlace _place;
  // The height at which the enemy came in, and round which it moves in waves.
  double _height;
  // Seconds since the enemy came in, seconds spent at its stop, and seconds until its next shot.
  double _time = 0, _stayed = 0, _untilShot = 0;
  int _hp;
};

}  // namespace qel
