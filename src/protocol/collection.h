#pragma once

/// What client and server say to each other about the Scrapbook.
///
///   player.develop.collectInfo
///     groups    {group: {rewards: {stars: 1}}}: prizes that were taken
///     memories  {memory: 1}: scenes that were looked at again
///     heroes    {hero id: {foods: {CollectPhase id: 1}, secrets: {id: 1}, stories: {id: 1}, birthday: year of the last
///     gift}}
///
/// Teams, files and all that they give follow from the heroes that the player has, on both sides alike.
namespace qel::protocol::collection {

enum Opcode : int {
  kUnlockFavor = 14251,   // {heroId, phaseId}: makes a Treat
  kSecretReward = 14252,  // {heroId, secretId} -> {rewards}
  kUnlockStory = 14253,   // {heroId, storyId} -> {rewards}
  kBirthdayGift = 14254,  // {heroId} -> {rewards}
  kGroupReward = 14255,   // {groupId, star} -> {rewards}
  kOpenMemory = 14256,    // {memoryId}
  kExchangeFood = 14257,  // {id, way: from 1, amount} -> {rewards}
};

}  // namespace qel::protocol::collection
