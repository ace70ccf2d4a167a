#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about the little things that players find on their screens.
///
///   player.eventPoints {event point id: {status (1: found), skills [what it gave for good],
///     eggEvent {flowerSeed, lastUpdateTime (server seconds)}}}
///   player.globalEggs
///     eggStatus {egg type: {finished (1)}}
///     customEgg
///       comboArtData {todayRewarded}
///       continueDiamondInfos {event point id: {times}}: how often the player went on there
///
/// Battles that can hold the day's chain bring it along: comboArt, the costs of its cards in their order.
namespace qel::protocol::eventpoints {

struct Found {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
struct AboutPoint {
  std::string eventPointId;
  FIELDS(eventPointId)
};
struct TriggerPoint {
  std::string eventPointId;
  // Choices of its story [{select}]
  std::optional<Value> params;
  FIELDS(eventPointId, params)
};
struct TriggerEgg {
  std::string eggType;
  FIELDS(eggType)
};
// What lies below something that was found.
inline constexpr Ask<AboutPoint, Found> kContinueReward{10506};
// -> {rewards, skills}, or nothing for a seed.
inline constexpr Ask<TriggerPoint, Value> kTriggerEventPoint{12101};
inline constexpr Ask<TriggerEgg, Found> kTriggerEventEgg{12102};
// The last battle had the day's chain in it.
inline constexpr Ask<Nothing, Found> kTriggerComboReward{12103};

}  // namespace qel::protocol::eventpoints
