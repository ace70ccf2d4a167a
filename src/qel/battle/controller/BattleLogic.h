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
  // The side that won.
  int result = kBattleDraw;
  Value detail;
  FIELDS(reason, result, detail)
};

/// What a player can do, by the names that inputs and stored fights have for it.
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
  // This is an operation, so that stored fights without it end as they did.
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

/// A running battle as its simulator sees it. Guided battles wrap the real one in their own.
class BattleLogic {
 public:
  virtual ~BattleLogic() = default;
  virtual void start() = 0;
  /// One frame.
  virtual void step() = 0;
  virtual Outcome input(const BattleInput& input) = 0;
  /// Whether the player could do that now, as far as it can be told without the details.
  virtual Outcome isOperationEnabled(std::string_view player, std::string_view op) const = 0;
  /// Ends the battle. The first result stays; false when there is one already.
  virtual bool finish(BattleResult result) = 0;
  virtual const std::optional<BattleResult>& result() const = 0;
  virtual DualPlayerLogic& core() = 0;
};

}  // namespace qel
