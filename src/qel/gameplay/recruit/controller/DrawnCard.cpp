/*
 * Works out what the card of one drawn reward shows, by combining the reward with the item table,
 * the player's heroes and his bag. The reward is sorted into hero, hero drawn again, pieces or
 * other item, and the first three then share the lookup of the rarity.
 */
#include "qel/gameplay/recruit/controller/DrawnCard.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

DrawnCard DrawnCard::of(World& world, const Reward& reward) {
  const auto owned = [&world](const std::string& id) { return world.get<HeroList>().getHeroById(id); };
  DrawnCard card{.amount = reward.amount};
  if (reward.type == RewardType::kHero) {
    card.kind = Kind::Hero;
    card.heroId = reward.code;
  } else if (reward.type == RewardType::kItem && !reward.heroId.empty()) {
    // An item that names a hero stands for a hero drawn again, and its card shows that hero.
    card.kind = Kind::HeroAgain;
    card.heroId = reward.heroId;
  } else {
    const auto item = world.config().row<"Item">(reward.code);
    // Other items leave here with an empty heroId, a rarity of 0 and Kind::Item.
    if (item["SubType"].view() != ItemType::kHeroPiece) return card;
    card.kind = Kind::Pieces;
    card.heroId = item["TargetId"]["hero"].text();
    const Hero* hero = owned(card.heroId);
    card.held = world.get<Bag>().count(reward.code);
    // For an owned hero this is the cost of his next star, otherwise the number of pieces that
    // compose him.
    card.needed = hero ? hero->getNextStarCost() : HeroGrowth(world).composeCost(card.heroId).amount;
  }
  // The player's own hero may have become rarer than the table says.
  const Hero* hero = owned(card.heroId);
  card.rarity = hero ? hero->getRareity() : world.config().row<HeroBaseRow>(card.heroId).rarity;
  return card;
}

}  // namespace qel
