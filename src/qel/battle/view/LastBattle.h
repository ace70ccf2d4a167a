#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "qel/battle/core/BattleRecorder.h"

namespace qel {

class BattleModel;
class BattleSession;
class Client;
class Node;
class Strings;
struct BattlePlayerModel;

/// The fight that was over last in this run of the game, for links and results that show it again.
struct LastBattle {
  explicit LastBattle(Client& client);
  /// `own` are those whom a result speaks of.
  void remember(const std::shared_ptr<BattleSession>& session, const BattleModel& battle, const BattlePlayerModel& own);

  std::shared_ptr<const BattleRecorder> records;
  /// Figures of those who stood there at the end; empty when they were not ours.
  std::vector<std::string> winners;
  // Names of ours who folded, by the name of who did it: "" for harm that nobody deals.
  std::map<std::string, std::vector<std::string>> folded;

 private:
  const Strings& _strings;
};

/// Those who won the last fight stand on the lower edge of a place, half of them at each side of its middle, and
/// cheer. Behind a card they look over its edge. Without a fight it is the player's team.
void cheer(Client& client, Node& place);

/// Whom the last fight has cost, and who has folded them; "" when everybody stood.
std::string whoFolded(Client& client);

}  // namespace qel
