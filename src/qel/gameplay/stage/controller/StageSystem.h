#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

/// A way to grow stronger that would help now.
struct GrowthTip {
  std::string icon;  // a name for Pictures
  std::string name;  // a text key
  std::string url;
  bool now = false;  // it can be done at once
};

/// The campaign for the screens: what can be done at its points, and the requests for it. Battles are StageFights'.
class StageSystem : public Actor {
 public:
  using Actor::Actor;

  BaseStage* getStage(std::string_view type) const { return stages().getStage(type); }
  BaseStageMap* getMapById(std::string_view id) const { return stages().getMapById(id); }
  BaseStagePoint* getPointById(std::string_view id) const { return stages().getPointById(id); }
  bool isPointCanWipeOnce(std::string_view pointId) const;
  /// How many sweeps the big button does now.
  int getSweepTimes(const BaseStagePoint& point) const;

  /// Into the battle of a point. Without a team or stamina it says so, and where there is more.
  void requestEnter(const std::string& pointId);
  /// EVT_STAGE_WIPE_SUCC tells what it gave.
  void requestWipe(const std::string& pointId, int times, const WipeTarget& target = {});
  void requestOpenMapBox(const std::string& mapId, int stars);
  void requestOpenPointBox(const std::string& pointId);
  /// Buys the tries of an elite point anew.
  void requestResetPointTimes(const std::string& pointId);

  /// What the team of a point can do at once to grow stronger.
  std::optional<GrowthTip> getGrowthTip(const BaseStagePoint& point) const;
  /// What makes a team stronger, the best first; at most three.
  std::vector<GrowthTip> getFailedShowFuncList(std::string_view pointId, std::string_view teamType) const;

 private:
  Stages& stages() const { return world().get<Stages>(); }
  /// False when the gala's tries are used up; then it offers to buy more.
  bool hasTries(const BaseStagePoint& point);
  bool canPay(const BaseStagePoint& point);
  void showRewards(const Value& answer);
};

}  // namespace qel
