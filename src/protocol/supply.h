#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about what a player missed yesterday.
///
///   player.recoverInfo
///     isOpen     1 while something waits
///     resources  {position id: {resource, stages: {stage id: {amount, diamondCost, percent, stageStatus (1:
///     received)}}}}
///
/// A new day replaces all entries, whether they were taken or not.
namespace qel::protocol::supply {

inline const std::string kRecoverInfo = "player.recoverInfo";

struct Share {
  std::string positionId, stageId;
  FIELDS(positionId, stageId)
};
struct Taken {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
inline constexpr Ask<Share, Taken> kGetSupplyReward{10507};

}  // namespace qel::protocol::supply
