#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/minigame/model/GameField.h"

namespace qel {

class ConfigReader;

/// The player's figure in Hoops: Tandru the wolf with his hat. Wolf and hat (`_rider`) each have a box for collisions.
class Animaltrainer {
 public:
  static constexpr double kGround = 150;

  Animaltrainer(ConfigReader& config, double bornX);

  /// Puts the figure back to its first place, standing.
  void initBorn();
  void moveX(double amount) { _x += amount; }
  void moveY(double amount) { _y += amount; }
  void setPositionY(double y) { _y = y; }
  double getPositionX() const { return _x; }
  double getPositionY() const { return _y; }
  GameBox wolfBox() const { return box(_wolf); }
  GameBox riderBox() const { return box(_rider); }
  bool collisionCheckRect(const GameBox& rect) const { return wolfBox().touches(rect) || riderBox().touches(rect); }

  /// "idle", "runing", "jump" or "dead"; "" until the first change.
  const std::string& getCurRoleState() const { return _state; }
  /// False when the state stays, because a jump or a fall can't be interrupted. `changeForceToState` ends these.
  bool changeToState(std::string_view target);
  void changeForceToState(std::string_view target) { _state = target; }
  /// Whether the state `from` may change to `target`.
  static bool isNotMutex(std::string_view from, std::string_view target);

 private:
  GameBox box(const Value& shape) const;

  // Boxes: [width, height, x, y], in pixels from the middle between the wolf's feet.
  Value _wolf, _rider;
  double _bornX, _x, _y = kGround;
  std::string _state;
};

}  // namespace qel
