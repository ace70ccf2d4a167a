/*
 * Holds the figure's place and state and lays its collision boxes around that place.
 */
#include "qel/gameplay/minigame/model/circus/Animaltrainer.h"

#include "config/ConfigReader.h"

namespace qel {

Animaltrainer::Animaltrainer(ConfigReader& config, double bornX)
    : _wolf(config.constant("WolfCollision")), _rider(config.constant("TikoCollision")), _bornX(bornX), _x(bornX) {}

void Animaltrainer::initBorn() {
  _x = _bornX;
  _y = kGround;
  _state = "idle";
}

// In a jump, another "jump" is refused but "dead" gets through.
bool Animaltrainer::isNotMutex(std::string_view from, std::string_view target) {
  if (from != "jump" && from != "dead") return true;
  return target != "idle" && target != "runing" && target != "jump";
}

bool Animaltrainer::changeToState(std::string_view target) {
  if (!isNotMutex(_state, target)) return false;
  _state = target;
  return true;
}

GameBox Animaltrainer::box(const Value& shape) const {
  const double width = shape.at(0).number();
  // A shape of [60, 40, 5, 10] at x 200 begins at 200 + 5 - 30 = 175.
  return {_x + shape.at(2).number() - width / 2, _y + shape.at(3).number(), width, shape.at(1).number()};
}

}  // namespace qel
