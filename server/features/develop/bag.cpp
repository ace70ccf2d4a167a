// Using, selling, composing and buying goods.
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/bag/ItemUse.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

/// The item that a request names, and how many of it. False when there is no such item.
struct Goods {
  std::string id;
  int amount = 0;
  Item item;
  // A request without a count means one item. Building this refuses nothing, so a handler that
  // needs a real item has to test the object itself before it goes by the id.
  Goods(PlayerData& player, const std::string& itemId, const std::optional<Count>& count)
      : id(itemId), amount(static_cast<int>(count.value_or(1))), item(player.world(), itemId) {}
  explicit operator bool() const { return !item.getConfig().isNull(); }
};

/// Takes the used items from the player. When the next one has to wait, that is stored even if none is left.
int useUp(PlayerData& player, const Goods& goods) {
  // The wait is checked before the payment, so a use that comes too early costs nothing.
  if (player.world().get<Bag>().secondsToUse(goods.id) > 0) return kCoolingDown;
  if (const int code = spend(player, {{goods.id, goods.amount}})) return code;
  // This runs after spend(), so the count read here is what remains. The entry is written whole,
  // with the server's time of this use next to the count; for items without a cool-down it is left
  // to spend().
  if (goods.item.getCoolDown() > 0)
    player.set(kPlayer + "bag." + goods.id, Value::map({{"count", player.world().get<Bag>().count(goods.id)},
                                                        {"time", player.world().serverMillis()}}));
  return 0;
}

// Uses an item in one of three ways: it yields a fixed resource, the reward that the player
// picked, or rewards drawn by chance. All checks of the request stand before useUp(), because
// nothing here would give the items back after a refusal.
AnswerTo<Given> use(PlayerData& player, const UsedItem& asked) {
  World& world = player.world();
  const Goods goods(player, asked.itemId, asked.amount);
  const ItemUse can = ItemUse::of(world, goods.item, goods.amount);
  if (!can.gives || goods.amount > can.most) return kBadRequest;
  // Unlike the bad requests above, this refusal carries a reason for the player, so it goes
  // through because().
  if (can.refusal) return player.because(can.refusal, can.why);
  const std::vector<std::string> rewards = goods.item.getRewardIds();
  const std::string type = goods.item.getType();
  const Value& target = goods.item.getTargetId();

  // The target's amount is for one item. With an amount of 50 and 3 items used, the player gets
  // 150.
  if (target.has("resource")) {
    const Amount gained{target["resource"].text(), target["amount"].integer() * goods.amount};
    if (const int code = useUp(player, goods)) return code;
    return Given{give(player, Amounts{gained})};
  }
  // The index counts from 1, and 0 stands for a request without one. With three rewards, 1 to 3
  // are accepted, while 0 and 4 are refused before anything is spent. Boxes without a choice
  // ignore the index.
  const auto chosen = static_cast<std::size_t>(asked.index.value_or(0));
  const bool choice = type == ItemType::kBoxSelect || type == ItemType::kBoxSelectOpen;
  if (choice && (chosen == 0 || chosen > rewards.size())) return kBadRequest;
  if (const int code = useUp(player, goods)) return code;
  // The whole amount goes into the one reward picked; a player who wants two different rewards has
  // to ask twice.
  if (choice) return Given{give(player, rewards[chosen - 1], goods.amount)};
  Value all = Value::list();
  // Every item used draws for itself, so five boxes can bring five different rewards. One is taken
  // off the drawn number because the list starts at 0. The gains are joined to a single list for
  // the answer.
  for (int i = 0; i < goods.amount; ++i) {
    const std::size_t drawn = static_cast<std::size_t>(world.random().random(static_cast<int>(rewards.size())) - 1);
    append(all, give(player, rewards[drawn]));
  }
  return Given{all};
}

