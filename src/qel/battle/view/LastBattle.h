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
  /// `own` is the player whose fighters are remembered.
  void remember(const std::shared_ptr<BattleSession>& session, const BattleModel& battle, const BattlePlayerModel& own);

  std::shared_ptr<const BattleRecorder> records;
  /// Figures of the own fighters who stood at the end; empty if the player hasn't won.
  std::vector<std::string> winners;
  // Names of the own fighters who have fallen, by the name of the enemy who struck them last; "" for damage without an
  // attacker.
  std::map<std::string, std::vector<std::string>> fallen;

 private:
  const Strings& _strings;
};

/// Shows those who won the last fight on the lower edge of a node, half of them at each side of its middle, cheering.
/// Without a fight it is the player's team.
void showWinners(Client& client, Node& place);

/// Tells in words which own fighters have fallen in the last fight, and by whom; "" if all of them stood.
std::string whoHasFallen(Client& client);

}  // namespace qel
