#pragma once

#include "protocol/myth.h"
#include "server/features/grid/GridPlay.h"
#include "server/features/myth/MythCompany.h"
#include "server/features/myth/MythRun.h"

namespace qel {

/// The Moth Map on its grid: what lies on a floor, what a fight costs and brings, and where it goes on.
///
/// Reads the run from the player's data when it is made. After a change to `run`, call store().
class MythMode : public GridMode {
 public:
  static constexpr const char* kName = "myth";

  explicit MythMode(PlayerData& player);

  MythRun run;
  /// Call it again after every change to the company, its pins or its perks, because a MythCompany keeps its results.
  MythCompany company() const { return MythCompany(_player, run); }
  void store();

  /// A new floor, and all that waits on it.
  GridFloor makeFloor();
  /// Everything the client knows of the run; null when there is none.
  Value state(GridPlay& play);
  Value gameInfo() const;
  /// Ends the run.
  protocol::myth::RunResult goHome(GridPlay& play);
  /// Counts a deed for the map's tasks, see MythFinds, and for all others.
  void did(std::string_view kind, double times = 1, const std::vector<std::string_view>& with = {});
  /// 0 if the company can fight in this team, else the ResultCode to refuse with.
  int checkTeam(const std::map<std::string, std::string>& team) const;
  static std::map<std::string, std::string> readTeam(const Value& team);
  static Value writeTeam(const std::map<std::string, std::string>& places);
  void add(const std::string& fighter, double extraFlair);
  /// Gives the player exactly these goods, without what perks add. The list at the run's end has them, too.
  Value bring(const Value& goods);
  /// The finds that were completed just now: {id, currentValue, targetValue}.
  const Value& completed() const { return _done; }

  GridTables tables() const override;
  bool pay(const Value& costs) override;
  Value give(const Value& reward) override;
  int keys() const override;
  double changeHp(double share, bool onlyWeakest) override;
  void changeAnger(double amount) override;
  void addBuff(GridPlay& play) override;
  bool needsHealing(GridPlay& play) override;
  double withHealingBonus(double share) const override { return share * (1 + company().perk("tea")); }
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
  bool mayAct(std::string_view /*action*/) const override { return !run.fallen(); }

 private:
  double dustForAll(const GridFight& fight) const;
  /// What a fight brings by the tables, without what perks add.
  Value spoils(const GridElement& enemy, int index, const GridFight& fight) const;
  /// Goods with what perks add, rounded down. `fractions` keeps the rest for the next goods of this kind.
  Value withPerks(Value found, std::map<std::string, double>& fractions) const;

  PlayerData& _player;
  // The run as it was stored.
  Value _before;
  // Finds that were completed.
  Value _done = Value::list();
};

}  // namespace qel
