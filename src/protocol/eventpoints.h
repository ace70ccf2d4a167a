#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about event points, small surprises that players find on their screens.
///
///   player.eventPoints {event point id: {status (1: found), skills [skills that it has given for good],
///     eggEvent {flowerSeed, lastUpdateTime (server seconds)}}}
///   player.limitEventPoints.timeLimitEventPoints: the same for event points with a time limit
///   player.globalEggs
///     eggStatus {egg type: {finished (1)}}
///     customEgg
///       comboArtData {todayRewarded}
///       continueDiamondInfos {event point id: {times}}: how often the player has taken its further reward
///
/// In some modes the answer that begins a battle has `comboArt`: the day's combo as the costs of its cards, in order.
namespace qel::protocol::eventpoints {

struct FoundRewards {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
struct EventPointId {
  std::string eventPointId;
  FIELDS(eventPointId)
};
struct TriggerPoint {
  std::string eventPointId;
  // For stories: the choices that the player has made, [{select}].
  std::optional<Value> params;
  FIELDS(eventPointId, params)
};
struct TriggerEgg {
  std::string eggType;
  FIELDS(eggType)
};
// Takes a further reward from a point that was found before.
inline constexpr Ask<EventPointId, FoundRewards> kContinueReward{10506};
// The reply is {rewards, skills}, or empty when the player has planted a seed.
inline constexpr Ask<TriggerPoint, Value> kTriggerEventPoint{12101};
inline constexpr Ask<TriggerEgg, FoundRewards> kTriggerEventEgg{12102};
// Takes the reward for playing the day's combo in the last battle.
inline constexpr Ask<Nothing, FoundRewards> kTriggerComboReward{12103};

}  // namespace qel::protocol::eventpoints
