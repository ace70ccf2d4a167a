/*
 * Decides when a draw is free, what it costs and what it brings. The player's counters come from
 * the synchronized "drawInfo", the pools and their rules from config. A draw first asks dueRule()
 * whether a guarantee must be served and otherwise picks an entry by weight; each hero drawn goes
 * through resetDrawCounts(). draw() writes only to the counts it is given, so the caller has to
 * keep them for the next draw.
 */
#include "qel/gameplay/develop/model/recruit/Recruit.h"

#include <algorithm>

#include "common/Fields.h"
#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {
namespace {

using namespace protocol::develop;

std::vector<std::string> heroesOf(ConfigReader& config, int rarity) {
  std::vector<std::string> heroes;
  for (const HeroBaseRow& hero : config.rows<HeroBaseRow>())
    if (hero.rarity == rarity) heroes.push_back(hero.id);
  return heroes;
}

/// With which draw a rule of "Guarantee" brings its hero at the latest, 1 for the next one.
int drawsUntil(const Value& rule, const Value& counts) {
  // With "after" 9 and a count of 7 the hero comes with the third draw from now: 9 + 1 - 7. From a
  // count of 9 on it is the next draw, and the result does not go below 1.
  return std::max(rule["after"].asInt() + 1 - counts[rule["rarity"].text()].asInt(), 1);
}

Value entry(RewardType type, const std::string& code, std::int64_t amount) {
  return Value::map({{"type", static_cast<int>(type)}, {"code", code}, {"amount", amount}});
}

}  // namespace

RowOf<"DrawPool"> Recruit::pool(std::string_view poolId) const { return _world.config().row<"DrawPool">(poolId); }
const Value& Recruit::drawInfo() const { return _world.get<PlayerSync>().part("drawInfo"); }

// Returns 0 when nothing has to be waited for: the pool has no timer, its free draw was not used
// yet, or the wait is over. "cd" is in seconds and the stored time in milliseconds, hence the
// factor 1000.
std::int64_t Recruit::nextFreeTime(std::string_view poolId) const {
  const auto row = pool(poolId);
  const bool member = row.has("MemberFreeReset") && _world.get<RechargeAndVipModel>().getMember().isActive();
  const std::string rule = (member ? row["MemberFreeReset"] : row["FreeReset"]).text();
  if (rule.empty()) return 0;
  const std::int64_t last = drawInfo()["pools"][poolId]["freeTime"].integer();
  if (last == 0) return 0;
  const std::int64_t wait = _world.config().row<ResetRow>(rule).resetSystem["cd"].integer() * 1000;
  return last + wait > _world.serverMillis() ? last + wait : 0;
}

bool Recruit::isFree(std::string_view poolId) const {
  const auto row = pool(poolId);
  // A pool with a timer goes by the timer alone; the daily count matters only for pools without
  // one.
  return row.has("FreeReset") ? nextFreeTime(poolId) == 0 : freeDrawsLeft(poolId) > 0;
}

int Recruit::freeDrawsADay(std::string_view poolId) const {
  const std::string_view rule = pool(poolId)["DailyFree"].view();
  return _world.config().row<ResetRow>(rule).resetValue();
}

int Recruit::freeDrawsLeft(std::string_view poolId) const {
  return std::max(freeDrawsADay(poolId) - drawInfo()["pools"][poolId]["freeCount"].asInt(), 0);
}

Recruit::NextGuarantee Recruit::nextGuarantee(std::string_view poolId) const {
  const auto row = pool(poolId);
  const Value& rules = row["Guarantee"];
  const Value& counts = drawInfo()["waited"][row["Counter"].view()];
  // A rule that names a hero is reported at once. For the others the smallest number of draws is
  // kept, and dueRule() then tells which rule takes effect there.
  int soonest = 0;
  for (const Value& rule : rules.items()) {
    const int draws = drawsUntil(rule, counts);
    if (rule.has("hero")) return {rule["rarity"].asInt(), draws, hasAllOf(rule), rule["hero"].text()};
    soonest = soonest == 0 ? draws : std::min(soonest, draws);
  }
  if (soonest == 0) return {};
  // dueRule() may call for a hero one draw before his own rule does.
  for (const int draws : {std::max(soonest - 1, 1), soonest})
    if (const Value* due = dueRule(rules, counts, draws)) return {(*due)["rarity"].asInt(), draws, hasAllOf(*due), ""};
  return {};
}

