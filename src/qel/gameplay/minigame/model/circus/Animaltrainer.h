#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/minigame/model/GameField.h"

namespace qel {

class ConfigReader;

/// Tandru the wolf with his hat: each of the two has a box of its own.
class Animaltrainer {
 public:
  static constexpr double kGround = 150;

  Animaltrainer(ConfigReader& config, double bornX);

  /// Back to where he was born, at rest.
  void initBorn();
  void moveX(double amount) { _x += amount; }
  void moveY(double amount) { _y += amount; }
  void setPositionY(double y) { _y = y; }
  double getPositionX() const { return _x; }
  double getPositionY() const { return _y; }
  GameBox wolfBox() const { return box(_wolf); }
  GameBox riderBox() const { return box(_rider); }
  bool collisionCheckRect(const GameBox& rect) const { return wolfBox().meets(rect) || riderBox().meets(rect); }

  /// "idle", "runing", "jump" or "dead"; "" until the first change. A leap is not broken off, and who lies there stays.
  const std::string& getCurRoleState() const { return _state; }
  bool changeToState(std::string_view target);
  void changeForceToState(std::string_view target) { _state = target; }
  static bool isNotMutex(std::string_view from, std::string_view target);

 private:
  GameBox box(const Value& shape) const;

  // [width, height, x, y] from his feet.
  Value _wolf, _rider;
  double _bornX, _x, _y = kGround;
  std::string _state;
};

}  // namespace qel
