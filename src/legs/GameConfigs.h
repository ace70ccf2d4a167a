#pragma once

#include <string_view>

#include "common/Value.h"

namespace qel {

class World;

/// Switches that close a part of the game or change how it runs, for client and server alike: "closeGuide",
/// "forbiddenBattle". Whoever runs the game sets them in the table "GameConfigs"; features also set some while the game
/// runs. A switch that is not set is off.
///
///   if (world().get<GameConfigs>().has("closeGuide")) return;
class GameConfigs {
 public:
  explicit GameConfigs(World& world);

  bool has(std::string_view name) const { return _switches.has(name); }
  const Value& operator[](std::string_view name) const { return _switches[name]; }
  /// Lasts until the program ends or the game is started anew.
  void set(std::string_view name, Value value) { _switches.set(name, std::move(value)); }

 private:
  Value _switches = Value::map();
};

}  // namespace qel
