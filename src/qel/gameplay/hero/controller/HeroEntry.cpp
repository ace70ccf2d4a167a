/*
 * Builds one entry for each row of the hero table and sorts them. An owned hero's values replace
 * those of the row; for the others the bag is counted against the price of composing.
 */
#include "qel/gameplay/hero/controller/HeroEntry.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

void sortHeroes(std::vector<HeroEntry>& heroes) {
  const auto rank = [](const HeroEntry& hero) {
    // Without a price the share stays 0, which avoids a division by zero.
    const double share = hero.needed > 0 ? static_cast<double>(hero.snippets) / static_cast<double>(hero.needed) : 0;
    // Smaller tuples come first, hence the minus signs: 30 of 40 snippets give -0.75 and precede
    // 10 of 40 with -0.25. The id comes last, so that equal heroes keep a fixed order.
    return std::make_tuple(hero.canCompose() ? 0
                           : hero.owned      ? 1
                                             : 2,
                           -hero.combat, hero.owned ? 0 : -share, -hero.rarity, std::string_view(hero.id));
  };
  std::ranges::sort(heroes, [&](const HeroEntry& a, const HeroEntry& b) { return rank(a) < rank(b); });
}

std::vector<HeroEntry> allHeroes(World& world) {
  std::vector<HeroEntry> heroes;
  for (const HeroBaseRow& row : world.config().rows<HeroBaseRow>()) {
    HeroEntry entry{
        .id = row.id, .type = row.type, .rarity = row.rarity, .quality = row.baseQuality, .star = row.baseStar};
    if (const Hero* hero = world.get<HeroList>().getHeroById(row.id)) {
      entry.owned = true;
      entry.rarity = hero->getRareity();
      entry.combat = hero->getCombat();
      entry.quality = hero->getQuality();
      entry.star = hero->getStar();
      entry.level = hero->getLevel();
    } else {
      const Amount cost = HeroGrowth(world).composeCost(row.id);
      entry.needed = cost.amount;
      entry.snippets = world.get<Bag>().count(cost.id);
    }
    heroes.push_back(std::move(entry));
  }
  sortHeroes(heroes);
  return heroes;
}

}  // namespace qel
