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
/// A list with one entry of such goods.
Value mapGoods(std::string_view code, double amount);

/// How a fight on the map went, by the server's own battle.
struct GridFight {
  struct Unit : BattleSummary::Fighter {
    // The fighter's place. The places of a second team follow behind those of the first.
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

/// What a mode brings to the common map: its tables, its goods and its fights. GridPlay checks every action and knows
/// what it does to the cells; it asks here for everything else.
///
/// Goods are {type, code, amount}. Of kMapGoods, code "0" is the mode's currency, others are items like the key.
class GridMode {
 public:
  virtual ~GridMode() = default;
  virtual GridTables tables() const = 0;

  // --- goods
  /// Pays all of the costs, or nothing. False when something is missing.
  virtual bool pay(const Value& costs) = 0;
  /// Answers what arrived. `reward` may also be the id of a row of "Reward".
  virtual Value give(const Value& reward) = 0;
  virtual int keys() const = 0;

  /// Whether the player has any hero left to do this.
  virtual bool mayAct(std::string_view /*action*/) const { return true; }

  // --- the heroes in the run. With `onlyWeakest`, only the hero who needs it most is healed.
  /// Returns the share of health that was really given or taken.
  virtual double changeHp(double share, bool /*onlyWeakest*/) { return share; }
  virtual void changeAnger(double /*amount*/) {}
  /// Gives a bonus that the player doesn't have yet, or something else when there is none left.
  virtual void addBuff(GridPlay& /*play*/) {}
  /// Whether tea would heal anybody. If not, the player is told so and pays nothing.
  virtual bool needsHealing(GridPlay& /*play*/) { return true; }
  /// The share of health that tea really heals in this mode.
  virtual double withHealingBonus(double share) const { return share; }
  /// Uses up an element that heals, such as tea. False leaves the element on the map.
  virtual bool recover(GridPlay& play, const GridElement& element);
  /// Lets a hero join: `index` is the place in what the element offers, from 1. Returns 0, or the code to refuse with.
  virtual int join(GridPlay& play, GridElement& element, int index);
  /// Picks up an element that only this mode knows. Returns 0, or the code to refuse with.
  virtual int pick(GridPlay& play, GridElement& element);
  /// Called when an element can be seen for the first time. The mode can now decide what it offers.
  virtual void decideContent(GridElement& /*element*/) {}
  /// Called when an action has succeeded, for modes that count such things. `element` is what lay there before it.
  virtual void countAction(std::string_view /*action*/, ElementType /*element*/) {}

  // --- fights. `index`, from 1, is the one that the player chose where an enemy offers several.
  /// What the popup before the fight tells of each choice, by index: {combat, score, perks, coin}.
  virtual Value robotInfo(const GridElement& enemy) = 0;
  /// The data from which client and server make their battle. Refuses a team that is empty, or has heroes who are not
  /// the player's or can't fight.
  virtual Answer prepareFight(const GridElement& enemy, int index, const Value& team) = 0;
  virtual BattleSetup battle(const Value& prepared) = 0;
  /// What this fight pays, before it counts. Changes nothing.
  virtual Value reward(const GridElement& enemy, int index, const GridFight& fight) = 0;
  /// The stars of a fight, in modes that have any.
  virtual int stars(const GridElement& /*enemy*/, int /*index*/, const GridFight& /*fight*/) const { return 0; }
  /// Called when a fight counts: stores wounds, gives rewards, reports deeds. A beaten enemy is removed afterwards.
  virtual void applyFight(GridPlay& play, GridElement& enemy, int index, const GridFight& fight,
                          const Value& reward) = 0;
  /// Whether a sweep that went badly may be taken back, to fight by hand instead.
  virtual bool mayRefuseSweep() const { return true; }
  /// The team for automatic fights when the player chose none.
  virtual Value team() const = 0;
  /// Whether the combo of the day can be made in this mode's fights.
  virtual bool hasDailyCombo() const { return false; }

  /// Goes through the open door: enters the next floor, or ends the run. Returns 0, or the code to refuse with.
  virtual int floorUp(GridPlay& play) = 0;
  /// Adds the mode's own changes to an answer's "d", beside "cells".
  virtual void addChanges(Value& /*changes*/) {}
};

}  // namespace qel
