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

/// How strong everybody on the Moth Map is: the player's own heroes, those that the map lends, and enemies. The
/// strength of lent heroes follows from the player's six best.
///
/// A combat counts skills, too. Without them it is 0.4 attack + defence + health / 20, the bare strength.
class MythFighters {
 public:
  MythFighters(PlayerData& player, const MythRun& run) : _player(player), _world(player.world()), _run(run) {}

  // --- the run's map and floor
  RowOf<"MythPoint"> point() const;
  const MythMapRow& map() const;
  /// The row of "MythFloor"; beyond the last one the last five come again and again.
  RowOf<"MythFloor"> floorRow(int floor) const;
  /// The combat that a floor recommends.
  double recommendedCombat(int floor) const;
  bool endless() const { return point()["Endless"].integer() != 0; }
  int lastFloor() const;
  /// False on far floors of an endless point, where there is nothing but Moth Dust.
  bool bringsGoods() const;
  /// The Moths that a fight with a party of enemies brings on this floor.
  double coinsOf(const MythStageRow& stage) const { return bringsGoods() ? stage.coin : 0; }

  // --- perks and pins
  /// What all perks and pins add to a feature that is no attribute: "tea", "rest" ...
  double perk(std::string_view feature) const;
  /// {HERO: {attrs, features}, ORSA, TEAM}: the sum of all perks and pins.
  Value effects() const;

  // --- the company: the heroes who are on the map with the player
  /// The player's own hero behind a fighter, or null.
  Hero* ownHero(std::string_view fighter) const;
  /// The fighter, a row of "MythEnemy", who stands for one of the player's own heroes; empty when the player doesn't
  /// have that hero. Where a hero has two rows, one of them as a lead, it is the one in the company.
  std::string fighterOf(std::string_view hero) const;
  /// Whether this hero is in the company already, perhaps by another row.
  bool includes(std::string_view fighter) const;
  /// A fighter in full health, with everything that the hero has at home and has found on the map.
  struct Member {
    UnitData unit;
    double combat = 0;
  };
  const Member& member(const std::string& fighter) const;
  /// Combat of somebody in the company with the health that is left. Battles and screens use it.
  double combatOf(const std::string& fighter) const;
  /// Combat of everybody in the team.
  double teamCombat() const;
  /// The six with whom a run begins: the map's leads, then the player's strongest heroes, then lent ones.
  std::vector<std::string> startingFighters() const;
  /// Fighters who could join: the player's own heroes, the strongest first, or without `owned` all others.
  std::vector<std::string> candidates(bool owned) const;
  /// {position: fighter} of the strongest who are alive, always with the lead. Tanks stand in front.
  std::map<std::string, std::string> bestTeam() const;
  int places() const;
  /// The company as clients get it.
  Value record() const;

  // --- parties of enemies
  /// Combat of a party in full health.
  double partyCombat(const MythStageRow& stage) const;
  /// A party in full health: {stageId, combat, coin, enemyStatus}.
  Value party(std::string_view stageId) const;
  PlayerSetup rivals(std::string_view stageId, const Value& enemyStatus) const;

  /// A battle with those of `team` who are alive. `ids` gets {id in the battle: fighter}.
  BattleSetup battle(std::string_view stageId, const Value& enemyStatus, const std::map<std::string, std::string>& team,
                     Value& ids) const;

 private:
  Member makeMember(const std::string& fighter) const;
  /// The combat of one of the player's heroes here, before what he finds on the way.
  double inheritedCombat(const Hero& hero) const;
  /// The average of the player's six strongest; where he has fewer, the others count nothing.
  double averageOfBestSix() const;
  void strengthen(UnitData& unit, const std::string& fighter) const;
  /// What takes the place of the fighter's unique skill once a pin has awakened it; empty until then.
  std::string awakenedUnique(std::string_view fighter) const;

  PlayerData& _player;
  World& _world;
  const MythRun& _run;
  // Results of earlier calls. They hold until the run changes, which takes a new MythFighters.
  mutable std::map<std::string, Member> _members;
  mutable std::optional<double> _inherited, _averageOfBestSix;
};

}  // namespace qel
