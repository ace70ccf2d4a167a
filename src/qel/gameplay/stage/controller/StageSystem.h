#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "protocol/stage.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

class HardStagePoint;

/// The campaign for the screens: what can be done at its points, and the requests for it. Battles are StageFights'.
class StageSystem : public Actor {
 public:
  explicit StageSystem(Client& client);

  BaseStage* getStage(std::string_view type) const { return stages().getStage(type); }
  BaseStageMap* getMapById(std::string_view id) const { return stages().getMapById(id); }
  BaseStagePoint* getPointById(std::string_view id) const { return stages().getPointById(id); }
  bool isPointCanWipeOnce(std::string_view pointId) const;
  /// How many sweeps the big button does now, and how many the small one.
  int getSweepTimes(const BaseStagePoint& point) const;
  int getSweepOnce() const;
  /// Map by map, without those that have nothing to show.
  struct FastMap {
    const BaseStageMap* map;
    std::vector<const BaseStagePoint*> pointList;
  };
  /// All points that were won.
  std::vector<FastMap> getFastSweepList(std::string_view stageType) const;
  /// Open points that still keep a star back.
  std::vector<FastMap> getFastChallengeList(std::string_view stageType) const;

  /// Into the battle of a point. Without a team or stamina it says so, and where there is more.
  void requestEnter(const std::string& pointId);
  /// EVT_STAGE_WIPE_SUCC tells what it gave.
  void requestWipe(const std::string& pointId, int times, const WipeTarget& target = {});
  void requestOpenMapBox(const std::string& mapId, int stars);
  void requestOpenPointBox(const std::string& pointId);
  /// The one that ran there.
  void requestOpenRunBox(const std::string& pointId);
  /// What the audience of a gala chapter has thrown on the stage today.
  void requestMapDiamond(const std::string& mapId);
  /// More tries at the gala, if the player likes the price.
  void offerTries(const BaseStagePoint& point);
  /// For the first victory of a hard point, or for all its stars.
  void requestHardPointReward(const std::string& pointId, protocol::stage::HardReward kind);
  /// Whatever waits on a map of Storm Night.
  void requestOneKeyGetReward(const std::string& mapId);
  void requestOneKeyGetHardReward(const std::string& mapId);
  /// There is stamina for a fight; if not, says where there is more.
  bool canPay(const BaseStagePoint& point);
  /// Buys the tries of an elite point anew.
  void requestResetPointTimes(const std::string& pointId);

  /// Heroes who join with a won fight are introduced later: the next map with time for it takes one after another, but
  /// nobody whom the player has raised meanwhile.
  void noteNewcomers(const Rewards& won);
  bool hasNewcomers();
  std::optional<Reward> takeNewcomer();
  /// A chapter that was just won is celebrated when the player comes to its map, also after one more fight.
  void noteWonMap(const std::string& mapId) { _wonMap = mapId; }
  bool takeWonMap(std::string_view mapId) { return std::exchange(_wonMap, {}) == mapId; }

  /// What would make the team of a point stronger most; with nothing left to spend, where a weak one earns more.
  std::optional<GrowthTip> getGrowthTip(const BaseStagePoint& point) const;
  /// What helps whoever lost: ways to make a team stronger at once, the biggest gain first, then where to earn more;
  /// at most three, and nothing that the fight would not notice. Whoever was strong enough is sent to the next lesson
  /// first.
  std::vector<GrowthTip> getFailedShowFuncList(std::string_view pointId, std::string_view teamType) const;

 private:
  std::vector<GrowthTip> growthTips(const BaseStagePoint* point, std::string_view teamType) const;
  std::vector<FastMap> pointsThat(std::string_view stageType, bool (*fit)(const BaseStagePoint&)) const;
  Stages& stages() const { return world().get<Stages>(); }
  /// False when the gala's tries are used up; then it offers more.
  bool hasTries(const BaseStagePoint& point);
  void enterWithTwoTeams(const HardStagePoint& point);
  /// What most requests do with their answer.
  std::function<void(const protocol::stage::Given&)> showRewards();

  Rewards _newcomers;
  std::string _wonMap;
};

}  // namespace qel
