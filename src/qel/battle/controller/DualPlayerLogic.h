#pragma once

#include <memory>

#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/controller/BattleReferee.h"
#include "qel/battle/controller/ComboScheduler.h"
#include "qel/battle/controller/Waves.h"
#include "qel/battle/core/BattleContext.h"

namespace qel {

/// The rules that both kinds of battle share: who may do what, targets, waves, combos, summoning, and how it ends. A
/// battle goes through phases; each kind decides in continued() what follows a phase.
class DualPlayerLogic : public BattleLogic {
 public:
  enum class Phase : std::uint8_t {
    // The first waves enter.
    Preparing,
    // A player may begin.
    Open,
    // A player's combo runs.
    Combo,
    // A combo was interrupted, and the skill that has done so is about to begin.
    Interrupting,
    // A hero comes onto the field, perhaps with a skill.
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
  /// Battle time shortly before the player may begin a combo, if nothing else happens.
  virtual double opensAt(const BattlePlayer&) const { return 0; }
  /// Grows whenever something happens. While it stays the same, only time goes on and energy grows.
  int changes() const { return _changes; }
  /// Lets several frames pass at once, as long as nothing happens in them: at most `most`, and none that begins after
  /// `until`. To be called when the computer has acted in this frame or rests. Answers how many frames have passed.
  int passQuietFrames(double until, int most);

  /// A guide may change the teams at any time, so they are checked in every frame.
  bool guided = false;

  /// Brings a fighter without a hero card, for guided battles. Only possible between two combos.
  Outcome spawnUnit(BattlePlayer& player, int cell, UnitData fighter) {
    return spawnFighter(player, cell, _battle.keep(std::move(fighter)));
  }

 protected:
  /// The fight begins.
  virtual void beginFight() = 0;
  /// A phase is over, nobody waits to enter and the battle goes on.
  virtual void beginNextPhase() = 0;
  /// So many frames have passed.
  virtual void update(int /*frames*/) {}
  virtual bool isTimed() const { return true; }
  /// The next moment at which time alone may change something.
  virtual double nextMoment() const;

  void enterPhase(Phase phase) { _phase = phase, ++_changes; }
  /// After a phase: ends the battle if it is decided, brings waves that are due, or goes on with continued().
  void endPhase();
  /// Calls back unless the battle has ended by then.
  void callLater(double duration, std::function<void()> callback);
  static bool hasTarget(const BattlePlayer& player);
  BattlePlayer* playerOf(std::string_view id) const;

  BattleContext& _battle;
  std::unique_ptr<ComboScheduler> _combo;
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
  void afterSpawning(BattlePlayer& player, Unit& unit);
  Outcome forceRefresh(BattlePlayer& player);
  Outcome leave(BattlePlayer& player, const Value& detail);

  void endCombo();
  void closeCombo();
  void checkTeams();
  bool isTimedOut() const;
  bool arouseFighters();
  void timeOut();

  Phase _phase = Phase::Preparing;
  std::optional<BattleResult> _result;
  Waves _waves;

  std::vector<Connection> _connections;
  double _nextSecond = 1000;
  int _changes = 1;
  // The value of `_changes` when checkTeams() ran last.
  int _checkedChanges = 0;
};

/// Makes the logic of the setup's mode; a mode that there isn't is fought like "Preemptive".
std::unique_ptr<DualPlayerLogic> makeBattleLogic(BattleContext& battle);

}  // namespace qel
