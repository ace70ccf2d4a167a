#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/develop.h"

/// What client and server say to each other about Props.
///
///   player.develop.artifacts {artifact id: ...}
///     stage           the current coat, from 1; 0 while the Prop is not unpacked
///     artiPoints      {point id: {level}}: only of this coat; the points of earlier coats count as full
///     time, timeBefore  how many actions were done in all, and how many of them before this coat
///     pos             {place from 0: point id}: in the order in which they were first raised. This and the next one
///                     are only for artifacts that grow by choice, see ArtifactGrowsBy
///     pointLvUpChoice {place from 0: point id}: the points that can be raised next
///     paid            {item id: amount}: spent in this coat, to be given back by a reset
///     rewards         {coat: {progress: 2}}: rewards that were taken
///     artiSouls       {soul id: 1}: souls that are active
///     artiLogs        {row of "ArtifactLog": {time}}: server seconds
///
/// Client and server compute all else from these by the same rules: what may be unpacked, which points can rise, how
/// far research is.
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
/// Unpacks the Prop, or gives it the next coat.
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
