#pragma once

#include <functional>
#include <vector>

#include "qel/battle/core/FormationSystem.h"

namespace qel {

/// Brings the players' waves onto the field: both first ones before the fight, later ones as reinforcements.
class Waves {
 public:
  explicit Waves(BattleContext& battle) : _battle(battle) {}

  /// Lets the first waves enter, with the shows before and after them, and shows the prompt to get ready. Calls `ready`
  /// at the end.
  void prepare(std::function<void()> ready);
  /// Players whose next wave may come now: nobody left on the field, or its time is up and there is room.
  std::vector<BattlePlayer*> due() const;
  /// Lets the next waves of these players enter, and calls `done` at the end.
  void reinforce(const std::vector<BattlePlayer*>& players, std::function<void()> done);

 private:
  /// Shows what comes before the waves, lets them enter, and shows what comes after.
  void bring(const std::vector<BattlePlayer*>& players, bool reinforcing, std::function<void()> then);
  // Record what the battle scene shows before and after the waves enter. Both return how many milliseconds that takes.
  double showComing(const std::vector<BattlePlayer*>& players);
  double showEntered(const std::vector<BattlePlayer*>& players, const std::vector<const WaveData*>& waves);
  void enter(const std::vector<BattlePlayer*>& players, bool reinforcing);
  /// Changes the player's energy by the setting of a wave: see WaveData::energy.
  void setEnergy(BattlePlayer& player, const Value& setting);
  void pauseEnergy(bool paused);
  /// Calls back after `duration` milliseconds, or at once when it is 0.
  void after(double duration, std::function<void()> callback);

  BattleContext& _battle;
};

}  // namespace qel
