#pragma once

#include <string>
#include <vector>

#include "qel/battle/core/BattleSetup.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/grid/model/GridFloor.h"
#include "server/core/Server.h"

namespace qel {

class GridPlay;

/// The type of goods that never leave the map.
inline constexpr int kMapGoods = static_cast<int>(RewardType::kMythGrow);
/// A list with one entry of the type kMapGoods.
Value mapGoods(std::string_view code, double amount);

/// How a fight on the map went, by the server's own battle.
struct GridFight {
  struct Unit : BattleSummary::Fighter {
    // The fighter's place, from 1. The places of a second wave follow those of the first.
    int pos = 0;
    template <class F>
    void fields(F& f) {
      BattleSummary::Fighter::fields(f);
      f("pos", pos);
    }
  };
  bool win = false;
  // Sorted by their places.
  std::vector<Unit> playerUnitStatus, enemyUnitStatus;
  FIELDS(win, playerUnitStatus, enemyUnitStatus)
};

/// Base of the rules that a mode adds to a map of cells: its tables, its goods and its fights. GridPlay checks every
/// action and changes the cells; it asks the mode for everything else.
///
/// Goods are {type, code, amount}. Among those of the type kMapGoods, code "0" is the mode's currency, all others are
/// items such as keys.
class GridMode {
 public:
  virtual ~GridMode() = default;
  virtual GridTables tables() const = 0;

  // --- goods
  /// Pays all of the costs, or nothing. False when something is missing.
  virtual bool pay(const Value& costs) = 0;
  /// Gives the player goods, and returns what he really got. `reward` is a list of goods, or the id of a row of
  /// "Reward".
  virtual Value give(const Value& reward) = 0;
  /// How many keys the player has on this floor.
  virtual int keys() const = 0;

  /// Whether the player may do this action now. Most actions need a hero who can still fight.
  virtual bool mayAct(std::string_view /*action*/) const { return true; }

  // --- the heroes in the run
  /// Heals or hurts the heroes by a share of their full health; with `onlyWeakest`, only the one with the least.
  /// Returns the share that was really given or taken.
  virtual double changeHp(double share, bool /*onlyWeakest*/) { return share; }
  /// Adds rage to the heroes, or takes it away.
  virtual void changeAnger(double /*amount*/) {}
  /// Gives a random bonus that the player doesn't have yet, or something else when there is none left.
  virtual void addBuff(GridPlay& /*play*/) {}
  /// Whether any hero needs healing. If not, this shows the player a tip, and he pays nothing.
  virtual bool needsHealing(GridPlay& /*play*/) { return true; }
  /// The share of health that an element heals in this mode, with all bonuses; `share` is that of the table.
  virtual double withHealingBonus(double share) const { return share; }
  /// Lets an element heal the heroes. False leaves the element on the map, because nobody needs it.
  virtual bool recover(GridPlay& play, const GridElement& element);
  /// Lets a hero join the run: number `index` of those whom the element offers, from 1. Returns 0, or the code to
  /// refuse with.
  virtual int join(GridPlay& play, GridElement& element, int index);
  /// Picks up an element that only this mode knows. Returns 0, or the code to refuse with.
  virtual int pick(GridPlay& play, GridElement& element);
  /// Called when an element can be seen for the first time. The mode can now decide who or what it offers.
  virtual void decideContent(GridElement& /*element*/) {}
  /// Called when an action has succeeded, for modes whose tasks count actions. `element` is the type of what lay on the
  /// cell before.
  virtual void countAction(std::string_view /*action*/, ElementType /*element*/) {}

  // --- fights. Where an element offers several parties of enemies, `index` is the one that the player chose, from 1.
  /// What the popup before the fight shows of each party: a list of records such as {combat, score, perks, coin}.
  virtual Value robotInfo(const GridElement& enemy) = 0;
  /// The data from which client and server make their battle. Refuses a team that is empty, or has heroes who are not
  /// the player's or can't fight.
  virtual Answer prepareFight(const GridElement& enemy, int index, const Value& team) = 0;
  /// The battle for the data that prepareFight() has returned.
  virtual BattleSetup battle(const Value& prepared) = 0;
  /// The rewards for this fight. This function only works them out; applyFight() gives them.
  virtual Value reward(const GridElement& enemy, int index, const GridFight& fight) = 0;
  /// The stars of a fight, in modes that have any.
  virtual int stars(const GridElement& /*enemy*/, int /*index*/, const GridFight& /*fight*/) const { return 0; }
  /// Called when the result of a fight is final: stores the heroes' health, gives rewards, counts the fight for tasks.
  /// Afterwards GridPlay removes a beaten enemy.
  virtual void applyFight(GridPlay& play, GridElement& enemy, int index, const GridFight& fight,
                          const Value& reward) = 0;
  /// Whether the player may refuse the result of a sweep, to fight by hand instead.
  virtual bool mayRefuseSweep() const { return true; }
  /// The team for automatic fights when the player chose none.
  virtual Value team() const = 0;
  /// Whether the combo of the day can be made in this mode's fights.
  virtual bool hasDailyCombo() const { return false; }

  /// Called when the player goes through the exit. Enters the next floor, or ends the run. Returns 0, or the code to
  /// refuse with.
  virtual int floorUp(GridPlay& play) = 0;
  /// Adds the mode's own changes to an answer's "d", beside "cells".
  virtual void addChanges(Value& /*changes*/) {}
};

}  // namespace qel
