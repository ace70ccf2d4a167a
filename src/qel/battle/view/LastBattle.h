#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "qel/battle/core/BattleRecorder.h"

namespace qel {

class Client;

/// The fight that was over last in this run of the game, for links and results that show it again.
struct LastBattle {
  explicit LastBattle(Client&) {}
  std::shared_ptr<const BattleRecorder> records;
  /// Figures of those who stood there at the end; empty when they were not ours.
  std::vector<std::string> winners;
  // Names of ours who folded, by the name of who did it: "" for harm that nobody deals.
  std::map<std::string, std::vector<std::string>> folded;
};

}  // namespace qel
