#pragma once

#include <limits>

#include "qel/battle/ai/AutoStrategy.h"
#include "qel/battle/core/BattlePlayer.h"

namespace qel {

/// Plays by the rules of the table "AI": the first rule whose conditions are met decides what to play and in which
/// order.
class GenericStrategy : public AutoStrategy {
 public:
  GenericStrategy(DualPlayerLogic& logic, BattlePlayer& player, std::int64_t seed, Send send);
  void step() override;
  double restsUntil() const override { return _knownChanges == _logic.changes() ? _restsUntil : 0; }
  bool isAboutToOpen() const override;
  void takeOver() override;

 protected:
  /// A card or a unique skill to play.
  struct Choice {
    Unit* actor = nullptr;
    // The window of the card; 0 is the unique skill.
    int window = 0;
    explicit operator bool() const { return actor != nullptr; }
  };

  /// What to play next by `_rule`. Draws at most one random number.
  virtual Choice choose();
  /// Called before the strategy begins a combo or brings a hero.
  virtual void beforeBeginning() {}
  /// The first rule whose conditions are met; null for none.
  virtual const AIRule* ruleInForce() const;
  /// Called when the strategy may begin a combo, but has nothing to play.
  virtual void nothingPlayable() {}

  /// What a rule lets the computer do.
  struct Actions {
    Actions() = default;
    explicit Actions(const AIRule& rule);
    bool summon = false, cards = false, uniques = false, spendAll = false;
  };
  bool allows(const Unit& unit, bool Actions::*action) const;
  bool isPlayable(const Unit& unit, int window) const;

  DualPlayerLogic& _logic;
  BattlePlayer& _player;
  const AISetup& _setup;
  Random _random;
  Send _send;
  // The rule by which the strategy plays now; null for none.
  const AIRule* _rule = nullptr;
  // What `_rule` allows.
  Actions _allowed;

 private:
  /// Whether the rule's conditions are met.
  bool holds(const AIRule& rule) const;
  void follow(const AIRule* rule);
  void rest(double until = std::numeric_limits<double>::infinity()) { _restsUntil = until; }
  void restForEnergy(double needed);
  double energyFor(const AIRule& rule) const;
  void begin();
  void continueCombo(const ComboScheduler& combo);
  void interruptCombo(const ComboScheduler& combo);
  bool summon();
  bool play();
  void aim();
  double tapTime(const ComboScheduler& combo);

  // What DualPlayerLogic::changes() was at the last step().
  int _knownChanges = 0;
  double _restsUntil = 0;
  // How many skills the running combo had when the next tap was planned, and the battle time of that tap.
  int _plannedFor = 0;
  double _nextTap = 0;
  // The running combo is long enough, so the strategy adds nothing to it.
  bool _isComboLongEnough = false;
  // The hero card to begin with next time, and whether the last step() has brought a hero.
  int _summonSlot = 0;
  bool _summoned = false;
  // Battle time from which the strategy may begin a combo.
  double _mayBeginFrom = 0;
  // The target when the strategy played last.
  const Unit* _lastTarget = nullptr;
};

}  // namespace qel
