#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/BattleSetup.h"

namespace qel {

class AutoStrategy;
class BattleContext;

/// An accepted operation and the frame in which it took effect.
struct RecordedInput {
  int frame = 0;
  BattleInput input;
  FIELDS(frame, input)
};

/// What the server and the result screen are told of a battle.
struct BattleSummary {
  struct Fighter {
    std::string id, heroId, owner;
    // `hp0` is the health at the start.
    double hp = 0, hp0 = 0, hpMax = 0, rp = 0;
    std::vector<std::string> tags;
    // `noDebut` is true for a fighter that never entered the field.
    bool dead = false, noDebut = false;
    FIELDS(id, heroId, owner, hp, hp0, hpMax, rp, tags, dead, noDebut)
  };
  struct Player {
    int unitsTotal = 0, unitsDeath = 0;
    double hpTotal = 0, hpMaxTotal = 0;
    FIELDS(unitsTotal, unitsDeath, hpTotal, hpMaxTotal)
  };
  std::map<std::string, Fighter> units;
  std::map<std::string, Player> players;
  FIELDS(units, players)
};

/// Runs one battle, frame by frame. The same setup, seeds and inputs give the same records everywhere.
class BattleSimulator {
 public:
  /// Puts the battle's logic into another one, which sees every input and decides when time goes on. Guided battles and
  /// lessons need this.
  using Wrap = std::function<std::unique_ptr<BattleLogic>(std::unique_ptr<BattleLogic>)>;

  BattleSimulator(BattleSetup setup, BattleSeeds seeds, const Wrap& wrap = {});
  ~BattleSimulator();

  /// One frame of 1/30 s.
  void step();
  /// Steps until the battle has a result. Every battle ends.
  const BattleResult& run();
  /// Steps until that frame or the result.
  void runTo(int frame);
  /// Takes a player's operation. It takes effect in the next frame; a refused one changes nothing. Players that the
  /// computer plays from the start can only leave.
  Outcome input(const BattleInput& input);
  Outcome isOperationEnabled(std::string_view player, std::string_view op) const {
    return _logic->isOperationEnabled(player, op);
  }

  /// The computer will begin to play in the next frame, unless somebody else is quicker.
  bool isComputerAboutToPlay() const;
  /// Only the computer may play now, but it has nothing to play: nothing happens until the other side may begin.
  bool hasComputerNothingToPlay() const;

  int frame() const { return _frame; }
  const std::optional<BattleResult>& result() const { return _logic->result(); }
  /// The id of the player who has won, or player B's after a draw. Empty before the end.
  std::vector<std::string> winners() const;
  const BattleRecorder& records() const { return _recorder; }
  const std::vector<RecordedInput>& inputHistory() const { return _history; }
  BattleSummary summary(bool withUnusedFighters = false) const;

  const BattleSetup& setup() const { return _setup; }
  const BattleContext& battle() const { return *_battle; }
  BattleContext& battle() { return *_battle; }

 private:
  struct Player {
    std::string id;
    bool computer = false;
    std::unique_ptr<AutoStrategy> strategy;
  };
  void letComputersAct();
  /// The battle time until which no computer player acts, unless something else happens before.
  double computersRestUntil() const;
  Outcome apply(const BattleInput& input);
  Player* find(std::string_view id);

  const BattleSetup _setup;
  BattleRecorder _recorder;
  std::unique_ptr<BattleContext> _battle;
  std::unique_ptr<BattleLogic> _logic;
  // The players in the order in which their strategies act.
  std::vector<Player> _players;
  std::vector<RecordedInput> _history;
  int _frame = 0;
};

/// Fights a battle again from what people did in it; the computer's part is simulated anew.
std::unique_ptr<BattleSimulator> replayBattle(BattleSetup setup, BattleSeeds seeds,
                                              const std::vector<RecordedInput>& inputs,
                                              const BattleSimulator::Wrap& wrap = {});

}  // namespace qel