GrowthStep Recruit::price(std::string_view poolId, bool savesCoupons) const {
  const auto row = pool(poolId);
  if (row.isNull()) return {{}, kBadRequest};
  if (row.has("Unlock") && !SystemKeeper(_world).isUnlock(row["Unlock"].view())) return {{}, kLocked};
  if (isFree(poolId)) return {};
  const std::string coupon = savesCoupons ? "" : row["Coupon"].text();
  const std::int64_t asked = row["CouponCost"].integer();
  // Never more than the draw asks for, so a full set of coupons pays alone and currency is not
  // touched.
  const std::int64_t held = coupon.empty() ? 0 : std::min(_world.get<Bag>().count(coupon), asked);
  if (held > 0 && held == asked) return {{{coupon, asked}}};
  // When there are too few coupons for all draws, each pays for one, and currency pays for the others.
  const std::int64_t cost = row["Cost"].integer(), times = timesOfDraw(poolId);
  // The price of one draw is rounded up. A cost of 100 for 3 draws makes 34 each, so one coupon
  // leaves 66 to pay and two leave 32. The lower bound of 0 below keeps the rounding from making
  // the rest negative.
  const std::int64_t once = (cost + times - 1) / times;
  GrowthStep price{{{row["Currency"].text(), std::max<std::int64_t>(cost - held * once, 0)}}};
  if (held > 0) price.costs.insert(price.costs.begin(), {coupon, held});
  const std::int64_t most = row["DailyMost"].integer();
  if (most > 0 && drawInfo()["daily"][row["Counter"].text()].integer() + timesOfDraw(poolId) > most)
    price.refusal = kNoTimesLeft;
  return price;
}

int Recruit::boxTimes() const { return drawInfo()["boxTimes"].asInt(); }

std::vector<Recruit::Box> Recruit::boxes() const {
  std::vector<Box> all;
  for (const Value& threshold : _world.config().constant("DrawCard_BoxTimes").items()) {
    Box box{.times = threshold.asInt()};
    // The box is not in the list yet, so the list's size is the box's own index, and the two
    // constants must run in parallel.
    box.rewards = &_world.config().constant("DrawCard_BoxReward").at(all.size());
    if (drawInfo()["boxes"].has(std::to_string(box.times)))
      box.state = RecruitBoxState::kHasReceived;
    else if (boxTimes() >= box.times)
      box.state = RecruitBoxState::kCanReceive;
    all.push_back(box);
  }
  return all;
}

bool Recruit::hasRedPoint() const {
  // The price is asked as well, because a locked pool can have a free draw, too.
  for (const std::string& id : _world.config().getKeysOfTable("DrawPool"))
    if (isFree(id) && price(id).refusal == 0) return true;
  const std::vector<Box> all = boxes();
  return std::ranges::any_of(all, [](const Box& box) { return box.state == RecruitBoxState::kCanReceive; });
}

std::int64_t Recruit::nextBoxReset() const {
  const TimeUtil& time = _world.get<TimeUtil>();
  return time.getNextRefreshTime(time.now(), _world.config().row<ResetRow>("DrawCard_DiamondTimes").resetSystem);
}

Recruit::LastDraw Recruit::lastDraw() const { return readFields<LastDraw>(drawInfo()["last"]); }

std::vector<Recruit::Chance> Recruit::chances(std::string_view poolId) const {
  std::vector<Chance> all;
  double sum = 0;
  for (const Value& draw : pool(poolId)["Draws"].items()) {
    const std::string hero = draw["hero"].text();
    const int rarity = hero.empty() ? draw["rarity"].asInt() : _world.config().row<HeroBaseRow>(hero).rarity;
    // `chance` holds the plain weight until the sum is known, then its share: weights 1 and 3
    // become 0.25 and 0.75. The least likely entries end up first.
    all.push_back({draw["kind"].text(), rarity, hero.empty() ? draw["code"].text() : hero, draw["amount"].integer(1),
                   draw["weight"].number()});
    sum += all.back().chance;
  }
  for (Chance& chance : all) chance.chance /= sum;
  std::ranges::stable_sort(all, [](const Chance& a, const Chance& b) { return a.chance < b.chance; });
  return all;
}

std::string Recruit::randomHero(int rarity) const { return oneOf(_world.random(), heroesOf(_world.config(), rarity)); }

std::vector<std::string> Recruit::drawableHeroes(int rarity) const {
  const std::vector<std::string> all = heroesOf(_world.config(), rarity);
  std::vector<std::string> heroes = all;
  const Value& onTheWay = _world.config().constant("DrawCard_OnTheWay");
  // Leaves out heroes tied to a stage that the player has not passed. If that removes all of them,
  // the full list is returned, so that a draw still has someone to choose from.
  std::erase_if(heroes, [&](const std::string& id) {
    return onTheWay.has(id) && !_world.get<Stages>().isPass(onTheWay[id].view());
  });
  return heroes.empty() ? all : heroes;
}

std::vector<std::string> Recruit::missingHeroes(int rarity) const {
  std::vector<std::string> heroes = drawableHeroes(rarity);
  std::erase_if(heroes, [this](const std::string& id) { return _world.get<HeroList>().hasHero(id); });
  return heroes;
}

// Prefers heroes the player lacks, then owned ones that still have a price for the next star, then
// any drawable one. The second step may look up each hero without a null check, because by then
// none is missing.
std::string Recruit::randomNewHero(int rarity) const {
  const std::vector<std::string> missing = missingHeroes(rarity), all = drawableHeroes(rarity);
  if (!missing.empty()) return oneOf(_world.random(), missing);
  std::vector<std::string> growing = all;
  std::erase_if(growing, [this](const std::string& id) {
    return _world.get<HeroList>().getHeroById(id)->getNextStarCost() == 0;
  });
  return oneOf(_world.random(), growing.empty() ? all : growing);
}

