#pragma once

/// What client and server say to each other about what players show outside the game.
///
///   player.leftShareRewardTimes   of today
namespace qel::protocol::share {

enum Opcode : int {
  kShareReward = 11801,  // {shareId: a row of "ShareConfig"} -> {rewards}
};

}  // namespace qel::protocol::share
