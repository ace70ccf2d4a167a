#pragma once

#include <memory>

#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/controller/BattleReferee.h"
#include "qel/battle/controller/ComboScheduler.h"
#include "qel/battle/controller/Waves.h"
#include "qel/battle/core/BattleContext.h"

namespace qel {

/// The rules that both kinds of battle share: who may do what, targets, waves, combos, summoning, and how it ends.
/// A battle goes through phases; what follows a phase is each kind's own (continued).
class DualPlayerLogic : public BattleLogic {
 public:
  enum class Phase : std::uint8_t {
    // The first waves enter.
    Preparing,
    // A player may begin.
    Open,
    // One player's skills
    Combo,
    // The rival has cut in and draws breath.
    Stealing,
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
  /// Whether the player may begin something of its own now.
  virtual Outcome canOpen(const BattlePlayer& player) const;
  /// Shortly before the player may begin something of its own, if nothing happens.
  virtual double opensAt(const BattlePlayer&) const { return 0; }
  /// Counts whatever happens. While it stays, only time goes on and energy grows.
  int changes() const { return _changes; }
  /// When the computer has acted in this frame or rests: lets it pass, and those after it that begin before `until`,
  /// while nothing happens in them. At most so many. Answers how many.
  int passQuietFrames(double until, int most);

  /// Somebody beside the rules may change the teams at any time.
  bool guided = false;

  /// Brings a fighter that comes from no hero card, as guided battles do. Between two combos.
  Outcome spawnUnit(BattlePlayer& player, int cell, UnitData fighter) {
    return bring(player, cell, _battle.keep(std::move(fighter)));
  }

 protected:
  /// The fight begins.
  virtual void opened() = 0;
  /// A phase is over, nobody waits to enter and the battle goes on.
  virtual void continued() = 0;
  /// So many frames have passed.
  virtual void update(int) {}
  virtual bool isTimed() const { return true; }
  /// The next moment at which time alone may change something.
  virtual double nextMoment() const;

  void go(Phase phase) { _phase = phase, ++_changes; }
  /// Ends, brings waves, or goes on.
  void endPhase();
  /// Calls back unless the battle has ended by then.
  void later(double duration, std::function<void()> callback);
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
  Outcome bring(BattlePlayer& player, int cell, const UnitData& fighter);
  void spawned(BattlePlayer& player, Unit& unit);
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
  // Of them, when the teams were last looked at.
  int _looked = 0;
};

/// Makes the logic of the setup's mode; a mode that there isn't is fought like "Preemptive".
std::unique_ptr<DualPlayerLogic> makeBattleLogic(BattleContext& battle);

}  // namespace qel
