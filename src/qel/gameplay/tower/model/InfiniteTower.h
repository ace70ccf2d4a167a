#pragma once

#include <set>
#include <string>
#include <string_view>

#include "legs/World.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/tower/model/TowerFloors.h"

namespace qel {

/// A player's run in the Hatbox Tower, for client and server: the floor, the team, and the heroes who were beaten
/// today. They can't fight again until tomorrow.
class InfiniteTower {
 public:
  explicit InfiniteTower(World& world);

  /// The player's present floor, from 1; 0 before the first visit.
  int getFloorLevel() const { return _floorLevel; }
  TowerFloor getFloor() const { return towerFloor(_world, std::max(_floorLevel, 1)); }
  /// False when the floor is still that of an earlier day. The server begins the new day when the player enters.
  bool hasBegunToday() const;
  /// Whether all heroes are beaten, so that the run is over until tomorrow.
  bool isOver() const { return _status != 0; }
  /// The highest floor that the player has ever reached.
  int getBest() const { return _highestFloor; }
  /// Keys found on this floor. They open its exit.
  int getKeys() const { return _keys; }
  /// Floors for which the player can still get rewards today.
  int getPaidLeft() const;
  const Team& getTeam() const { return _team; }

  /// 0 for a hero who was beaten today, 1 for all others, because they are healed after each fight.
  int getHp(std::string_view heroId) const { return _beatenHeroes.contains(heroId) ? 0 : 1; }
  int getBeatenCount() const { return static_cast<int>(_beatenHeroes.size()); }
  /// The id of the strongest hero among those who were beaten today; "" without any.
  std::string strongestBeaten() const;

  /// Whether a team is valid: it has heroes of the player who can still fight, each once, no more in a wave than the
  /// floor takes, and at least one in the first wave.
  bool allows(const Team& team) const;
  /// How many heroes can fight on this floor, in all waves together.
  int getPlaces() const;
  /// The team without its beaten heroes. The strongest others take their places, and `more` free places besides. All
  /// other places that the player has left free stay free.
  Team refilled(const Team& team, int more = 0) const;
  /// The strongest team of heroes who can still fight. Heroes of the floor's sect count for more.
  Team strongest() const;

  /// The combat value of a team in the tower, with bonuses that don't depend on its heroes.
  double getCombat(const Team& team) const;
  /// The combat value that this team needs on the floor against enemies of this difficulty, from 1 to 3.
  double getNeededCombat(const Team& team, int difficulty = kHardest) const;
  /// The bonus for a team's heroes of the floor's sect, as a share of the team's combat value.
  double getTeamBuffNum(const Team& team) const;

 private:
  void synchronize();
  /// The heroes who can still fight, the most useful on this floor first.
  std::vector<std::string> fitHeroes() const;

  World& _world;
  int _floorLevel = 0, _status = 0, _highestFloor = 0, _paidFloors = 0, _keys = 0;
  // When the run of the day began, in server seconds.
  std::int64_t _runBegan = 0;
  Team _team;
  std::set<std::string, std::less<>> _beatenHeroes;
  std::vector<Connection> _connections;
};

}  // namespace qel
