#pragma once

#include <string>

namespace qel {

class World;

/// What Morvi says while somebody fills in a gift code: the more often she is poked, the shorter her answers.
class GiftHost {
 public:
  explicit GiftHost(World& world) : _world(world) {}
  /// A text key; empty when the tables give her nothing to say.
  std::string greet() { return remark(); }
  std::string poke();

 private:
  std::string remark() const;

  World& _world;
  std::size_t _stage = 0;
  int _pokes = 0;
};

}  // namespace qel