// Sells goods for gold.
AnswerTo<Given> sell(PlayerData& player, const ItemAmount& asked) {
  const Goods goods(player, asked.itemId, asked.amount);
  if (!goods) return kBadRequest;
  // A sell number of 0 or less marks goods that can't be sold.
  if (goods.item.getSellNumber() <= 0) return kNotForSale;
  // The limit is spare() and not count(), so what the bag doesn't call spare can't be sold.
  if (goods.amount > player.world().get<Bag>().spare(goods.id)) return kNotEnough;
  // The price is for one piece: 4 pieces at 25 bring 100 gold.
  const std::int64_t gold = goods.item.getSellNumber() * goods.amount;
  return trade(player, {{goods.id, goods.amount}}, Amounts{{std::string(CurrencyIdKind::kGold), gold}});
}

/// Makes whole items from their pieces.
AnswerTo<Given> compose(PlayerData& player, const ItemAmount& asked) {
  // The amount asked for counts whole items, not pieces. If one takes 30 pieces, a request for 2
  // takes 60 pieces and gives 2 items. Goods whose target names no item can't be composed.
  const Goods goods(player, asked.itemId, asked.amount);
  const std::string whole = goods.item.getTargetId()["item"].text();
  if (whole.empty()) return kBadRequest;
  return trade(player, {{goods.id, goods.item.getPieces() * goods.amount}}, Amounts{{whole, goods.amount}});
}

/// Makes a hero from its pieces.
AnswerTo<Given> composeHero(PlayerData& player, const ItemAmount& asked) {
  // One request makes one hero; the amount in it is not looked at.
  World& world = player.world();
  const std::string hero = Item(world, asked.itemId).getTargetId()["hero"].text();
  if (!world.config().find<HeroBaseRow>(hero)) return kBadRequest;
  // The way is checked in both directions: the item names the hero, and the hero's cost must name
  // the same item. Otherwise an item that merely points at a hero could start a trade paid in
  // something else.
  const Amount cost = HeroGrowth(world).composeCost(hero);
  if (cost.id != asked.itemId) return kBadRequest;
  // This comes before the trade, so the pieces stay with a player who already has the hero.
  if (world.get<HeroList>().hasHero(hero)) return kAlreadyDone;
  // A hero isn't a plain amount of goods, so the gain is written as a reward with type, code and
  // amount, as begin() in develop.cpp does for the first heroes.
  return trade(
      player, {cost},
      Value::list({Value::map({{"type", static_cast<int>(RewardType::kHero)}, {"code", hero}, {"amount", 1}})}));
}

/// Changes pieces of a soul into crystals, once the player has that soul.
AnswerTo<Given> changeToCrystals(PlayerData& player, const ItemAmount& asked) {
  World& world = player.world();
  const Goods goods(player, asked.itemId, asked.amount);
  const std::string soul = goods.item.getTargetId()["soul"].text();
  if (!goods || soul.empty()) return kBadRequest;
  if (!world.get<HeroSoulBag>().getSoulById(soul)) return kConditionMissing;
  // The constant is the worth of one piece: at 5 crystals, 4 pieces become 20.
  const std::int64_t crystals = world.config().constant("HeroSoul_PieceCrystals").integer() * goods.amount;
  return trade(player, {{goods.id, goods.amount}}, Amounts{{"IM_SoulCrystal", crystals}});
}

/// Adds to how often something was bought today. `record` is a TimeRecordType.
void countPurchase(PlayerData& player, std::string_view record, int times) {
  // newDay() in develop.cpp sets these counters back to 0.
  player.add(kPlayer + "timeRecord." + std::string(record) + ".time", times);
}

// The offer is worked out once, before the counter rises, so the price paid and the energy given
// belong to the same offer. A purchase that pay() refuses isn't counted.
AnswerTo<EnergyBought> buyEnergy(PlayerData& player) {
  const Purchases::Offer offer = Purchases(player.world()).energy();
  if (const int code = pay(player, offer.step)) return code;
  countPurchase(player, TimeRecordType::kBuyStamina, 1);
  give(player, Amounts{{std::string(CurrencyIdKind::kPower), offer.amount}});
  return EnergyBought{offer.amount};
}

