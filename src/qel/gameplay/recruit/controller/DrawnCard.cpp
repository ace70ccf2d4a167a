#include "qel/gameplay/recruit/controller/DrawnCard.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"

namespace qel {

DrawnCard DrawnCard::of(World& world, const Reward& reward) {
  DrawnCard card;
  if (reward.type == RewardType::kHero) {
    card.kind = Kind::Hero;
    card.heroId = reward.code;
  } else if (reward.type == RewardType::kItem && !reward.heroId.empty()) {
    card.kind = Kind::HeroAgain;
    card.heroId = reward.heroId;
  } else {
    const Value& item = world.config().getRecordById("Item", reward.code);
    if (item["SubType"].view() != ItemType::kHeroPiece) return card;
    card.kind = Kind::Snippets;
    card.heroId = item["TargetId"]["hero"].text();
    const Hero* hero = world.get<HeroList>().getHeroById(card.heroId);
    card.held = world.get<Bag>().count(reward.code);
    card.needed = hero ? hero->getHeroPrototype().getStarCostFragByStar(hero->getStar())
                       : HeroGrowth(world).composeCost(card.heroId).amount;
  }
  card.rarity = static_cast<int>(world.config().getDataByNameIdAndKey("HeroBase", card.heroId, "Rarity").integer());
  return card;
}

}  // namespace qel
