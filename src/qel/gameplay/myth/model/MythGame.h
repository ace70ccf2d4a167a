#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "qel/gameplay/grid/model/GridFloor.h"
#include "qel/gameplay/myth/model/MythAchieveMent.h"
#include "qel/gameplay/myth/model/MythPlayer.h"

namespace qel {

/// One of the three maps: a row of "MythMap".
class MythMap {
 public:
  MythMap(World& world, std::string_view id);
  std::string getId() const { return _row["Id"].text(); }
  int getIndex() const { return static_cast<int>(_row["Index"].integer()); }
  std::string getSceneId() const;
  std::string getTitle() const;
  std::string getImg() const { return _row["Img"].text(); }
  std::string getBattleMatrix() const { return _row["BattleMatrix"].text(); }
  const Value& getUnlockCondition() const { return _row["UnlockCondition"]; }
  const Value& getTasksList() const { return _row["DPTask"]; }
  /// The share of his strength that a hero of the player's brings along.
  double getInherit() const { return _row["Inherit"].number(1); }
  std::string getShowModel() const { return _row["ShowModel"].text(); }
  std::vector<std::string> getPoints() const;

 private:
  World& _world;
  const Value& _row;
};

/// A stretch of five floors: a row of "MythPoint".
class MythPoint {
 public:
  MythPoint(World& world, std::string_view id);
  std::string getId() const { return _row["Id"].text(); }
  std::string getName() const;
  const Value& getRoom() const { return _row["Room"]; }
  int getFirstFloor() const { return static_cast<int>(_row["First"].integer(1)); }
  bool isEndless() const { return _row["Endless"].integer() != 0; }
  /// What its last floor recommends.
  double getCombat() const;
  const Value& getCondition() const { return _row["Condition"]; }
  const Value& getFirstReward() const { return _row["FirstReward"]; }

 private:
  World& _world;
  const Value& _row;
};

enum class GrowPointState { kLockState, kUnLockState, kActiveState };
enum class MythGrowLineType { kTypeNormal = 1, kTypeSecond = 2 };

/// A perk: bought with Moth Dust, level by level, for all later runs. A row of "MythGrow".
class MythGrow {
 public:
  MythGrow(World& world, std::string_view id);
  std::string getId() const { return _row["Id"].text(); }
  std::string getIcon() const { return _row["Icon"].text(); }
  std::string getIconBg() const { return _row["IconBg"].text(); }
  std::string getName() const;
  /// What it does at a level, in words.
  std::string getDesc(int level) const;
  int getLevel() const;
  int getMaxLevel() const { return static_cast<int>(_row["MaxLevel"].integer()); }
  const Value& getUnlockCondition() const { return _row["UnlockCondition"]; }
  /// Of the next level; 0 when there is none.
  std::int64_t getCost() const;

  /// All that it builds on is learnt.
  bool isUnlock() const;
  GrowPointState getState() const;
  bool isPerksEnough() const;
  bool canActive() const { return getState() == GrowPointState::kUnLockState && isPerksEnough(); }
  bool canUpLv() const { return getState() == GrowPointState::kActiveState && getCost() > 0 && isPerksEnough(); }

 private:
  World& _world;
  const Value& _row;
};

struct MythGrowPage {
  std::string name;
  MythGrowLineType type = MythGrowLineType::kTypeNormal;
  std::vector<std::string> growList;
};

/// What the client knows of the Moth Map: what the player has there for good, and the run that is open.
///
/// Everything in it is updated in place, also on the next floor, so screens may hold on to it.
class MythGame {
 public:
  explicit MythGame(World& world);

  // --- the run
  /// {gameInfo, player, cells or floor, status}: the whole run or what has changed in it.
  void synchronize(const Value& data);
  /// There is none any more.
  void resetGameData();
  bool isOpen() const { return !getPointId().empty(); }
  MythPlayer& getMythPlayer() { return _player; }
  GridFloor& getFloor() { return _floor; }
  int getFloorLevel() const { return static_cast<int>(_info["floorLevel"].integer()); }
  /// A sweep that waits for an answer, or null.
  const Value& getStatus() const { return _status; }
  std::string getMapId() const { return _info["mapId"].text(); }
  std::string getPointId() const { return _info["pointId"].text(); }
  /// The score so far.
  double getKill() const { return _info["score"].number(); }
  /// Nobody stands any more.
  bool getDie() const { return _info["die"].boolean(); }
  bool getWin() const { return _info["win"].boolean(); }
  bool getInfiniteMode() const { return _info["infinite"].boolean(); }
  int getKeys() const;
  int getMaxReviveCount() const;
  std::int64_t getCurReviveCost() const;
  /// One of the company stands, and no place is his: of the saved team, or of one that is still being put in order.
  bool getIsHaveUnTeamHero() { return getIsHaveUnTeamHero(_player.getTeam().getPlaces()); }
  bool getIsHaveUnTeamHero(const std::map<int, std::string>& places);

  // --- for good
  MythAchieveMent& getMythAchieveMent() { return _achieveMent; }
  std::int64_t getPerks() const;
  std::vector<MythMap> getMapList() const;
  std::vector<MythGrowPage> getGrowPageList() const;
  bool getGrowCanActive() const;
  bool getGrowCanUpLv() const;
  /// Runs that may still be begun today.
  int getTimes() const;
  /// The highest floor reached on a stretch; 0 for none.
  int getBestFloor(std::string_view pointId) const;
  bool isPassed(std::string_view pointId) const;
  bool isPointOpen(std::string_view pointId) const;
  /// Nobody has ever been here.
  bool isFirstEnter() const;

  // --- prizes for finds
  /// The one at that place, from 1, was taken.
  static bool getRewardState(int index, const Value& takenRewards);
  bool checkCanGetReward() const;
  /// 0 is the track of all maps, then the maps in their order.
  bool checkDpCanGetRewardByIndex(int index) const;
  bool canTake(const MythGlobalDp& track, int index) const;

 private:
  const Value& data() const;

  World& _world;
  MythPlayer _player;
  GridFloor _floor;
  MythAchieveMent _achieveMent;
  Value _info, _status;
  std::vector<Connection> _connections;
};

}  // namespace qel
