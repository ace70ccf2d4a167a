#pragma once

#include <set>
#include <string>
#include <string_view>

#include "legs/World.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/tower/model/TowerFloors.h"

namespace qel {

/// A player's climb, as far as both sides know it: the floor, the team, and who has folded today.
class InfiniteTower {
 public:
  explicit InfiniteTower(World& world);

  /// From 1; 0 before the first visit.
  int getFloorLevel() const { return _floorLevel; }
  TowerFloor getFloor() const { return towerFloor(_world, std::max(_floorLevel, 1)); }
  /// False when the floor is still that of an earlier day: the server begins the new one when somebody enters.
  bool hasBegunToday() const;
  /// Nobody stands any more, until tomorrow.
  bool isOver() const { return _status != 0; }
  int getBest() const { return _best; }
  /// For the way out of this floor.
  int getKeys() const { return _keys; }
  /// Floors that still pay today.
  int getPaidLeft() const;
  const Team& getTeam() const { return _team; }

  /// 0 for who has folded today, else 1: whoever stands is fresh again after each fight.
  int getHp(std::string_view heroId) const { return _folded.contains(heroId) ? 0 : 1; }
  int getFoldedCount() const { return static_cast<int>(_folded.size()); }
  /// The strongest of the folded; "" when all stand.
  std::string strongestFolded() const;

  /// Owned heroes who stand, each once, not too many a wave, and somebody in the first.
  bool allows(const Team& team) const;
  /// How many the floor takes, in all its teams.
  int getPlaces() const;
  /// The team without whoever has folded. The strongest who stand move up into their places and into `more` others:
  /// whom the player left out stays out.
  Team filled(const Team& team, int more = 0) const;
  /// The strongest who stand; those of the floor's school count for more.
  Team strongest() const;

  /// How strong a team is here, with what any line-up has on top of its heroes.
  double getCombat(const Team& team) const;
  /// What this team needs on the floor, against the party of a hat.
  double getNeeded(const Team& team, int hat = kTallHat) const;
  /// What the floor's school adds to a team: a share of its strength.
  double getTeamBuffNum(const Team& team) const;

 private:
  void synchronize();
  /// Whom one would rather have: by strength on this floor.
  std::vector<std::string> standing() const;

  World& _world;
  int _floorLevel = 0, _status = 0, _best = 0, _paid = 0, _keys = 0;
  // A moment of it.
  std::int64_t _day = 0;
  Team _team;
  std::set<std::string, std::less<>> _folded;
  std::vector<Connection> _connections;
};

}  // namespace qel
