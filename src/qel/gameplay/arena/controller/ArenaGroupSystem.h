#pragma once

#include <string>

#include "qel/gameplay/arena/controller/ArenaSystem.h"

namespace qel {

/// The same among the own camp.
class ArenaGroupSystem : public ArenaSystem {
 public:
  explicit ArenaGroupSystem(Client& client) : ArenaSystem(client, ArenaSystemType::kGroupArena) {}
  std::string infoType() const override { return "groupArena"; }
  /// Its door never calls; the Arena's beside it does.
  bool hasRedPoint() const override { return false; }
};

}  // namespace qel
