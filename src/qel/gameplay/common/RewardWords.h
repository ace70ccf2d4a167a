#pragma once

#include <string>
#include <string_view>

#include "legs/World.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Rewards as a line of text: "Pep: +60, Prisms: +20". Equal rewards are added up.
inline std::string inWords(World& world, const Rewards& rewards) {
  std::string words;
  for (const Reward& reward : RewardSystem::mergeRewards({rewards}))
    words += (words.empty() ? "" : ", ") + world.get<RewardSystem>().getName(reward) + ": +" +
             GameStyle::amountText(reward.amount);
  return words;
}

/// Shows rewards in a tip, for those that need no popup. `key` is the key of a text in which ${goods} stands for them.
inline void tellGoods(const Actor& teller, std::string_view key, const Rewards& goods) {
  teller.showTip(teller.text(key, Value::map({{"goods", inWords(teller.world(), goods)}})));
}

}  // namespace qel
