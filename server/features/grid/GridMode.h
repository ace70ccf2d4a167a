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
/// One entry of them.
Value mapGoods(std::string_view code, double amount);

/// How a fight on the map went, by the server's own battle.
struct GridFight {
  struct Unit : BattleSummary::Fighter {
    // Where it stood; a second team goes on counting behind the first.
    int pos = 0;
    template <class F>
    void fields(F& f) {
      BattleSummary::Fighter::fields(f);
      f("pos", pos);
    }
  };
  bool win = false;
  // By their places
  std::vector<Unit> playerUnitStatus, enemyUnitStatus;
  FIELDS(win, playerUnitStatus, enemyUnitStatus)
};

/// What a mode brings to the common map: its tables, its goods and its fights. GridPlay checks every action and knows
/// what it does to the patches; it asks here for everything else.
///
/// Goods are entries {type, code, amount}. Of kMapGoods, code "0" is the mode's dust, any other code one
/// of its items, such as the key.
class GridMode {
 public:
  virtual ~GridMode() = default;
  virtual GridTables tables() const = 0;

  // --- goods
  /// All of it or nothing.
  virtual bool pay(const Value& costs) = 0;
  /// Answers what arrived. `reward` may also be the id of a row of "Reward".
  virtual Value give(const Value& reward) = 0;
  virtual int keys() const = 0;

  /// Whether anybody is left to do this.
  virtual bool mayAct(std::string_view /*action*/) const { return true; }

  // --- the company. `one` helps whoever needs it most.
  /// Answers the share by which it really went.
  virtual double changeHp(double share, bool /*one*/) { return share; }
  virtual void changeAnger(double /*amount*/) {}
  /// A bonus that isn't held yet, or something for it when there is none left.
  virtual void addBuff(GridPlay& /*play*/) {}
  /// Whether somebody would be healed. Who needs nothing hears so, and pays for nothing.
  virtual bool needsTea(GridPlay& /*play*/) { return true; }
  /// What a cup that heals this share really heals here.
  virtual double teaHeals(double share) const { return share; }
  /// A cup of tea, or whatever gets somebody up here. False leaves it there.
  virtual bool recover(GridPlay& play, const GridElement& element);
  /// Somebody joins: the place in what the element offers, from 1. 0, or why not.
  virtual int join(GridPlay& play, GridElement& element, int index);
  /// Picks up what only this mode knows. 0, or why not.
  virtual int pick(GridPlay& play, GridElement& element);
  /// A patch was opened, and this can be seen from now on: the time to decide what it offers.
  virtual void appears(GridElement& /*element*/) {}
  /// An action has succeeded with what lay there before it, for whoever counts such things.
  virtual void acted(std::string_view /*action*/, ElementType /*with*/) {}

  // --- fights. `index` from 1 names one of those to choose from.
  /// What the popup before the fight tells of each, by index: {combat, score, perks, coin}.
  virtual Value robotInfo(const GridElement& enemy) = 0;
  /// All that client and server make their battle of, or a refusal: of strangers, of the folded, of an empty team.
  virtual Answer prepare(const GridElement& enemy, int index, const Value& team) = 0;
  virtual BattleSetup battle(const Value& prepared) = 0;
  /// What this fight pays, before it counts. Changes nothing.
  virtual Value reward(const GridElement& enemy, int index, const GridFight& fight) = 0;
  /// How well it was won, where a mode counts that.
  virtual int stars(const GridElement& /*enemy*/, int /*index*/, const GridFight& /*fight*/) const { return 0; }
  /// The fight counts: wounds, pay, deeds. A beaten enemy leaves afterwards.
  virtual void fought(GridPlay& play, GridElement& enemy, int index, const GridFight& fight, const Value& reward) = 0;
  /// Whether a sweep that went badly may be taken back, to fight by hand instead.
  virtual bool mayRefuseSweep() const { return true; }
  /// The team with which the automatic fights when nobody chose one.
  virtual Value team() const = 0;
  /// Whether the chain of the day can be danced in its fights.
  virtual bool hasDailyCombo() const { return false; }

  /// Through the open door: GridPlay::enter the next floor, or end the run. 0, or why not.
  virtual int floorUp(GridPlay& play) = 0;
  /// Adds the mode's own changes to an answer's "d", beside "cells".
  virtual void report(Value& /*changes*/) {}
};

}  // namespace qel