// Buys gold several times in one request, or once when no number is given. The payment covers all
// times together, while offer.amount is the gold of a single time.
AnswerTo<GoldBought> buyGold(PlayerData& player, const GoldTimes& asked) {
  World& world = player.world();
  const int times = static_cast<int>(asked.times.value_or(1));
  const Purchases::Offer offer = Purchases(world).gold(times);
  if (const int code = pay(player, offer.step)) return code;
  countPurchase(player, TimeRecordType::kBuyGold, times);
  GoldBought bought;
  std::int64_t sum = 0;
  for (int i = 0; i < times; ++i) {
    // Each time rolls for itself whether it is doubled. With 1000 gold a time and factors of 1, 2
    // and 1, the list shows three entries and the player gets 4000.
    const int factor = world.random().rand() < world.config().constant("BuyGold_Double").number() ? 2 : 1;
    bought.golds.push_back({offer.amount, factor});
    sum += offer.amount * factor;
  }
  // The gold arrives as one sum; the single rolls are in the answer for the client to show.
  give(player, Amounts{{std::string(CurrencyIdKind::kGold), sum}});
  return bought;
}

// Buys experience items, for a certain hero if the request names one; without one, the offer is
// asked for with an empty id. No counter is raised here.
AnswerTo<Given> buyEatItem(PlayerData& player, const BoughtExpItem& asked) {
  const Goods goods(player, asked.itemId, asked.amount);
  if (!goods) return kBadRequest;
  if (const int code =
          pay(player, Purchases(player.world()).expItem(goods.id, goods.amount, asked.heroId.value_or("")).step))
    return code;
  return Given{give(player, Amounts{{goods.id, goods.amount}})};
}

AnswerTo<Given> buyRareFood(PlayerData& player, const ItemAmount& asked) {
  const Goods goods(player, asked.itemId, asked.amount);
  if (!goods) return kBadRequest;
  const Purchases::Offer offer = Purchases(player.world()).rareFood(goods.id, goods.amount);
  if (const int code = pay(player, offer.step)) return code;
  // The counter rises by the amount and not by one, so a request for 5 counts like five requests
  // for 1.
  countPurchase(player, TimeRecordType::kBuyRareFood, goods.amount);
  return Given{give(player, Amounts{{goods.id, goods.amount}})};
}

/// Exchanges pieces that fit every hero of a rarity for such pieces of the next rarity.
AnswerTo<Given> changeSuperDebris(PlayerData& player, const SuperDebris& asked) {
  // The rule has two places: the first is what is paid, the second what is received, both for one
  // exchange. If it says 10 pieces for 1, a request for 3 takes 30 and gives 3.
  const Value& rule = player.world().config().constant("Item_FAllExchange");
  const auto side = [&](std::size_t place) {
    return Amounts{{rule.at(place)["item"].text(), rule.at(place)["amount"].integer() * asked.amount}};
  };
  return trade(player, side(0), side(1));
}

}  // namespace

// Ties the requests about goods to their handlers. features::develop() calls it while it sets up
// the server.
void bag(Server& server) {
  server.handle(kUseItem, use);
  server.handle(kSellItem, sell);
  server.handle(kComposeItem, compose);
  server.handle(kComposeHero, composeHero);
  // Both requests take the same parameters and do the same, so they share a handler.
  for (const auto& ask : {kDecombineSoulItem, kTransferSoulEssence}) server.handle(ask, changeToCrystals);
  server.handle(kBuyEnergy, buyEnergy);
  server.handle(kBuyGold, buyGold);
  server.handle(kBuyEatItem, buyEatItem);
  server.handle(kBuyRareFood, buyRareFood);
  server.handle(kChangeSuperDebris, changeSuperDebris);
}

}  // namespace qel::develop
