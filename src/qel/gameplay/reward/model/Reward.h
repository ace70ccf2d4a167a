#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

/// One thing that a player gets, as tables and the server write it.
struct Reward {
  RewardType type = RewardType::kItem;
  std::string code;
  std::int64_t amount = 1;
  // The hero whom the player had already, when an item came in his place.
  std::string heroId;
  // The RewardType before the reward was turned into another one; 0 when it wasn't.
  int sourceType = 0;
  // The item into which a soul was turned, or "".
  std::string targetItemId;
  bool isSurprise = false;

  FIELDS(type, code, amount, heroId, sourceType, targetItemId, isSurprise)
};
using Rewards = std::vector<Reward>;

class World;

/// The entries in the field "Content" of a row of "Reward" for a player with this VIP level. Some fields depend on the
/// level: they are a list of {level: entries}, of which the highest level reached counts.
const Value& vipContent(const Value& content, int vipLevel);

/// What is to be known of any reward: its name, its quality, its picture.
class RewardSystem {
 public:
  explicit RewardSystem(World& world) : _world(world) {}

  std::string getName(const Reward& reward) const;
  /// The quality of the reward, from 1 to 6.
  int getQuality(const Reward& reward) const;
  std::string getFunctionDesc(const Reward& reward) const;
  /// The name of the reward's picture, as Pictures takes it.
  std::string getPicture(const Reward& reward) const;

  /// The entries of a row of the table "Reward", as this player gets them; nothing for an unknown id.
  Rewards getContent(std::string_view rewardId) const;
  /// Rewards that are still to come, with pieces in place of heroes whom the player has already.
  Rewards withoutOwnedHeroes(Rewards rewards) const;
  /// One list in which equal rewards are added up, in the order in which they first come.
  static Rewards mergeRewards(const std::vector<Rewards>& lists);

 private:
  /// The row that describes a reward, in "Item", "ResourcesIcon" or "HeroBase" for example.
  const Value& record(const Reward& reward) const;
  World& _world;
};

}  // namespace qel
