#pragma once

#include <string>

#include "legs/World.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// "Pep: +60, Prisms: +20", where a word is enough.
inline std::string inWords(World& world, const Rewards& rewards) {
  std::string words;
  for (const Reward& reward : rewards)
    words += (words.empty() ? "" : ", ") + world.get<RewardSystem>().getName(reward) + ": +" +
             GameStyle::amountText(reward.amount);
  return words;
}

}  // namespace qel
