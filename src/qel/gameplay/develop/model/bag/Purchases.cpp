/*
 * Works out what a purchase would cost, what it gives and why it may be refused, without carrying
 * it out. Stamina, gold, skill points and rare foods start from daily(), which takes the price
 * from a list by the number of buys already recorded in the Bag; each method then fills in the
 * amount and may change the price or refusal. Exp items have a price of their own and no daily
 * count. A refused offer still carries its costs.
 */
#include "qel/gameplay/develop/model/bag/Purchases.h"

#include <algorithm>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

using namespace protocol::develop;

int Purchases::dailyLimitByVip(std::string_view constant) const {
  // The VIP level is the index itself, so level 0 reads the first number.
  return stepAt(_world.config().constant(constant), _world.get<Player>().getVipLevel()).asInt();
}

Purchases::Offer Purchases::daily(std::string_view record, std::string_view prices, int most, int times) const {
  Offer offer{.used = _world.get<Bag>().getTimes(record), .most = most};
  const Value& priceList = _world.config().constant(prices);
  std::int64_t price = 0;
  // Each buy has its own price: with 2 used and 3 wanted, the steps at 2, 3 and 4 are added up.
  for (int i = 0; i < times; ++i) price += stepAt(priceList, offer.used + i).integer();
  offer.step.costs = {{std::string(CurrencyIdKind::kDiamond), price}};
  // The batch is refused as a whole. With 4 used of 5, one more passes, but two are refused
  // because 6 is above 5.
  if (times < 1)
    offer.step.refusal = kBadRequest;
  else if (offer.used + times > most)
    offer.step.refusal = kNoTimesLeft;
  return offer;
}

bool Purchases::isPowerFull(std::int64_t more) const {
  const Bag& bag = _world.get<Bag>();
  // Reaching the limit exactly is allowed: with 90 held and a limit of 100, 10 more fit and 11
  // don't.
  return bag.count(CurrencyIdKind::kPower) + more > bag.holdingLimit(CurrencyIdKind::kPower);
}

Purchases::Offer Purchases::energy() const {
  const ConsumeSystem effects(_world);
  Offer offer = daily(TimeRecordType::kBuyStamina, "BuyStamina_Price",
                      dailyLimitByVip("BuyStamina_Times") + effects.getPowerAddTime(), 1);
  // Since used counts earlier buys, an EffectTimes of 2 gives the factor to the first two buys,
  // and the third pays the list price. The cost at index 0 is the one daily() put there.
  if (offer.used < _world.config().constant("BuyStamina_EffectTimes").integer())
    offer.step.costs[0].amount =
        effects.getConsumeFactor(ConsumeEffectType::kBuyStamina).apply(offer.step.costs[0].amount);
  const Bag& bag = _world.get<Bag>();
  const std::int64_t room = bag.holdingLimit(CurrencyIdKind::kPower) - bag.count(CurrencyIdKind::kPower);
  // Only what fits is given: with 95 held, a limit of 100 and a BuyStamina_Amount of 50, the offer
  // is 5. Holding more than the limit makes room negative, which becomes 0.
  offer.amount = std::clamp<std::int64_t>(room, 0, _world.config().constant("BuyStamina_Amount").integer());
  // A refusal from daily() stays, so having no buys left is reported before being full.
  if (!offer.step.refusal && room <= 0) offer.step.refusal = kFull;
  return offer;
}

Purchases::Offer Purchases::gold(int times) const {
  Offer offer = daily(TimeRecordType::kBuyGold, "BuyGold_Price", dailyLimitByVip("BuyGold_Times"), times);
  const std::int64_t base =
      _world.config().row<"Level">(std::to_string(_world.get<Player>().getLevel()))["BuyGoldBase"].integer();
  // This is the gold of a single buy, even when the costs cover several.
  offer.amount = ConsumeSystem(_world).getConsumeFactor(ConsumeEffectType::kBuyGoldMaker).apply(base);
  return offer;
}

Purchases::Offer Purchases::skillPoints() const {
  Offer offer = daily(TimeRecordType::kBuySkillPoint, "SkillPoint_BuyPrice",
                      _world.config().constant("SkillPoint_BuyTimes").asInt(), 1);
  offer.amount = _world.config().constant("SkillPoint_BuyAmount").integer();
  return offer;
}

Purchases::Offer Purchases::expItem(std::string_view itemId, std::int64_t amount, std::string_view heroId) const {
  Offer offer;
  const Value& rule = _world.config().constant("Hero_BuyExp")[itemId];
  offer.amount = amount;
  // The level is compared only once the rule is known to exist.
  if (rule.isNull() || amount < 1 || amount > _world.config().constant("Hero_BuyExp_MaxCount").integer())
    offer.step.refusal = kBadRequest;
  else if (_world.get<Player>().getLevel() < rule["Level"].integer())
    offer.step.refusal = kLocked;
  const std::string currency = rule["CostType"].text();
  std::int64_t price = rule["amount"].integer();
  // The factor applies to the price of one item before multiplying: 10 lowered to 8 makes 4 items
  // cost 32. For a hero the player doesn't have, the plain price stays.
  if (_world.get<HeroList>().hasHero(heroId))
    price = ConsumeSystem(_world)
                .getHeroGrowUpConsume(ConsumeEffectType::kHeroBuyExpItemCost, heroId, currency)
                .apply(price);
  offer.step.costs = {{currency, price * amount}};
  return offer;
}

Purchases::Offer Purchases::rareFood(std::string_view itemId, int amount) const {
  Offer offer = daily(TimeRecordType::kBuyRareFood, "BuyRareFood_Price",
                      _world.config().constant("BuyRareFood_Times").asInt(), amount);
  offer.amount = amount;
  // This replaces a refusal from daily(), so a wrong item is a bad request even when no buys are
  // left.
  if (Item(_world, std::string(itemId)).getType() != ItemType::kCollectTeam) offer.step.refusal = kBadRequest;
  return offer;
}

}  // namespace qel
