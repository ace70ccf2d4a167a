#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/RowOf.h"
#include "qel/battle/core/BattleSetup.h"
#include "qel/gameplay/myth/model/MythMapRow.h"
#include "qel/gameplay/myth/model/MythStageRow.h"
#include "server/core/Server.h"
#include "server/features/myth/MythRun.h"

namespace qel {

class Hero;

/// How strong all fighters on the Moth Map are: the player's own heroes, those that the map lends him, and enemies. The
/// strength of lent heroes follows from the player's six best ones.
///
/// A fighter's combat also counts his skills. Without them it is 0.4 attack + defence + health / 20, here called
/// strength.
class MythFighters {
 public:
  MythFighters(PlayerData& player, const MythRun& run) : _player(player), _world(player.world()), _run(run) {}

  // --- the run's map and floor
  RowOf<"MythPoint"> point() const;
  const MythMapRow& map() const;
  /// The row of "MythFloor" for a floor. On floors after the last row, the last five rows come in turn.
  RowOf<"MythFloor"> floorRow(int floor) const;
  /// The combat that a floor recommends.
  double recommendedCombat(int floor) const;
  bool endless() const { return point()["Endless"].integer() != 0; }
  int lastFloor() const;
  /// Whether the present floor gives other goods than Moth Dust. Far floors of an endless point don't.
  bool bringsGoods() const;
  /// How many Moths, a currency, a victory over a party of enemies gives on this floor.
  double coinsOf(const MythStageRow& stage) const { return bringsGoods() ? stage.coin : 0; }

  // --- perks, which last for all runs, and bonuses that were found in this one
  /// What all perks and bonuses add to a feature that is no attribute, for example "tea", which is healing.
  double perk(std::string_view feature) const;
  /// The sum of all perks and bonuses, {HERO: {attrs, features}, ORSA, TEAM}: for the chief, for the fighter Hestrel
  /// and for the whole team.
  Value effects() const;

  // --- the fighters who are on the map with the player
  /// The player's own hero behind a fighter, or null.
  Hero* ownHero(std::string_view fighter) const;
  /// The fighter, a row of "MythEnemy", who stands for one of the player's own heroes; empty when the player doesn't
  /// have that hero. Where a hero has two rows, one of them as a chief, it is the one in the run.
  std::string fighterOf(std::string_view hero) const;
  /// Whether the fighter's hero is in the run already, perhaps by another row.
  bool includes(std::string_view fighter) const;
  /// A fighter in full health, with all that the hero has outside the map and all bonuses of the run.
  struct Member {
    UnitData unit;
    double combat = 0;
  };
  const Member& member(const std::string& fighter) const;
  /// The combat of a fighter in the run with the health that he has left. Battles and screens use it.
  double combatOf(const std::string& fighter) const;
  /// The combat of the whole team.
  double teamCombat() const;
  /// The six fighters with whom a run begins: the map's chiefs, then the player's strongest heroes, then lent ones.
  std::vector<std::string> startingFighters() const;
  /// Fighters who could join: the player's own heroes, the strongest first, or without `owned` all others.
  std::vector<std::string> candidates(bool owned) const;
  /// {position: fighter} of the strongest fighters who are not beaten, always with the chief. Tanks stand in front.
  std::map<std::string, std::string> bestTeam() const;
  /// How many positions a team has.
  int places() const;
  /// What clients get of the fighters, the team and the items of the run.
  Value record() const;

  // --- parties of enemies
  /// The combat of a party in full health.
  double partyCombat(const MythStageRow& stage) const;
  /// A party in full health: {stageId, combat, coin, enemyStatus}.
  Value party(std::string_view stageId) const;
  /// The enemies of a party for a battle, with the health in `enemyStatus`; with full health when it is empty.
  PlayerSetup rivals(std::string_view stageId, const Value& enemyStatus) const;

  /// A battle with the fighters of `team` who are not beaten. `ids` gets {id in the battle: fighter}.
  BattleSetup battle(std::string_view stageId, const Value& enemyStatus, const std::map<std::string, std::string>& team,
                     Value& ids) const;

 private:
  Member makeMember(const std::string& fighter) const;
  /// The combat that one of the player's heroes has on this map, without bonuses of the run.
  double inheritedCombat(const Hero& hero) const;
  /// The average of inheritedCombat() for the player's six strongest heroes. If he has fewer, the missing ones count as
  /// 0.
  double averageOfBestSix() const;
  /// Adds all perks and bonuses to a fighter's attributes and skills.
  void strengthen(UnitData& unit, const std::string& fighter) const;
  /// The skill that replaces the fighter's unique skill once a bonus of the run has awakened it; "" until then.
  std::string awakenedUnique(std::string_view fighter) const;

  PlayerData& _player;
  World& _world;
  const MythRun& _run;
  // Results of earlier calls. They hold until the run changes, which takes a new MythFighters.
  mutable std::map<std::string, Member> _members;
  mutable std::optional<double> _inherited, _averageOfBestSix;
};

}  // namespace qel
