#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "qel/gameplay/reward/model/Reward.h"

/// The order in which a box of HeroBoxActivity shows its rewards, which the server has chosen before.
namespace qel {

class GeneralRandom;
class World;

enum class RecruitRewardType { kHero = 1, kHeroConvert = 2, kPiece = 3, kItem = 4 };
RecruitRewardType getRecruitRewardType(World& world, const Reward& reward);
/// Whether the reward is shown as a hero, also when the player owns the hero and gets pieces instead.
bool isHeroReveal(World& world, const Reward& reward);
/// The hero that the reward is, or of whom it is a piece; "" for other things.
std::string getHeroOfReward(World& world, const Reward& reward);

/// A full box holds eight rewards.
inline bool isFullHeroBox(const Rewards& box) { return box.size() >= 8; }
/// The rewards of a box in the order in which they are shown. In a full box the first stays first, six follow in random
/// order, and the best comes last. Smaller boxes stay as they are.
Rewards rebuildRewards(World& world, const Rewards& received);

/// Random heroes from the list `configKey`, whose portraits pass by before a box opens. If the list is shorter than
/// `count`, some heroes come twice.
std::vector<std::string> getRandomHeroList(World& world, std::string_view configKey, std::size_t count);

}  // namespace qel
