#pragma once

#include <string>

namespace qel {

class World;

/// Chooses what Morvi says while the player enters a gift code. The more often he taps her, the shorter her answers.
class GiftHost {
 public:
  explicit GiftHost(World& world) : _world(world) {}
  /// What Morvi says at the beginning, a text key; "" when the tables have nothing.
  std::string greet() { return remark(); }
  std::string poke();

 private:
  std::string remark() const;

  World& _world;
  std::size_t _stage = 0;
  int _pokes = 0;
};

}  // namespace qel
