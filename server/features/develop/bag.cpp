// Using, selling, composing and buying goods.
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

/// {itemId, amount} of something that exists.
struct Goods {
  std::string id;
  int amount = 0;
  Item item;
  explicit Goods(Request request)
      : id(request.params["itemId"].text()),
        amount(timesOf(request.params, "amount")),
        item(request.player.world(), id) {}
  explicit operator bool() const { return amount > 0 && !item.getConfig().isNull(); }
};

/// Takes what is used. The next one has to wait, which is remembered even when none is left.
int useUp(PlayerData& player, const Goods& goods) {
  if (player.world().get<Bag>().secondsToUse(goods.id) > 0) return kCoolingDown;
  if (const int code = spend(player, {{goods.id, goods.amount}})) return code;
  if (goods.item.getCoolDown() > 0)
    player.set(kPlayer + "bag." + goods.id, Value::map({{"count", player.world().get<Bag>().count(goods.id)},
                                                        {"time", player.world().serverMillis()}}));
  return 0;
}

/// {itemId, amount, index}
Answer use(Request request) {
  World& world = request.player.world();
  const Goods goods(request);
  if (!goods) return Answer::refuse(kBadRequest);
  if (goods.amount > (goods.item.canBatchUse() ? Item::kMostUses : 1)) return Answer::refuse(kBadRequest);
  if (!SystemKeeper(world).isConditionReached(goods.item.getUnlockCondition()))
    return Answer::refuse(kConditionMissing);
  const std::vector<std::string> rewards = goods.item.getRewardIds();
  const std::string type = goods.item.getType();
  const Value& target = goods.item.getTargetId();

  if (target.has("resource")) {
    const Amount gained{target["resource"].text(), target["amount"].integer() * goods.amount};
    if (gained.id == CurrencyIdKind::kPower && Purchases(world).isPowerFull(gained.amount))
      return Answer::refuse(kFull);
    if (const int code = useUp(request.player, goods)) return Answer::refuse(code);
    return rewardsAnswer(give(request.player, Amounts{gained}));
  }
  if (rewards.empty()) return Answer::refuse(kBadRequest);
  std::size_t chosen = 0;
  const bool choice = type == ItemType::kBoxSelect || type == ItemType::kBoxSelectOpen;
  if (choice) {
    chosen = static_cast<std::size_t>(countOf(request.params["index"], static_cast<int>(rewards.size())));
    if (chosen == 0) return Answer::refuse(kBadRequest);
  }
  if (const int code = useUp(request.player, goods)) return Answer::refuse(code);
  if (choice) return rewardsAnswer(give(request.player, rewards[chosen - 1], goods.amount));
  Value all = Value::list();
  for (int i = 0; i < goods.amount; ++i) {
    const std::size_t drawn = static_cast<std::size_t>(world.random().random(static_cast<int>(rewards.size())) - 1);
    append(all, give(request.player, rewards[drawn]));
  }
  return rewardsAnswer(all);
}

Answer sell(Request request) {
  const Goods goods(request);
  if (!goods) return Answer::refuse(kBadRequest);
  if (goods.item.getSellNumber() <= 0) return Answer::refuse(kNotForSale);
  const std::int64_t gold = goods.item.getSellNumber() * goods.amount;
  return trade(request.player, {{goods.id, goods.amount}}, Amounts{{std::string(CurrencyIdKind::kGold), gold}});
}

/// {itemId, amount}: so many whole things from their pieces.
Answer compose(Request request) {
  const Goods goods(request);
  const Value target = goods.item.getTargetId();
  if (!goods || !target.has("item")) return Answer::refuse(kBadRequest);
  const std::int64_t pieces =
      target["amountNeed"].integer(request.player.world().config().constant("Equip_ComposeNum").integer(100));
  return trade(request.player, {{goods.id, pieces * goods.amount}}, Amounts{{target["item"].text(), goods.amount}});
}

/// {itemId}: a hero from its Snippets.
Answer composeHero(Request request) {
  World& world = request.player.world();
  const std::string hero = Item(world, request.params["itemId"].text()).getTargetId()["hero"].text();
  if (world.config().getRecordById("HeroBase", hero).isNull()) return Answer::refuse(kBadRequest);
  const Amount cost = HeroGrowth(world).composeCost(hero);
  if (cost.id != request.params["itemId"].text()) return Answer::refuse(kBadRequest);
  if (world.get<HeroList>().hasHero(hero)) return Answer::refuse(kAlreadyDone);
  return trade(
      request.player, {cost},
      Value::list({Value::map({{"type", static_cast<int>(RewardType::kHero)}, {"code", hero}, {"amount", 1}})}));
}

