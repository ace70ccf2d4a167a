#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "qel/gameplay/reward/model/Reward.h"

/// In which order the finds of a hero box are shown. What was won is the server's, and decided before.
namespace qel {

class GeneralRandom;
class World;

enum class RecruitRewardType { kHero = 1, kHeroConvert = 2, kPiece = 3, kItem = 4 };
RecruitRewardType getRecruitRewardType(World& world, const Reward& reward);
/// Somebody comes, also one whom the player has already.
bool isHeroReveal(World& world, const Reward& reward);
/// The hero that it is, or is a part of; "" for other things.
std::string getHeroOfReward(World& world, const Reward& reward);

/// A full box holds eight: the first stays first, six follow in no order, and the best waits until the end. Smaller
/// ones are shown as they came.
inline bool isFullHeroBox(const Rewards& box) { return box.size() >= 8; }
Rewards rebuildRewards(World& world, const Rewards& received);

/// Those who pass by before a box opens: all different as long as there are enough, then the last ones once more,
/// backwards.
std::vector<std::string> getRandomHeroList(World& world, std::string_view configKey, std::size_t count);

}  // namespace qel
