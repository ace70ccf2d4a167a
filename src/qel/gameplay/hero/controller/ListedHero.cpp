/*
 * Turns the hero table into a sorted list in which owned and missing heroes stand together. The
 * row gives the starting values; after that, either the player's hero or the pieces in the bag
 * fill in the rest.
 */
#include "qel/gameplay/hero/controller/ListedHero.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

void sortHeroes(std::vector<ListedHero>& heroes) {
  const auto rank = [](const ListedHero& hero) {
    const double share =
        hero.piecesNeeded > 0 ? static_cast<double>(hero.pieces) / static_cast<double>(hero.piecesNeeded) : 0;
    // The group decides first. Heroes that aren't owned keep a combat of 0 here, so within their
    // groups the share of pieces decides: 45 of 50 comes before 20 of 50. Owned ones get 0 in that
    // place and go on to rarity.
    return std::make_tuple(hero.canCompose() ? 0
                           : hero.owned      ? 1
                                             : 2,
                           -hero.combat, hero.owned ? 0 : -share, -hero.rarity, std::string_view(hero.id));
  };
  std::ranges::sort(heroes, [&](const ListedHero& a, const ListedHero& b) { return rank(a) < rank(b); });
}

std::vector<ListedHero> allHeroes(World& world) {
  std::vector<ListedHero> heroes;
  for (const HeroBaseRow& row : world.config().rows<HeroBaseRow>()) {
    ListedHero entry{
        .id = row.id, .type = row.type, .rarity = row.rarity, .quality = row.baseQuality, .star = row.baseStar};
    if (const Hero* hero = world.get<HeroList>().getHeroById(row.id)) {
      entry.owned = true;
      entry.rarity = hero->getRareity();
      entry.combat = hero->getCombat();
      entry.quality = hero->getQuality();
      entry.star = hero->getStar();
      entry.level = hero->getLevel();
    } else {
      // Only a missing hero has a price; an owned one keeps both piece counts at 0.
      const Amount cost = HeroGrowth(world).composeCost(row.id);
      entry.piecesNeeded = cost.amount;
      entry.pieces = world.get<Bag>().count(cost.id);
    }
    heroes.push_back(std::move(entry));
  }
  sortHeroes(heroes);
  return heroes;
}

}  // namespace qel
