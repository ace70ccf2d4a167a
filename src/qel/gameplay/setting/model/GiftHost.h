#pragma once

#include <string>

namespace qel {

class World;

/// Chooses what Morvi, the figure in the popup for gift codes, says to the player. The more often he taps her, the
/// shorter her answers.
class GiftHost {
 public:
  explicit GiftHost(World& world) : _world(world) {}
  /// What Morvi says at the beginning, a text key; "" when the tables have nothing.
  std::string greet() { return remark(); }
  /// What Morvi answers to a tap, a text key.
  std::string poke();

 private:
  std::string remark() const;

  World& _world;
  std::size_t _stage = 0;
  int _pokes = 0;
};

}  // namespace qel