/// {itemId, amount}: pieces of a soul that the player has already become crystals.
Answer dissolve(Request request) {
  World& world = request.player.world();
  const Goods goods(request);
  const std::string soul = goods.item.getTargetId()["soul"].text();
  if (!goods || soul.empty()) return Answer::refuse(kBadRequest);
  if (!world.get<HeroSoulBag>().getSoulById(soul)) return Answer::refuse(kConditionMissing);
  const std::int64_t crystals = world.config().constant("HeroSoul_PieceCrystals").integer() * goods.amount;
  return trade(request.player, {{goods.id, goods.amount}}, Amounts{{"IM_SoulCrystal", crystals}});
}

void count(PlayerData& player, std::string_view record, int times) {
  player.add(kPlayer + "timeRecord." + std::string(record) + ".time", times);
}

Answer buyEnergy(Request request) {
  const Purchases::Offer offer = Purchases(request.player.world()).energy();
  if (const int code = pay(request.player, offer.step)) return Answer::refuse(code);
  count(request.player, TimeRecordType::kBuyStamina, 1);
  give(request.player, Amounts{{std::string(CurrencyIdKind::kPower), offer.amount}});
  return Value::map({{"addNum", offer.amount}});
}

/// {times} -> {golds: [{gold, factor}]}; now and then one counts double.
Answer buyGold(Request request) {
  World& world = request.player.world();
  const int times = timesOf(request.params, "times", 100);
  const Purchases::Offer offer = Purchases(world).gold(times);
  if (const int code = pay(request.player, offer.step)) return Answer::refuse(code);
  count(request.player, TimeRecordType::kBuyGold, times);
  Value golds = Value::list();
  std::int64_t sum = 0;
  for (int i = 0; i < times; ++i) {
    const int factor = world.random().rand() < world.config().constant("BuyGold_Double").number() ? 2 : 1;
    golds.push(Value::map({{"gold", offer.amount}, {"factor", factor}}));
    sum += offer.amount * factor;
  }
  give(request.player, Amounts{{std::string(CurrencyIdKind::kGold), sum}});
  return Value::map({{"golds", golds}});
}

/// {itemId, amount, heroId}
Answer buyEatItem(Request request) {
  const Goods goods(request);
  if (!goods) return Answer::refuse(kBadRequest);
  const std::string hero = request.params["heroId"].text();
  if (const int code =
          pay(request.player, Purchases(request.player.world()).expItem(goods.id, goods.amount, hero).step))
    return Answer::refuse(code);
  return rewardsAnswer(give(request.player, Amounts{{goods.id, goods.amount}}));
}

/// {itemId, amount}
Answer buyRareFood(Request request) {
  const Goods goods(request);
  if (!goods) return Answer::refuse(kBadRequest);
  const Purchases::Offer offer = Purchases(request.player.world()).rareFood(goods.id, goods.amount);
  if (const int code = pay(request.player, offer.step)) return Answer::refuse(code);
  count(request.player, TimeRecordType::kBuyRareFood, goods.amount);
  return rewardsAnswer(give(request.player, Amounts{{goods.id, goods.amount}}));
}

/// {amount}: universal Snippets of one rarity become those of the next.
Answer changeSuperDebris(Request request) {
  const Value& rule = request.player.world().config().constant("Item_FAllExchange");
  const int amount = countOf(request.params["amount"]);
  if (!amount) return Answer::refuse(kBadRequest);
  const auto side = [&](std::size_t place) {
    return Amounts{{rule.at(place)["item"].text(), rule.at(place)["amount"].integer() * amount}};
  };
  return trade(request.player, side(0), side(1));
}

}  // namespace

void bag(Server& server) {
  server.handle(kUseItem, use);
  server.handle(kSellItem, sell);
  server.handle(kComposeItem, compose);
  server.handle(kComposeHero, composeHero);
  for (const int opcode : {kDecombineSoulItem, kTransferSoulEssence}) server.handle(opcode, dissolve);
  server.handle(kBuyEnergy, buyEnergy);
  server.handle(kBuyGold, buyGold);
  server.handle(kBuyEatItem, buyEatItem);
  server.handle(kBuyRareFood, buyRareFood);
  server.handle(kChangeSuperDebris, changeSuperDebris);
}

}  // namespace qel::develop
