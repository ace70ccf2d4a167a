#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/develop.h"

/// What client and server say to each other about Props.
///
///   player.develop.artifacts {artifact id: ...}
///     stage           0 in its crate, then the coat it wears
///     artiPoints      {point id: {level}}: of this coat; earlier coats count in full
///     time, timeBefore  actions taken ever, and before this coat
///     pos             {place from 0: point id}: for the kind that grows by choice, in the order in which they came
///     pointLvUpChoice {place from 0: point id}: what it offers now
///     paid            {item id: amount}: in this coat, for whoever starts it afresh
///     rewards         {coat: {progress: 2}}: those that were taken
///     artiSouls       {soul id: 1}: those at work
///     artiLogs        {entry: {time}}: server seconds
///
/// All else follows from these by rules that both sides run, so it can't be out of date: what may be unpacked, which
/// points can rise, how far research is.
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
/// Unpacks it, or gives it the next coat.
inline constexpr Ask<OneProp> kUpArtifact{14202};
inline constexpr Ask<OneProp, Given> kRsetArtifact{14203};

struct PropSoul {
  std::string id, soulId;
  FIELDS(id, soulId)
};
inline constexpr Ask<PropSoul> kUnlockSoul{14204};
struct PropSouls {
  std::string id;
  // Without one all of them.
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
  // How well it went.
  std::string flag;
  // That its points gained.
  std::map<std::string, int> levels;
  template <class F>
  void fields(F& f) {
    f("Flag", flag), f("Point", levels);
  }
};
inline constexpr Ask<PropAction, PropActed> kUpArtifactIlvana{14209};

}  // namespace qel::protocol::artifact
