/*
 * Holds the entrances in ascending `order`. Both opening one and asking it for news go through
 * SystemKeeper first, so a locked entrance shows a tip and never reports news.
 */
#include <algorithm>

#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

void HeroEntrances::add(HeroEntrance entrance) {
  // With orders 10 and 20 present, another 10 goes between them, behind the first 10.
  const auto later = [&](const HeroEntrance& other) { return other.order > entrance.order; };
  _entrances.insert(std::ranges::find_if(_entrances, later), std::move(entrance));
}

void HeroEntrances::enter(const HeroEntrance& entrance, const std::string& heroId) const {
  if (const auto unlock = SystemKeeper(world()).isUnlock(entrance.unlock, entrance.name); !unlock)
    return showTip(unlock.tip);
  entrance.open(heroId);
}

bool HeroEntrances::hasNew(const HeroEntrance& entrance, const std::string& heroId) const {
  return entrance.hasNew && SystemKeeper(world()).isUnlock(entrance.unlock) && entrance.hasNew(heroId);
}

bool HeroEntrances::hasNew(const std::string& heroId) const {
  // Shared entrances are left out of the hero's total, but can still be asked one by one.
  return std::ranges::any_of(
      _entrances, [&](const HeroEntrance& entrance) { return !entrance.isShared && hasNew(entrance, heroId); });
}

}  // namespace qel