bool Recruit::hasAllOf(const Value& rule) const {
  return rule.has("hero") ? _world.get<HeroList>().hasHero(rule["hero"].view())
                          : missingHeroes(rule["rarity"].asInt()).empty();
}

const Value* Recruit::dueRule(const Value& rules, const Value& counts, int draws) const {
  // The first rule within reach counts as the rarest, so the rules have to be listed from rarest
  // to most common.
  const Value *rarest = nullptr, *due = nullptr;
  for (const Value& rule : rules.items()) {
    const int until = drawsUntil(rule, counts);
    // Due neither with this draw nor with the one after it.
    if (until > draws + 1) continue;
    const bool isDue = until <= draws;
    if (!rarest) rarest = &rule;
    // An owned hero and a new one need a draw each.
    if (hasAllOf(*rarest) && !hasAllOf(rule)) return isDue ? &rule : rarest;
    if (isDue && !due) due = &rule;
    // The hero whom the pool names gives way only to a rarer one.
    if (isDue && rule.has("hero")) break;
  }
  return due;
}

// A hero satisfies the rules of the same or a lower rarity. An owned hero does not reset a rule
// that still has missing heroes, unless the rule names that very hero. Whether the hero is owned
// is read from the HeroList at the time of the call.
void Recruit::resetDrawCounts(const Value& rules, const std::string& heroId, Value& counts) const {
  const std::int64_t rarity = _world.config().row<HeroBaseRow>(heroId).rarity;
  const bool isKnown = _world.get<HeroList>().hasHero(heroId);
  for (const Value& rule : rules.items()) {
    const bool waitsOn = isKnown && rule["hero"].view() != heroId && !missingHeroes(rule["rarity"].asInt()).empty();
    if (rule["rarity"].integer() <= rarity && !waitsOn) counts.set(rule["rarity"].text(), 0);
  }
}

Value Recruit::draw(std::string_view poolId, Value& counts, bool firstEver) const {
  const auto row = pool(poolId);
  const Value& rules = row["Guarantee"];
  const auto hero = [&](const std::string& id) {
    resetDrawCounts(rules, id, counts);
    return entry(RewardType::kHero, id, 1);
  };
  // Must be asked before the counts rise, since drawsUntil() expects the draws made so far. The
  // rise in turn comes before hero(), so that a reset count ends at 0 and not at 1.
  const Value* due = dueRule(rules, counts, 1);
  for (const Value& rule : rules.items())
    counts.set(rule["rarity"].text(), counts[rule["rarity"].text()].integer() + 1);
  // The fixed first hero goes ahead of a due guarantee.
  if (firstEver && row.has("First")) return hero(row["First"].text());
  if (due) return hero(due->has("hero") ? (*due)["hero"].text() : randomNewHero((*due)["rarity"].asInt()));

  double sum = 0;
  for (const Value& chance : row["Draws"].items()) sum += chance["weight"].number();
  // Picks an entry in proportion to its weight. With weights 1 and 3 and a random number of 0.5,
  // `left` starts at 2, falls to 1 and then to -2, so the second entry is drawn. If rounding keeps
  // `left` from going below 0, the last entry stands.
  double left = sum * _world.random().rand();
  const Value* drawn = &row["Draws"].at(0);
  for (const Value& chance : row["Draws"].items()) {
    drawn = &chance;
    left -= chance["weight"].number();
    if (left < 0) break;
  }
  // The entry of a pool may name a hero. Otherwise a random hero of the entry's rarity is drawn.
  const auto heroOf = [this](const Value& entry, bool isWholeHero) {
    const int rarity = entry["rarity"].asInt();
    return entry.has("hero") ? entry["hero"].text()
           : isWholeHero     ? oneOf(_world.random(), drawableHeroes(rarity))
                             : randomHero(rarity);
  };
  const std::string_view kind = (*drawn)["kind"].view();
  const std::int64_t amount = (*drawn)["amount"].integer(1);
  // Only whole heroes are limited to drawableHeroes() and reset the guarantee counts. Pieces may
  // belong to any hero of the rarity and leave the counts as raised above.
  if (kind == "HERO") return hero(heroOf(*drawn, true));
  if (kind == "PIECE") {
    const std::string id = heroOf(*drawn, false);
    return entry(RewardType::kItem, _world.config().row<HeroBaseRow>(id).itemId, amount);
  }
  if (kind == "EQUIP_PIECE") {
    // Pieces of equipment are for a hero that the player owns.
    const std::vector<std::string> owned = _world.get<HeroList>().getOwnHeroIds();
    // A player without heroes gets a piece for a random hero of rarity 11.
    const std::string id = owned.empty() ? randomHero(11) : oneOf(_world.random(), owned);
    return entry(RewardType::kItem, "IM_F" + id + "_E" + std::to_string(_world.random().random(4)), amount);
  }
  return entry(RewardType::kItem, (*drawn)["code"].text(), amount);
}

}  // namespace qel
