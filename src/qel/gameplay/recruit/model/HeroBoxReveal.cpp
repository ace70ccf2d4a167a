/*
 * Decides in which order and as what kind of thing the rewards of a box are shown. rebuildRewards
 * keeps the first reward in front and, unless a hero already closes the box, lets
 * sortNormalRewards find the best of the others for the end and shuffles the rest. Shuffles draw
 * on the world's random generator, so two calls with the same box can give different orders.
 */
#include "qel/gameplay/recruit/model/HeroBoxReveal.h"

#include <algorithm>
#include <tuple>

#include "common/Shuffle.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"

namespace qel {
namespace {

constexpr std::size_t kRewardsInFullBox = 8;

RowOf<"Item"> itemOf(World& world, const Reward& reward) { return world.config().row<"Item">(reward.code); }

/// The rank of an item type: 1 for the best, which is shown last; 99 for all other types.
int sortTypeOrder(std::string_view subType) {
  // The place in this list is the rank: kStone gives 1, kHeroPiece 4. Reordering it changes which
  // reward closes a box.
  constexpr std::string_view kOrder[] = {ItemType::kStone, ItemType::kUpHeroStar, ItemType::kDiamond,
                                         ItemType::kHeroPiece};
  const auto found = std::find(std::begin(kOrder), std::end(kOrder), subType);
  return found == std::end(kOrder) ? 99 : static_cast<int>(found - std::begin(kOrder)) + 1;
}

/// Sorts rewards so that the best comes last. A piece that fits every hero is better than all else.
void sortNormalRewards(World& world, Rewards& rewards) {
  constexpr std::string_view kFitsEverybody = "IM_FAll14";
  constexpr int kRare = 4;
  const auto best = std::find_if(rewards.rbegin(), rewards.rend(),
                                 [&](const Reward& reward) { return reward.code == kFitsEverybody; });
  // A swap is enough, because rebuildRewards shuffles all places but the last afterwards.
  if (best != rewards.rend()) return std::swap(*best, rewards.back());
  // Ranks are negated so that ascending order ends with the best: ranks 99, 4 and 1 sort as -99,
  // -4, -1. Quality, the hero's rarity and the amount break ties, in this order.
  const auto place = [&world](const Reward& reward) {
    const int quality = world.get<RewardSystem>().getQuality(reward);
    const std::string hero = quality == kRare ? getHeroOfReward(world, reward) : std::string();
    const std::int64_t rarity = hero.empty() ? 1 : world.config().row<HeroBaseRow>(hero).rarity;
    return std::tuple(-sortTypeOrder(itemOf(world, reward)["SubType"].view()), quality, rarity, reward.amount);
  };
  std::ranges::stable_sort(rewards, [&](const Reward& one, const Reward& other) { return place(one) < place(other); });
}

}  // namespace

std::string getHeroOfReward(World& world, const Reward& reward) {
  if (reward.type == RewardType::kHero) return reward.code;
  // A heroId in the reward itself wins over the target in the item table.
  return reward.heroId.empty() ? itemOf(world, reward)["TargetId"]["hero"].text() : reward.heroId;
}

RecruitRewardType getRecruitRewardType(World& world, const Reward& reward) {
  if (reward.type == RewardType::kHero) return RecruitRewardType::kHero;
  if (!reward.heroId.empty()) return RecruitRewardType::kHeroConvert;
  return itemOf(world, reward)["SubType"].view() == ItemType::kHeroPiece ? RecruitRewardType::kPiece
                                                                         : RecruitRewardType::kItem;
}

bool isHeroReveal(World& world, const Reward& reward) {
  // Relies on the order of the enum: the two kinds shown as heroes have the lowest values, 1 and
  // 2.
  return getRecruitRewardType(world, reward) <= RecruitRewardType::kHeroConvert;
}

Rewards rebuildRewards(World& world, const Rewards& received) {
  if (!isFullHeroBox(received)) return received;
  Rewards others(received.begin() + 1, received.begin() + kRewardsInFullBox);
  // If a hero already stands in the eighth place, the received order stays.
  if (!isHeroReveal(world, others.back())) {
    sortNormalRewards(world, others);
    const Reward last = others.back();
    others.pop_back();
    shuffle(others, world.random());
    others.push_back(last);
  }
  others.insert(others.begin(), received.front());
  return others;
}

std::vector<std::string> getRandomHeroList(World& world, std::string_view configKey, std::size_t count) {
  auto heroes = readFields<std::vector<std::string>>(world.config().constant(configKey));
  shuffle(heroes, world.random());
  const std::size_t different = heroes.size();
  // An empty list has nothing to repeat, and different - 1 below would wrap around.
  if (different == 0) return {};
  heroes.resize(count);
  // Fills the missing places with heroes from the front, in reverse: with 10 heroes and a count of
  // 18, places 10 to 17 take heroes 7 down to 0. For very short lists the inner min keeps the
  // index within the list.
  for (std::size_t place = different; place < count; ++place)
    heroes[place] = heroes[std::min(count - place - 1, different - 1)];
  return heroes;
}

}  // namespace qel
