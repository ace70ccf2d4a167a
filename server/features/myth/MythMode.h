#pragma once

#include "protocol/myth.h"
#include "server/features/grid/GridPlay.h"
#include "server/features/myth/MythFighters.h"
#include "server/features/myth/MythRun.h"

namespace qel {

/// The Moth Map's own rules for its maps of cells: what lies on a floor, what fights cost and give, and what follows
/// after a floor.
///
/// The constructor reads `run` from the player's data. After a change to it, call store().
class MythMode : public GridMode {
 public:
  static constexpr const char* kName = "myth";

  explicit MythMode(PlayerData& player);

  MythRun run;
  /// The strength of all fighters. Call this again after each change of the run or of the player's perks, because
  /// MythFighters keeps its results.
  MythFighters fighters() const { return MythFighters(_player, run); }
  void store();

  /// Makes the run's next floor, with all its elements.
  GridFloor makeFloor();
  /// Everything the client knows of the run; null when there is none.
  Value state(GridPlay& play);
  Value gameInfo() const;
  /// Ends the run.
  protocol::myth::RunResult endRun(GridPlay& play);
  /// Counts a deed for the map's achievements and for all other tasks.
  void did(std::string_view kind, double times = 1, const std::vector<std::string_view>& with = {});
  /// 0 if the team is valid, else the ResultCode to refuse it with.
  int checkTeam(const std::map<std::string, std::string>& team) const;
  static std::map<std::string, std::string> readTeam(const Value& team);
  static Value writeTeam(const std::map<std::string, std::string>& places);
  void add(const std::string& fighter, double extraRage);
  /// Gives the player exactly these goods, without what perks add, and notes them for the result of the run.
  Value giveExactly(const Value& goods);
  /// The achievements that were completed since this object was made: {id, currentValue, targetValue}.
  const Value& newAchievements() const { return _newAchievements; }

  GridTables tables() const override;
  bool pay(const Value& costs) override;
  Value give(const Value& reward) override;
  int keys() const override;
  double changeHp(double share, bool onlyWeakest) override;
  void changeAnger(double amount) override;
  void addBuff(GridPlay& play) override;
  bool needsHealing(GridPlay& play) override;
  double withHealingBonus(double share) const override { return share * (1 + fighters().perk("tea")); }
  bool recover(GridPlay& play, const GridElement& element) override;
  int join(GridPlay& play, GridElement& element, int index) override;
  int pick(GridPlay& play, GridElement& element) override;
  void decideContent(GridElement& element) override;
  void countAction(std::string_view action, ElementType with) override;
  Value robotInfo(const GridElement& enemy) override;
  Answer prepareFight(const GridElement& enemy, int index, const Value& team) override;
  BattleSetup battle(const Value& prepared) override;
  Value reward(const GridElement& enemy, int index, const GridFight& fight) override;
  void applyFight(GridPlay& play, GridElement& enemy, int index, const GridFight& fight, const Value& reward) override;
  Value team() const override;
  int floorUp(GridPlay& play) override;
  void addChanges(Value& changes) override;
  bool mayAct(std::string_view /*action*/) const override { return !run.areAllBeaten(); }

 private:
  double extraDust(const GridFight& fight) const;
  /// The rewards for a fight by the tables, without what perks add.
  Value rewardsByTable(const GridElement& enemy, int index, const GridFight& fight) const;
  /// Goods with what perks add, rounded down. `fractions` keeps the rest for the next goods of this kind.
  Value withPerks(Value found, std::map<std::string, double>& fractions) const;

  PlayerData& _player;
  // The run as it was stored.
  Value _before;
  // The achievements that were completed since this object was made.
  Value _newAchievements = Value::list();
};

}  // namespace qel
