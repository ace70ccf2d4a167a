#pragma once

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

enum Opcode : int {
  kContinueReward = 10506,      // {eventPointId} -> {rewards}: what lies below something that was found
  kTriggerEventPoint = 12101,   // {eventPointId, params: choices of its story [{select}]} -> {rewards, skills}
  kTriggerEventEgg = 12102,     // {eggType} -> {rewards}
  kTriggerComboReward = 12103,  // {} -> {rewards}: the last battle had the day's chain in it
};

}  // namespace qel::protocol::eventpoints
