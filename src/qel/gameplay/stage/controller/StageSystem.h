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

/// The campaign as screens need it: what the player can do at its points, and the requests for that. StageFights runs
/// the battles.
class StageSystem : public Actor {
 public:
  explicit StageSystem(Client& client);

  BaseStage* getStage(std::string_view type) const { return stages().getStage(type); }
  BaseStageMap* getMapById(std::string_view id) const { return stages().getMapById(id); }
  BaseStagePoint* getPointById(std::string_view id) const { return stages().getPointById(id); }
  bool isPointCanWipeOnce(std::string_view pointId) const;
  /// How many fights the big sweep button does now at this point.
  int getBigSweep(const BaseStagePoint& point) const;
  /// How many fights the small sweep button does.
  int getSmallSweep() const;
  /// A map with those of its points that a list shows. Maps without such points are left out.
  struct FastMap {
    const BaseStageMap* map;
    std::vector<const BaseStagePoint*> pointList;
  };
  /// All points that were won.
  std::vector<FastMap> getFastSweepList(std::string_view stageType) const;
  /// Open points where a star is still missing.
  std::vector<FastMap> getFastChallengeList(std::string_view stageType) const;

  /// Starts the battle of a point, or tells the player what is missing, such as a team or stamina.
  void requestEnter(const std::string& pointId);
  /// Sweeps a point: the player gets the rewards of `times` fights without a battle. EVT_STAGE_WIPE_SUCC says what the
  /// sweep gave.
  void requestWipe(const std::string& pointId, int times, const WipeTarget& target = {});
  void requestOpenMapBox(const std::string& mapId, int stars);
  void requestOpenPointBox(const std::string& pointId);
  /// Opens the wandering box that stands at a point.
  void requestOpenRunBox(const std::string& pointId);
  /// Claims today's diamonds of an elite map.
  void requestMapDiamond(const std::string& mapId);
  /// Asks whether the player wants to buy more tries at an elite point.
  void offerTries(const BaseStagePoint& point);
  /// Claims a hard point's reward for the first victory, or for all its stars.
  void requestHardPointReward(const std::string& pointId, protocol::stage::HardReward kind);
  /// Claims everything that is ready on a main or elite map.
  void requestOneKeyGetReward(const std::string& mapId);
  /// Claims everything that is ready on a hard map.
  void requestOneKeyGetHardReward(const std::string& mapId);
  /// Whether the player has the stamina for a fight. If not, a popup shows where to get more.
  bool canPay(const BaseStagePoint& point);
  /// Buys more tries at an elite point.
  void requestResetPointTimes(const std::string& pointId);

  /// Notes the heroes won in a fight, so that a map can introduce them later, one after another, even after a restart.
  /// Heroes that the player has developed meanwhile are left out.
  void noteNewHeroes(const Rewards& won);
  bool hasNewHeroes() const { return !newHeroes().empty(); }
  std::optional<Reward> takeNewHero();
  /// Notes that a map was just passed. The map celebrates when the player comes back to it, even after another fight.
  void noteWonMap(const std::string& mapId) { _wonMap = mapId; }
  bool takeWonMap(std::string_view mapId) { return std::exchange(_wonMap, {}) == mapId; }

  /// The tip that would strengthen the team for this point most. If the player can't pay for anything, and the team is
  /// weak, a tip that says where to earn more.
  std::optional<GrowthTip> getGrowthTip(const BaseStagePoint& point) const;
  /// At most three tips after a defeat: ways to strengthen the team at once, the biggest gain first, then where to earn
  /// more. If the team was strong enough, the first tip leads to the next practice fight.
  std::vector<GrowthTip> getFailedShowFuncList(std::string_view pointId, std::string_view teamType) const;

 private:
  std::vector<GrowthTip> growthTips(const BaseStagePoint* point, std::string_view teamType) const;
  /// The open maps of a campaign, each with those of its points that `fit`.
  std::vector<FastMap> fastMapsWith(std::string_view stageType, bool (*fit)(const BaseStagePoint&)) const;
  Stages& stages() const { return world().get<Stages>(); }
  /// Whether the player may fight at this point once more today. If not, a popup offers more tries.
  bool hasTries(const BaseStagePoint& point);
  /// Starts the first battle of a hard point, if both teams have heroes.
  void enterWithTwoTeams(const HardStagePoint& point);
  /// Shows the rewards of an answer in a popup. Most requests use it.
  std::function<void(const protocol::stage::Given&)> showRewards();
  /// The ids of the heroes whom a map has still to introduce.
  std::vector<std::string> newHeroes() const;

  // The id of the map that was passed last, until the map has celebrated that; "" for none.
  std::string _wonMap;
};

}  // namespace qel
