#pragma once

#include <string>

/// What client and server say to each other about what a player missed yesterday.
///
///   player.recoverInfo
///     isOpen     1 while something waits
///     resources  {position id: {resource, stages: {stage id: {amount, diamondCost, percent, stageStatus (1:
///     received)}}}}
///
/// Each new day brings new ones in place of those that are left.
namespace qel::protocol::supply {

inline const std::string kRecoverInfo = "player.recoverInfo";

enum Opcode : int {
  kGetSupplyReward = 10507,  // {positionId, stageId} -> {rewards}
};

}  // namespace qel::protocol::supply
