#pragma once

#include <string>
#include <string_view>

#include "legs/World.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Rewards as a line of text: "Pep: +60, Prisms: +20". Equal ones are added up.
inline std::string inWords(World& world, const Rewards& rewards) {
  std::string words;
  for (const Reward& reward : RewardSystem::mergeRewards({rewards}))
    words += (words.empty() ? "" : ", ") + world.get<RewardSystem>().getName(reward) + ": +" +
             GameStyle::amountText(reward.amount);
  return words;
}

/// Shows small rewards in a tip. The text `key` has them as ${goods}.
inline void tellGoods(const Actor& teller, std::string_view key, const Rewards& goods) {
  teller.showTip(teller.text(key, Value::map({{"goods", inWords(teller.world(), goods)}})));
}

}  // namespace qel
