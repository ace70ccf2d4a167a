#pragma once

#include <string_view>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/plane/MiniPlanePoint.h"

namespace qel {

/// What flies in: bad ones have a face, the others are good to touch.
enum class PlaneEnemyType { kPlane1, kPlane2, kPlane3, kPlane4, kPlane5, kBomb, kGold, kDiamond, kPiece };

struct PlanePlace {
  double x = 0, y = 0;
};

/// How each kind is hit, and where its shots leave it.
struct PlaneEnemyKind {
  std::string_view name;
  PlaneEnemyType type;
  double width, height;
  PlanePlace muzzle;
};
const PlaneEnemyKind& planeEnemyKind(std::string_view name);

/// One enemy in the air. It knows its way and when it fires; who hits whom is the controller's to say.
class BasicsPlaneEnemy {
 public:
  /// Enters beyond the right edge of the field.
  BasicsPlaneEnemy(int number, const MiniPlaneEnemy& config, GeneralRandom& random);

  void move(double seconds);
  /// How many times it fires in this step; each time the whole fan.
  int shots(double seconds);
  /// One hit, or several at once; true when that was the last.
  bool hurt(int points = 1);

  // To be found again on the screen.
  int number() const { return _number; }
  const MiniPlaneEnemy& config() const { return _config; }
  const PlaneEnemyKind& kind() const { return _kind; }
  PlanePlace place() const { return _place; }
  PlanePlace muzzle() const { return {_place.x + _kind.muzzle.x, _place.y + _kind.muzzle.y}; }
  int hp() const { return _hp; }
  bool isDied() const { return _hp <= 0; }
  bool isGameOverEnemy() const { return _config.isCount == 1; }
  /// It does harm. The others are there to be touched.
  bool isBad() const { return _kind.type <= PlaneEnemyType::kPlane4; }
  /// Buttons pass what must be touched.
  bool canBeHit() const { return _kind.type <= PlaneEnemyType::kBomb; }
  bool hasLeft() const { return _place.x < -_kind.width; }

 private:
  int _number;
  const MiniPlaneEnemy& _config;
  const PlaneEnemyKind& _kind;
  PlanePlace _place;
  // Of appearance
  double _height;
  double _time = 0, _stayed = 0, _fires = 0;
  int _hp;
};

}  // namespace qel
