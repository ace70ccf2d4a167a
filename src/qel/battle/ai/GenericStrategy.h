#pragma once

#include <limits>

#include "qel/battle/ai/AutoStrategy.h"
#include "qel/battle/core/BattlePlayer.h"

namespace qel {

/// Plays by the rules of the table "AI": the first rule whose conditions hold decides what to do and in which order.
class GenericStrategy : public AutoStrategy {
 public:
  GenericStrategy(DualPlayerLogic& logic, BattlePlayer& player, std::int64_t seed, Send send);
  void step() override;
  double restsUntil() const override { return _looked == _logic.changes() ? _restsUntil : 0; }
  bool isAboutToOpen() const override;

 protected:
  struct Choice {
    Unit* actor = nullptr;
    // 0 is the unique skill.
    int window = 0;
    explicit operator bool() const { return actor != nullptr; }
  };

  /// What to play next, by the rule in force. At most one draw.
  virtual Choice choose();
  /// A new chance to begin something.
  virtual void idle() {}
  virtual const AIRule* ruleInForce() const;
  /// Nothing could be begun.
  virtual void stuck() {}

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
  // In force
  const AIRule* _rule = nullptr;
  // By that rule
  Actions _may;

 private:
  bool holds(const AIRule& rule) const;
  void follow(const AIRule* rule);
  void rest(double until = std::numeric_limits<double>::infinity()) { _restsUntil = until; }
  void restForEnergy(double needed);
  double energyFor(const AIRule& rule) const;
  void begin();
  void goOn(const ComboScheduler& combo);
  void breakIn(const ComboScheduler& combo);
  bool summon();
  bool play();
  void aim();
  double tapTime(const ComboScheduler& combo);

  // The battle's changes when it last looked.
  int _looked = 0;
  double _restsUntil = 0;
  // Skills of the running combo for which the next tap is planned.
  int _planned = 0;
  double _tap = 0;
  // With this combo as it is.
  bool _content = false;
  int _summonSlot = 0;
  bool _summoned = false;
  // Begins nothing before that time.
  double _patience = 0;
  const Unit* _aimed = nullptr;
};

}  // namespace qel
