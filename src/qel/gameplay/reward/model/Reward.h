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
  // An item that came in place of a hero the player has.
  std::string heroId;
  // What a converted entry was before.
  int sourceType = 0;
  // What a soul was turned into.
  std::string targetItemId;
  bool isSurprise = false;

  FIELDS(type, code, amount, heroId, sourceType, targetItemId, isSurprise)
};
using Rewards = std::vector<Reward>;

class World;

/// The entries of a "Content" for a patron of that level. Some differ: a list of maps from the level to its entries, of
/// which the highest level reached counts.
const Value& patronContent(const Value& content, int vipLevel);

/// What is to be known of any reward: its name, its quality, its picture.
class RewardSystem {
 public:
  explicit RewardSystem(World& world) : _world(world) {}

  std::string getName(const Reward& reward) const;
  /// 1 to 6.
  int getQuality(const Reward& reward) const;
  std::string getFunctionDesc(const Reward& reward) const;
  /// A name for Pictures.
  std::string getPicture(const Reward& reward) const;

  /// The entries of a row of the table "Reward", as this player gets them; nothing for an unknown one.
  Rewards getContent(std::string_view rewardId) const;
  /// One list in which equal rewards are added up, in the order in which they first come.
  static Rewards mergeRewards(const std::vector<Rewards>& lists);

 private:
  /// The row that describes it, in "Item", "ResourcesIcon" or "HeroBase".
  const Value& record(const Reward& reward) const;
  World& _world;
};

}  // namespace qel
