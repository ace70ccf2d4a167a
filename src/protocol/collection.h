#pragma once

#include <string>

#include "protocol/develop.h"

/// What client and server say to each other about the collection, which players know as the Album.
///
///   player.develop.collectInfo
///     groups    {group: {rewards: {stars: 1}}}: rewards that were taken, by the stars that they need
///     memories  {memory: 1}: story scenes that the player has watched again
///     heroes    {hero id: {foods: {CollectPhase id: 1}, secrets: {id: 1}, stories: {id: 1},
///                          birthday: year of the last gift}}
///
/// Client and server compute all else from the player's heroes by the same rules.
namespace qel::protocol::collection {

using develop::Given;

struct MakeFood {
  std::string heroId, phaseId;
  FIELDS(heroId, phaseId)
};
/// Makes a food for a hero, which finishes a phase of the hero's favor.
inline constexpr Ask<MakeFood> kUnlockFavor{14251};
struct TakeSecret {
  std::string heroId, secretId;
  FIELDS(heroId, secretId)
};
inline constexpr Ask<TakeSecret, Given> kSecretReward{14252};
struct OpenStory {
  std::string heroId, storyId;
  FIELDS(heroId, storyId)
};
inline constexpr Ask<OpenStory, Given> kUnlockStory{14253};
inline constexpr Ask<develop::OneHero, Given> kBirthdayGift{14254};
struct TakeGroupReward {
  std::string groupId;
  std::int64_t star = 0;
  FIELDS(groupId, star)
};
inline constexpr Ask<TakeGroupReward, Given> kGroupReward{14255};
struct OpenMemory {
  std::string memoryId;
  FIELDS(memoryId)
};
inline constexpr Ask<OpenMemory> kOpenMemory{14256};
struct ExchangeFood {
  std::string id;
  std::optional<Whole<1, 9>> way;
  std::optional<Count> amount;
  FIELDS(id, way, amount)
};
inline constexpr Ask<ExchangeFood, Given> kExchangeFood{14257};

}  // namespace qel::protocol::collection
