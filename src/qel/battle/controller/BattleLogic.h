#pragma once

#include <optional>
#include <string>

#include "common/Fields.h"
#include "qel/battle/core/BattleTypes.h"

namespace qel {

class DualPlayerLogic;

struct BattleResult {
  // "WIPE_OUT", "PLAYER_LEFT", "TIME_OUT", "ROUNDS_LIMITED", "KEY_UNITS_DIED", ...
  std::string reason;
  // The side that has won, or kBattleDraw.
  int result = kBattleDraw;
  // BattleInput::detail of a player who has left the battle; null for all other reasons.
  Value detail;
  FIELDS(reason, result, detail)
};

/// The names of a player's operations, as inputs and stored fights have them.
struct BattleOp {
  // Aims at the enemy on `cell`; 0 for a random one.
  static constexpr const char* kSwitchTarget = "SwitchTarget";
  // Plays the card `id` in the window `idx` of the `actor`. `grade` is the timing that the player saw at the tap.
  static constexpr const char* kExertSkill = "ExertSkill";
  // Plays the unique skill of the `actor`.
  static constexpr const char* kExertUniqueSkill = "ExertUniqueSkill";
  // Brings the hero of the card `id` at the place `idx` onto the `cell`.
  static constexpr const char* kSpawnUnit = "SpawnUnit";
  // Shows other hero cards.
  static constexpr const char* kForceRefresh = "ForceRefresh";
  // The computer plays for the player while `on` is true.
  static constexpr const char* kAuto = "Auto";
  // Gives the battle up; `detail` goes into its result.
  static constexpr const char* kLeave = "Leave";
  // Ends the preparation of the player's turn in a turn-based battle.
  static constexpr const char* kFinishTurn = "FinishTurn";
  // From now on the combo bar waits while the player's skills run. It does so anyway where combos can't be interrupted.
  // Stored fights from before this operation have none, and so end as they did.
  static constexpr const char* kTakeTime = "TakeTime";
};

/// What a player does. Which fields count depends on `op`.
struct BattleInput {
  std::string player;
  std::string op;
  std::string actor;
  int idx = 0;
  std::string id;
  std::string grade;
  int cell = 0;
  bool on = false;
  Value detail;
  FIELDS(player, op, actor, idx, id, grade, cell, on, detail)
};

/// The rules of a running battle, which BattleSimulator steps frame by frame. Guided battles and lessons have a logic
/// of their own around the real one, DualPlayerLogic.
class BattleLogic {
 public:
  virtual ~BattleLogic() = default;
  virtual void start() = 0;
  /// Passes one frame.
  virtual void step() = 0;
  virtual Outcome input(const BattleInput& input) = 0;
  /// Whether the player may use this operation now. input() may still refuse it for its details, such as the card.
  virtual Outcome isOperationEnabled(std::string_view player, std::string_view op) const = 0;
  /// Ends the battle. The first result stays; false when there is one already.
  virtual bool finish(BattleResult result) = 0;
  virtual const std::optional<BattleResult>& result() const = 0;
  /// The real logic, without what guided battles and lessons put around it.
  virtual DualPlayerLogic& core() = 0;
};

}  // namespace qel
