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

struct OneProp {
  std::string id;
  FIELDS(id)
};
struct PropPoint {
  std::string id, pointId;
  FIELDS(id, pointId)
};
inline constexpr Ask<PropPoint> kUpArtifactPoint{14201};
/// Unlocks the artifact, or begins its next stage.
inline constexpr Ask<OneProp> kUpArtifact{14202};
inline constexpr Ask<OneProp, Given> kRsetArtifact{14203};

struct PropSoul {
  std::string id, soulId;
  FIELDS(id, soulId)
};
inline constexpr Ask<PropSoul> kUnlockSoul{14204};
struct PropSouls {
  std::string id;
  // The soul to reset; all of them when it is left out.
  std::optional<std::string> soulId;
  FIELDS(id, soulId)
};
inline constexpr Ask<PropSouls> kRsetSoul{14205};

struct PropRewards {
  std::string id;
  std::vector<std::string> rewardIds;
  FIELDS(id, rewardIds)
};
inline constexpr Ask<PropRewards, Given> kArtiRewards{14206};
inline constexpr Ask<OneProp, Given> kHistoryRewards{14207};

struct PropAction {
  std::string id, actionId;
  FIELDS(id, actionId)
};
struct PropActed {
  // "Normal", "Crit" or "Failure"
  std::string flag;
  // {point id: levels that it has gained}
  std::map<std::string, int> levels;
  template <class F>
  void fields(F& f) {
    f("Flag", flag), f("Point", levels);
  }
};
inline constexpr Ask<PropAction, PropActed> kUpArtifactIlvana{14209};

}  // namespace qel::protocol::artifact
