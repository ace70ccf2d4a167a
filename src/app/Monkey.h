#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "common/Random.h"
#include "engine/Geometry.h"

namespace qel {

class AutoPlayer;
class Node;

/// All nodes below `root` that react to a tap, in the order of drawing.
std::vector<Node*> thingsToTap(Node& root);

/// Taps, drags and types at random, mostly on nodes that react. The game has to survive that. The same seed leads to
/// the same actions.
class Monkey {
 public:
  /// `tell` gets a line before each action, so that the last one is known after a crash.
  Monkey(AutoPlayer& player, std::uint64_t seed, std::function<void(const std::string&)> tell = {})
      : _player(player), _random(seed), _tell(std::move(tell)) {}

  void play(int taps);

 private:
  void act();
  Vec2 anywhere();
  void tell(const std::string& action) {
    if (_tell) _tell(action);
  }

  AutoPlayer& _player;
  GeneralRandom _random;
  std::function<void(const std::string&)> _tell;
};

}  // namespace qel
