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

struct OneTreat {
  std::string heroId, phaseId;
  FIELDS(heroId, phaseId)
};
inline constexpr Ask<OneTreat> kUnlockFavor{14251};
struct OneSecret {
  std::string heroId, secretId;
  FIELDS(heroId, secretId)
};
inline constexpr Ask<OneSecret, Given> kSecretReward{14252};
struct OneStory {
  std::string heroId, storyId;
  FIELDS(heroId, storyId)
};
inline constexpr Ask<OneStory, Given> kUnlockStory{14253};
inline constexpr Ask<develop::OneHero, Given> kBirthdayGift{14254};
struct GroupPrize {
  std::string groupId;
  std::int64_t star = 0;
  FIELDS(groupId, star)
};
inline constexpr Ask<GroupPrize, Given> kGroupReward{14255};
struct OneMemory {
  std::string memoryId;
  FIELDS(memoryId)
};
inline constexpr Ask<OneMemory> kOpenMemory{14256};
struct SwappedFood {
  std::string id;
  std::optional<Whole<1, 9>> way;
  std::optional<Count> amount;
  FIELDS(id, way, amount)
};
inline constexpr Ask<SwappedFood, Given> kExchangeFood{14257};

}  // namespace qel::protocol::collection
