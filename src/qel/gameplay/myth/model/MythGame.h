#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "qel/gameplay/grid/model/GridFloor.h"
#include "qel/gameplay/myth/model/MythAchieveMent.h"
#include "qel/gameplay/myth/model/MythGrow.h"
#include "qel/gameplay/myth/model/MythMap.h"
#include "qel/gameplay/myth/model/MythPlayer.h"
#include "qel/gameplay/myth/model/MythPoint.h"

namespace qel {

/// The rewards for a victory: Moth Dust, Moths, and points for the run's score.
struct VictoryRewards {
  std::int64_t dust = 0, moths = 0, score = 0;
};

enum class MythGrowLineType { kTypeNormal = 1, kTypeSecond = 2 };

struct MythGrowPage {
  std::string name;
  MythGrowLineType type = MythGrowLineType::kTypeNormal;
  std::vector<std::string> growList;
};

/// The Moth Map on the client: what lasts for all runs, and the open run.
///
/// Everything in it is updated in place, also on the next floor, so screens may keep references to it.
class MythGame {
 public:
  explicit MythGame(World& world);

  // --- the run
  /// Takes {gameInfo, player, cells, status}: the whole run, or what has changed in it.
  void synchronize(const Value& data);
  /// Forgets the run, which is over.
  void resetGameData();
  bool isOpen() const { return !getPointId().empty(); }
  MythPlayer& getMythPlayer() { return _player; }
  GridFloor& getFloor() { return _floor; }
  int getFloorLevel() const { return _info["floorLevel"].asInt(); }
  /// A sweep whose result the player still has to accept or refuse; null when there is none.
  const Value& getStatus() const { return _status; }
  std::string getMapId() const { return _info["mapId"].text(); }
  std::string getPointId() const { return _info["pointId"].text(); }
  /// The score so far.
  double getKill() const { return _info["score"].number(); }
  /// All fighters are defeated.
  bool getDie() const { return _info["die"].boolean(); }
  bool getWin() const { return _info["win"].boolean(); }
  bool getInfiniteMode() const { return _info["infinite"].boolean(); }
  int getKeys() const;
  /// The combat value of the team in the open run. Without a run, that of the team that would begin one on the map.
  double getCombat(std::string_view mapId);
  /// The rewards for a victory over `party`, {stageId, coin}, with what the player's perks add.
  VictoryRewards getVictoryRewards(const Value& party) const;
  int getMaxReviveCount() const;
  std::int64_t getCurReviveCost() const;
  /// Whether a fighter who is not defeated has no place in the team: in the saved one, or in `places`.
  bool getIsHaveUnTeamHero() { return getIsHaveUnTeamHero(_player.getTeam().getPlaces()); }
  bool getIsHaveUnTeamHero(const std::map<int, std::string>& places);

  // --- what lasts for all runs
  MythAchieveMent& getMythAchieveMent() { return _achieveMent; }
  /// How much Moth Dust the player has, with which he learns perks.
  std::int64_t getPerks() const;
  std::vector<MythMap> getMapList() const;
  std::vector<MythGrowPage> getGrowPageList() const;
  bool getGrowCanActive() const;
  bool getGrowCanUpLv() const;
  /// Runs that may still be begun today.
  int getTimes() const;
  /// The highest floor that the player has finished at a point; 0 for none.
  int getBestFloor(std::string_view pointId) const;
  bool isPassed(std::string_view pointId) const;
  bool isPointOpen(std::string_view pointId) const;
  /// The player has never been on the Moth Map.
  bool isFirstEnter() const;
  /// Whether the player can begin a run today, learn a new perk, or claim a reward for achievements.
  bool hasRedPoint() const { return getTimes() > 0 || getGrowCanActive() || checkCanGetReward(); }

  // --- rewards for achievements
  /// Whether the reward at `index`, from 1, was claimed.
  static bool getRewardState(int index, const Value& takenRewards);
  bool checkCanGetReward() const;
  /// Whether a reward for achievements can be claimed. `index` 0 stands for all maps together, then come the maps in
  /// order.
  bool checkDpCanGetRewardByIndex(int index) const;
  bool canTake(const MythGlobalDp& progress, int index) const;

 private:
  const Value& data() const;

  World& _world;
  MythPlayer _player;
  GridFloor _floor;
  MythAchieveMent _achieveMent;
  Value _info, _status;
  Connection _syncing;
};

}  // namespace qel
