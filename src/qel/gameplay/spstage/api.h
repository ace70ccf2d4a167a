#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"

/// The daily shows for other features:
///
///   push(kSpStageMainView);
///   push(kSpStagePointView, {.stageId = "StageSp_Gold"});
namespace qel {

/// Four little theatres; what plays today has its curtain up.
struct OpenSpStages {
  // Whose goods somebody came for; "" for any.
  std::string stageId;
  FIELDS(stageId)
};
inline constexpr View<OpenSpStages> kSpStageMainView{"SpStageMainView"};

/// One show: its ladder of points, its boxes, and the ways to play it.
struct OpenSpStage {
  std::string stageId;
  // By default the one where the player goes on.
  std::string pointId;
  FIELDS(stageId, pointId)
};
inline constexpr View<OpenSpStage> kSpStagePointView{"SpStagePointView"};

/// The best fights of all players at a point, to be watched.
struct SpStageBest {
  std::string pointId;
  FIELDS(pointId)
};
inline constexpr Popup<SpStageBest> kSpStageBestReportView{"SpStageBestReportView"};

/// How a fight went, and what it gave.
struct SpStageFinish {
  std::string pointId;
  // Of the house, from 0 to 1.
  double progress = 0;
  Rewards rewards;
  // The show's total before, and what came to it.
  int lastScore = 0, score = 0;
  bool unlockNewPoint = false;
  FIELDS(pointId, progress, rewards, lastScore, score, unlockNewPoint)
};
inline constexpr Popup<SpStageFinish> kSpStageFinishView{"SpStageFinishView"};

/// Help that stood in a box: fighters strike harder in this show from now on.
struct SpStageBuff {
  std::string boxId;
  FIELDS(boxId)
};
inline constexpr Popup<SpStageBuff> kSpStageGetBuffRewardView{"SpStageGetBuffRewardView"};

/// A fight was settled without being fought.
inline constexpr Event<SpStageFinish> EVT_QUICKCHALLENGE_SUCC{"EVT_QUICKCHALLENGE_SUCC"};

}  // namespace qel
