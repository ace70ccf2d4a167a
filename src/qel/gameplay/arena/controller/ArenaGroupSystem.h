#pragma once

#include <string>

#include "qel/gameplay/arena/controller/ArenaSystem.h"

namespace qel {

/// The Camp Arena: the same as the Arena, among players of one camp.
class ArenaGroupSystem : public ArenaSystem {
 public:
  explicit ArenaGroupSystem(Client& client) : ArenaSystem(client, ArenaSystemType::kGroupArena) {}
  std::string infoType() const override { return "groupArena"; }
  /// The Camp Arena's door never has a red point. The Arena's door beside it does.
  bool hasRedPoint() const override { return false; }
};

}  // namespace qel
