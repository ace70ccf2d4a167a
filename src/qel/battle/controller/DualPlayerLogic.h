#pragma once

#include <memory>

#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/controller/BattleReferee.h"
#include "qel/battle/controller/ComboScheduler.h"
#include "qel/battle/controller/Waves.h"
#include "qel/battle/core/BattleContext.h"

namespace qel {

/// The rules that real-time and turn-based battles share: who may do what, targets, waves, combos, heroes that enter by
/// cards, and the end. A battle goes through phases; each of the two kinds decides in beginNextPhase() what follows a
/// phase.
class DualPlayerLogic : public BattleLogic {
 public:
  enum class Phase : std::uint8_t {
    // The first waves enter.
    Preparing,
    // A player may begin.
    Open,
    // A player's combo runs.
    Combo,
    // A combo was interrupted, and the unique skill that interrupts it is about to begin.
    Interrupting,
    // A hero enters by a card, and may use its debut skill.
    Spawning,
    // The next wave enters.
    Reinforcing,
    // Regular attacks, in turn-based battles.
    Striking,
    Finished,
  };

  explicit DualPlayerLogic(BattleContext& battle);

  void start() override;
  void step() override;
  Outcome input(const BattleInput& input) override;
  Outcome isOperationEnabled(std::string_view player, std::string_view op) const override;
  bool finish(BattleResult result) override;
  const std::optional<BattleResult>& result() const override { return _result; }
  DualPlayerLogic& core() override { return *this; }

  BattleContext& battle() const { return _battle; }
  Phase phase() const { return _phase; }
  const ComboScheduler* combo() const { return _combo.get(); }
  /// Whether the player may begin a combo or bring a hero now.
  virtual Outcome canOpen(const BattlePlayer& player) const;
  /// The battle time, up to a millisecond early, from which the player may begin a combo if nothing else happens.
  virtual double opensAt(const BattlePlayer&) const { return 0; }
  /// A counter that grows whenever something happens. While it stays the same, only time passes and energy grows.
  int changes() const { return _changes; }
  /// Lets several frames pass at once in which nothing happens: at most `most`, and none that begins after `until`. To
  /// be called when the computer has acted in this frame or has nothing to do. Returns how many frames have passed.
  int passQuietFrames(double until, int most);

  /// True for a battle with a guide or a lesson. These may change the teams at any time, so the teams are checked in
  /// every frame.
  bool guided = false;

  /// Brings a fighter onto the field without a hero card, for guided battles. Only possible between two combos.
  Outcome spawnUnit(BattlePlayer& player, int cell, UnitData fighter) {
    return spawnFighter(player, cell, _battle.keep(std::move(fighter)));
  }

 protected:
  /// Called when the fight begins.
  virtual void beginFight() = 0;
  /// Called after a phase when the battle goes on and no wave is due.
  virtual void beginNextPhase() = 0;
  /// Called when `frames` frames have passed.
  virtual void update(int /*frames*/) {}
  /// Whether the battle has a time limit.
  virtual bool isTimed() const { return true; }
  /// The next battle time at which something may happen without a timer or an input.
  virtual double nextMoment() const;

  void enterPhase(Phase phase) { _phase = phase, ++_changes; }
  /// Ends a phase: then the battle ends if it is decided, waves that are due enter, or beginNextPhase() is called.
  void endPhase();
  /// Calls back after `duration` milliseconds, unless the battle has ended by then.
  void callLater(double duration, std::function<void()> callback);
  static bool hasTarget(const BattlePlayer& player);
  BattlePlayer* playerOf(std::string_view id) const;

  BattleContext& _battle;
  std::unique_ptr<ComboScheduler> _combo;
  // Whose combo ended last, and when.
  BattlePlayer* _lastCombo = nullptr;
  double _lastComboEnd = 0;
  BattleReferee _referee;

 private:
  Outcome switchTarget(BattlePlayer& player, int cell);
  Outcome exertSkill(BattlePlayer& player, const BattleInput& input);
  Outcome exertUniqueSkill(BattlePlayer& player, const BattleInput& input);
  Outcome breakCombo(BattlePlayer& player, Unit& actor);
  Outcome playTask(BattlePlayer& player, SkillTask task);
  Outcome exertHeroCard(BattlePlayer& player, const BattleInput& input);
  Outcome spawnFighter(BattlePlayer& player, int cell, const UnitData& fighter);
  /// Lets a hero that has entered use its debut skill, and goes on.
  void afterSpawning(BattlePlayer& player, Unit& unit);
  Outcome forceRefresh(BattlePlayer& player);
  Outcome leave(BattlePlayer& player, const Value& detail);

  void endCombo();
  // Ends the combo, but not its phase; endCombo() ends both.
  void closeCombo();
  void checkTeams();
  bool isTimedOut() const;
  bool arouseFighters();
  void timeOut();

  Phase _phase = Phase::Preparing;
  std::optional<BattleResult> _result;
  Waves _waves;

  std::vector<Connection> _connections;
  // The time of the fight, in milliseconds, at which its next second is full.
  double _nextSecond = 1000;
  int _changes = 1;
  // The value of `_changes` when checkTeams() ran last.
  int _checkedChanges = 0;
};

/// Makes the logic for the setup's mode. An unknown mode is fought like "Preemptive".
std::unique_ptr<DualPlayerLogic> makeBattleLogic(BattleContext& battle);

}  // namespace qel
