#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about what players show outside the game.
///
///   player.leftShareRewardTimes   how many rewards the player can still get for sharing today
namespace qel::protocol::share {

struct SharedPoster {
  // A row of "ShareConfig"
  std::string shareId;
  FIELDS(shareId)
};
struct ShareReward {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
inline constexpr Ask<SharedPoster, ShareReward> kShareReward{11801};

}  // namespace qel::protocol::share
