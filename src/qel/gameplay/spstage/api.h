#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"

/// The special stages for other features. Each gives one kind of goods, on some days of the week; players read "Today's
/// Shows".
///
///   push(kSpStageMainView);
///   push(kSpStagePointView, {.stageId = "StageSp_Gold"});
namespace qel {

/// Opens the list of the special stages.
struct OpenSpStages {
  // The id of the stage to highlight, because the player needs its goods; "" for none.
  std::string stageId;
  FIELDS(stageId)
};
inline constexpr View<OpenSpStages> kSpStageMainView{"SpStageMainView"};

/// Opens one of the special stages.
struct OpenSpStage {
  std::string stageId;
  // The point to select; "" for the one where the player goes on.
  std::string pointId;
  FIELDS(stageId, pointId)
};
inline constexpr View<OpenSpStage> kSpStagePointView{"SpStagePointView"};

/// Opens the list of the best fights of all players at a point of a special stage.
struct SpStageBest {
  std::string pointId;
  FIELDS(pointId)
};
inline constexpr Popup<SpStageBest> kSpStageBestReportView{"SpStageBestReportView"};

/// Shows the result of a fight at a special stage.
struct SpStageFinish {
  std::string pointId;
  // The share of the enemies' health that the player took, from 0 to 1.
  double progress = 0;
  Rewards rewards;
  // The total score of the stage before the fight, and what the fight has added.
  int lastScore = 0, score = 0;
  // Whether the fight has unlocked the next point.
  bool unlockNewPoint = false;
  FIELDS(pointId, progress, rewards, lastScore, score, unlockNewPoint)
};
inline constexpr Popup<SpStageFinish> kSpStageFinishView{"SpStageFinishView"};

/// Shows a buff from a box: from now on the player's heroes do more damage in this stage.
struct SpStageBuff {
  std::string boxId;
  FIELDS(boxId)
};
inline constexpr Popup<SpStageBuff> kSpStageGetBuffRewardView{"SpStageGetBuffRewardView"};

/// The player has got the rewards of a full victory without a fight.
inline constexpr Event<SpStageFinish> EVT_QUICKCHALLENGE_SUCC{"EVT_QUICKCHALLENGE_SUCC"};

}  // namespace qel
