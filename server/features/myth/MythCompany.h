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

/// What people and parties on the Moth Map are worth: the player's own heroes, those the map lends, and who blocks the
/// way. All of it grows with the player's own six: the map lends nobody more than they are worth.
///
/// A combat counts skills, too. Without them it is 0.4 attack + defence + health / 20, the bare strength.
class MythCompany {
 public:
  MythCompany(PlayerData& player, const MythRun& run) : _player(player), _world(player.world()), _run(run) {}

  // --- the run's place
  RowOf<"MythPoint"> point() const;
  const MythMapRow& map() const;
  /// The row of "MythFloor"; beyond the last one the last five come again and again.
  RowOf<"MythFloor"> floorRow(int floor) const;
  /// What a floor recommends.
  double recommended(int floor) const;
  bool endless() const { return point()["Endless"].integer() != 0; }
  int lastFloor() const;
  /// Far out in the open end there is nothing but Moth Dust.
  bool bringsGoods() const;
  /// The Moths that a party brings here.
  double coinsOf(const MythStageRow& stage) const { return bringsGoods() ? stage.coin : 0; }

  // --- perks and pins
  /// Of a perk that is no attribute: "tea", "rest" ...
  double perk(std::string_view feature) const;
  /// {HERO: {attrs, features}, ORSA, TEAM}: the sum of all perks and pins.
  Value effects() const;

  // --- the company
  /// The player's own hero behind a fighter, or null.
  Hero* own(std::string_view fighter) const;
  /// Who one of the player's own heroes is here; empty for somebody else's. A lead has a row of his own, and nobody
  /// comes along twice.
  std::string fighterOf(std::string_view hero) const;
  /// Whether somebody is along already, under whatever name.
  bool includes(std::string_view fighter) const;
  /// In full health, with all that he brings and all that he has found here.
  struct Member {
    UnitData unit;
    double combat = 0;
  };
  const Member& member(const std::string& fighter) const;
  /// Of somebody who is along, with the wounds he has: what he fights with, and what screens show.
  double combatOf(const std::string& fighter) const;
  /// Of all who stand in the team.
  double teamCombat() const;
  /// Who sets out: the map's own, then the player's strongest, then lent ones, six in all.
  std::vector<std::string> firstSix() const;
  /// Those who might join: the player's own, strongest first, or strangers.
  std::vector<std::string> others(bool owned) const;
  /// Everybody who stands, Guards in front, the lead always.
  std::map<std::string, std::string> bestTeam() const;
  int places() const;
  /// What the client reads into its model of the player.
  Value record() const;

  // --- parties
  /// In full health.
  double partyCombat(const MythStageRow& stage) const;
  /// {stageId, combat, coin, enemyStatus}; as many as the stage has, in full health.
  Value party(std::string_view stageId) const;
  PlayerSetup rivals(std::string_view stageId, const Value& enemyStatus) const;

  /// With the fighters who stand; `ids` learns who is who in the battle.
  BattleSetup battle(std::string_view stageId, const Value& enemyStatus, const std::map<std::string, std::string>& team,
                     Value& ids) const;

 private:
  Member make(const std::string& fighter) const;
  /// The combat of one of the player's heroes here, before what he finds on the way.
  double broughtAlong(const Hero& hero) const;
  /// The average of the player's six strongest; where he has fewer, the others count nothing.
  double ownStrength() const;
  void strengthen(UnitData& unit, const std::string& fighter) const;
  /// What takes the place of the fighter's unique skill once a pin has awakened it; empty until then.
  std::string awakenedUnique(std::string_view fighter) const;

  PlayerData& _player;
  World& _world;
  const MythRun& _run;
  // Asked for before; a change to the run wants another company.
  mutable std::map<std::string, Member> _members;
  mutable std::optional<double> _inherited, _ownStrength;
};

}  // namespace qel
