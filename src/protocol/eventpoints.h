#pragma once

/// What client and server say to each other about the little things that players find on their screens.
///
///   player.eventPoints {event point id: {status (1: found), skills [what it gave for good],
///     eggEvent {flowerSeed, lastUpdateTime (server seconds)}}}
namespace qel::protocol::eventpoints {

enum Opcode : int {
  kTriggerEventPoint = 12101,  // {eventPointId, params: choices of its story [{select}]} -> {rewards, skills}
};

}  // namespace qel::protocol::eventpoints
