#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/develop.h"

/// What client and server say to each other about artifacts, which players know as Props.
///
///   player.develop.artifacts {artifact id: ...}
///     stage           the current stage, from 1; 0 while the artifact is locked
///     artiPoints      {point id: {level}}: only of this stage; the points of earlier stages count as full
///     time, timeBefore  how many actions were done in all, and how many of them before this stage
///     pos             {place from 0: point id}: the points in the order in which they were first raised; only for
///                     artifacts that grow by choice, see ArtifactGrowsBy
///     pointLvUpChoice {place from 0: point id}: the points that can be raised next, for the same artifacts
///     paid            {item id: amount}: spent in this stage, to be given back by a reset
///     rewards         {stage: {progress in percent: 2}}: rewards that were taken
///     artiSouls       {soul id: 1}: souls that are active
///     artiLogs        {row of "ArtifactLog": {time}}: entries of the research log, with server seconds
///
/// Client and server compute all else from these by the same rules: what can be unlocked, which points can rise, how
/// far a stage has come.
namespace qel::protocol::artifact {

using develop::Given;

struct ArtifactRequest {
  std::string id;
  FIELDS(id)
};
struct RaisePoint {
  std::string id, pointId;
  FIELDS(id, pointId)
};
inline constexpr Ask<RaisePoint> kUpArtifactPoint{14201};
/// Unlocks the artifact, or begins its next stage.
inline constexpr Ask<ArtifactRequest> kUpArtifact{14202};
/// Resets the points of the present stage, and gives their costs back.
inline constexpr Ask<ArtifactRequest, Given> kRsetArtifact{14203};

struct ActivateSoul {
  std::string id, soulId;
  FIELDS(id, soulId)
};
inline constexpr Ask<ActivateSoul> kUnlockSoul{14204};
struct ResetSouls {
  std::string id;
  // The soul to reset; all of them when it is left out.
  std::optional<std::string> soulId;
  FIELDS(id, soulId)
};
inline constexpr Ask<ResetSouls> kRsetSoul{14205};

struct TakeRewards {
  std::string id;
  std::vector<std::string> rewardIds;
  FIELDS(id, rewardIds)
};
inline constexpr Ask<TakeRewards, Given> kArtiRewards{14206};
/// Takes all earned rewards of earlier stages.
inline constexpr Ask<ArtifactRequest, Given> kHistoryRewards{14207};

struct DoAction {
  std::string id, actionId;
  FIELDS(id, actionId)
};
struct ActionResult {
  // "Normal", "Crit" or "Failure"
  std::string flag;
  // {point id: levels that it has gained}
  std::map<std::string, int> levels;
  template <class F>
  void fields(F& f) {
    f("Flag", flag), f("Point", levels);
  }
};
inline constexpr Ask<DoAction, ActionResult> kUpArtifactIlvana{14209};

}  // namespace qel::protocol::artifact
