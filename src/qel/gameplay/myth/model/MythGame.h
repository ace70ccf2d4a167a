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

/// What a victory brings.
struct MythSpoils {
  std::int64_t dust = 0, moths = 0, score = 0;
};

enum class MythGrowLineType { kTypeNormal = 1, kTypeSecond = 2 };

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
  int getFloorLevel() const { return _info["floorLevel"].asInt(); }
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
  /// Of the team in the open run; before one, of the team that would set out on the map.
  double getCombat(std::string_view mapId);
  /// Over a party {stageId, coin}, with what perks add.
  MythSpoils getSpoils(const Value& party) const;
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
  /// The highest floor that was finished on a stretch; 0 for none.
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
  Connection _syncing;
};

}  // namespace qel
