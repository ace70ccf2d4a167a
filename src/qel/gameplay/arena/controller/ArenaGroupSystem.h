#pragma once

#include <string>

#include "qel/gameplay/arena/controller/ArenaSystem.h"

namespace qel {

/// The same among the own camp.
class ArenaGroupSystem : public ArenaSystem {
 public:
  explicit ArenaGroupSystem(Client& client) : ArenaSystem(client, ArenaSystemType::kGroupArena) {}
  std::string infoType() const override { return "groupArena"; }
};

}  // namespace qel
