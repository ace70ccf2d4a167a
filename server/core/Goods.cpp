/*
 * Moves goods into and out of a player's data and reports what has arrived as reward entries.
 * Rewards are split by type: heroes and souls that the player already owns turn into pieces, and
 * experience goes to the level code. Bag counts go through change(), which respects the holding
 * limit and settles recovery first. Spending checks the whole price before it subtracts anything.
 * spend() and payBack() share a secret record of the day's refunds, so that goods spent again
 * after a refund don't count twice as spent.
 */
#include "server/core/Goods.h"

#include <algorithm>

#include "common/Log.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/reward/model/RewardRow.h"
#include "server/core/Lived.h"

namespace qel {
namespace {

using namespace protocol::develop;

// A player's secret: how much of each item was paid back, by id. It holds for one "day", as quests begin anew each day.
constexpr const char* kPaidBack = "paidBack";

std::int64_t todayOf(PlayerData& player) { return player.world().get<TimeUtil>().today(); }

/// Keeps goods that recover with time from recovering twice in the same hours when the clock was set back.
void recoverOnce(PlayerData& player, const std::string& id) {
  const Bag& bag = player.world().get<Bag>();
  if (!bag.recovers(id)) return;
  // The helper works in seconds and the bag's time in milliseconds, hence the division and the
  // factor 1000.
  const std::int64_t until =
      1000 * filledUntil(player.secret("develop.recovered." + id), player.world().serverMillis() / 1000);
  const BagEntry* entry = bag.getEntryById(id);
  // The time only ever moves forward here. An entry whose time is 0 stays as it is.
  if (entry && entry->time > 0 && entry->time < until) player.set(kPlayer + "bag." + id + ".time", until);
}

/// Changes how much of an item the player has, as far as there is room. Returns by how much.
std::int64_t change(PlayerData& player, const std::string& id, std::int64_t by) {
  // This has to come before the bag is read, because it may move the entry's time on which the
  // count below rests.
  recoverOnce(player, id);
  const Bag& bag = player.world().get<Bag>();
  // A bag that is already above its limit has room 0, not less, so nothing is taken away by
  // accident. With limit 100 and count 95, a gain of 10 becomes 5; with count 120 it becomes 0. A
  // negative `by` is always below the room and passes whole, so the caller must have checked that
  // the player has enough.
  const std::int64_t room = std::max<std::int64_t>(bag.holdingLimit(id) - bag.count(id), 0);
  const std::int64_t arrived = std::min(by, room);
  const Value entry = bag.changed(id, arrived);
  const std::string path = kPlayer + "bag." + id;
  // An ordinary item that is used up loses its entry. Currencies, and entries with a time, stay
  // even at 0.
  if (!Item::isCurrency(id) && entry["count"].integer() == 0 && !entry.contains("time"))
    player.remove(path);
  else
    player.set(path, entry);
  return arrived;
}

/// Adds experience, with all levels that it brings. Heroes whose level was held back by the player's go on.
void gainExp(PlayerData& player, std::int64_t exp) {
  World& world = player.world();
  const int before = world.get<Player>().getLevel();
  const Player::LevelAndExp grown = world.get<Player>().afterExp(exp);
  std::int64_t stamina = 0;
  // Each level that is left behind pays its own row: going from 3 to 5 adds the stamina of rows 3
  // and 4.
  for (int level = before; level < grown.level; ++level)
    stamina += world.config().row<"Level">(std::to_string(level))["GetPower"].integer();
  player.set(kPlayer + "exp", grown.exp);
  if (grown.level == before) return;
  // Recovery is written while the old level still stands, so that time already passed isn't
  // reckoned with the new one.
  writeRecovery(player);
  player.set(kPlayer + "level", grown.level);
  // The room is measured after the new level is stored. Stamina beyond the holding limit is
  // dropped.
  change(player, std::string(CurrencyIdKind::kPower), stamina);
  const HeroGrowth heroes(world);
  for (const std::string& id : world.get<HeroList>().getOwnHeroIds()) {
    const Hero& hero = *world.get<HeroList>().getHeroById(id);
    if (hero.getExpPool() == 0) continue;
    // Adding 0 experience lets the hero use up what waits in the pool, now under the limit that
    // follows from the new level.
    storeExp(player, hero, heroes.afterExp(hero, 0, heroes.levelLimit(false)));
  }
  player.did({DeedKind::kPlayerLevel, static_cast<double>(grown.level - before)});
}

void gainVipExp(PlayerData& player, std::int64_t exp) {
  const Player& vip = player.world().get<Player>();
  const std::int64_t sum = vip.getVipExp() + exp;
  // The level never falls: if the sum is worth level 2 and the player has 3, it stays 3.
  const int level = std::max(player.world().get<RechargeAndVipModel>().levelOf(sum), vip.getVipLevel());
  player.set(kPlayer + "vipExp", sum);
  player.set(kPlayer + "vipLevel", level);
}

/// Returns the reward entry with what has arrived.
Value giveItem(PlayerData& player, const std::string& id, std::int64_t amount) {
  // Both kinds of experience are reported in full. Other goods report what change() found room
  // for.
  std::int64_t arrived = amount;
  if (id == CurrencyIdKind::kExp) {
    gainExp(player, amount);
  } else if (id == CurrencyIdKind::kVipExp) {
    gainVipExp(player, amount);
  } else if (id == "IR_DiamondVIP") {
    // Bought diamonds are ordinary ones that also bring VIP experience.
    arrived = change(player, std::string(CurrencyIdKind::kDiamond), amount);
    // VIP experience counts the full amount, even when not all diamonds had room.
    gainVipExp(player, amount);
  } else {
    arrived = change(player, id, amount);
  }
  return rewardEntry(id, arrived);
}

/// Puts a new hero on a free place of the main team, unless the player leaves another hero out of it on purpose.
void joinMainTeam(PlayerData& player, const std::string& id) {
  // The hero must be stored already, because its type is looked up below without a check for null.
  World& world = player.world();
  const Team* saved = world.get<TeamBook>().getTeam(TeamType::kMain);
  if (!saved || saved->getWaves().empty()) return;
  const HeroList& heroes = world.get<HeroList>();
  const BattleMatrixRow& layout = TeamRules(world).layout(TeamType::kMain);
  if (saved->getOccupiedMemberCount(1) >= layout.room()) return;
  // One other owned hero outside the team is enough to leave the team alone.
  for (const std::string& other : heroes.getOwnHeroIds())
    if (other != id && !saved->isInTeam(other)) return;
  std::vector<Team::Places> waves = saved->getWaves();
  const bool guard = heroes.getHeroById(id)->getType() == HeroType::kTank;
  // Only the first wave is filled. A cell of 0 or less means that no place suits the hero.
  if (const int cell = TeamRules::freeCell(waves.front(), layout.battleField, guard); cell > 0) {
    waves.front()[cell] = id;
    Team team = *saved;
    team.setWaves(std::move(waves));
    player.set(kPlayer + "teams." + std::string(TeamType::kMain), team.toValue());
  }
}

Value giveHero(PlayerData& player, const std::string& id) {
  // Works on one hero at a time. The first copy is stored as a hero and may join the team; a later
  // one becomes pieces, and the entry then names the hero in `heroId` and carries the amount of
  // pieces that arrived.
  const HeroGrowth growth(player.world());
  if (!player.world().get<HeroList>().hasHero(id)) {
    player.set(heroPath(id), growth.newHero(id));
    joinMainTeam(player, id);
    return Value::map({{"type", static_cast<int>(RewardType::kHero)}, {"code", id}, {"amount", 1}});
  }
  const Amount snippets = growth.piecesForOwned(id);
  Value entry = giveItem(player, snippets.id, snippets.amount);
  entry.set("heroId", id);
  return entry;
}

Value giveSoul(PlayerData& player, const std::string& id) {
  Value entry = Value::map({{"type", static_cast<int>(RewardType::kHeroSoul)}, {"code", id}, {"amount", 1}});
  if (!player.world().get<HeroSoulBag>().getSoulById(id)) {
    player.set(soulPath(id), Value::map({{"level", 1}}));
    return entry;
  }
  // A second copy turns into a fixed number of pieces. The entry keeps the soul's own code and
  // names the pieces in `targetItemId`.
  const std::string pieces = HeroSoulItem::getPieceId(id);
  const std::int64_t amount = player.world().config().constant("HeroSoul_DoubleWorth").integer();
  giveItem(player, pieces, amount);
  entry.set("amount", amount);
  entry.set("targetItemId", pieces);
  return entry;
}

}  // namespace

void storeExp(PlayerData& player, const Hero& hero, const HeroGrowth::ExpResult& result) {
  // A copy, because the change may replace the hero.
  const std::string id = hero.getId();
  // Has to be worked out before the level is stored, as the difference would be lost afterwards.
  const int gained = result.level - hero.getLevel();
  player.set(heroPath(id, "level"), result.level);
  player.set(heroPath(id, "exp"), result.exp);
  player.set(heroPath(id, "expPool"), result.pool);
  if (gained > 0) player.did({DeedKind::kHeroLevel, static_cast<double>(gained), {id}});
}

int countOf(const Value& sent, int most) {
  const double number = sent.number();
  // Whatever isn't a whole number from 1 to `most` gives 0: with `most` 10, 3 stays 3, while 2.5,
  // 11 and NaN become 0. The range is tested before the cast, so the cast can't overflow.
  return number >= 1 && number <= most && number == floorFixed(number) ? static_cast<int>(number) : 0;
}

int timesOf(const Value& params, std::string_view name, int most) {
  // A missing parameter means once, but one that is present and invalid gives 0, which the caller
  // can tell apart.
  return params.has(name) ? countOf(params[name], most) : 1;
}

void writeRecovery(PlayerData& player) {
  // The ids are collected first, because change() writes to the bag that the loop walks through. A
  // change by 0 stores the entry as it stands now.
  std::vector<std::string> ids;
  for (const auto& [id, entry] : player.world().get<Bag>().entries())
    if (player.world().get<Bag>().recovers(id)) ids.push_back(id);
  for (const std::string& id : ids) change(player, id, 0);
}

Value rewardEntry(std::string_view id, std::int64_t amount) {
  return Value::map({{"type", static_cast<int>(RewardType::kItem)}, {"code", id}, {"amount", amount}});
}

int refuseUnpaid(PlayerData& player, const Amounts& costs) {
  const auto missing = player.world().get<Bag>().shortage(costs);
  // 0 means that the player can pay. Otherwise one missing item is named in the message.
  if (!missing) return 0;
  return player.because(kNotEnough, "Item_Short", Value::map({{"name", Item(player.world(), missing->id).getName()}}));
}

int refuseLocked(PlayerData& player, std::string_view function) {
  const auto unlock = SystemKeeper(player.world()).isUnlock(function);
  return unlock ? 0 : player.because(kLocked, unlock.tip);
}

int spend(PlayerData& player, const Amounts& costs) {
  // Nothing has been changed yet when this returns, so a refused price costs nothing.
  if (const int code = refuseUnpaid(player, costs)) return code;
  for (const Amount& cost : merged(costs)) {
    change(player, cost.id, -cost.amount);
    const Value& known = std::as_const(player).secret(kPaidBack);
    // A record from another day counts as 0. The key "day" lies in the same map as the item ids.
    const std::int64_t back = known["day"].integer() == todayOf(player) ? known[cost.id].integer() : 0;
    // With 30 paid back today and a cost of 50, 30 are spent again, the record drops to 0 and the
    // deed reports 20. With a cost of 20, the record drops to 10 and there is no deed.
    const std::int64_t again = std::min(back, cost.amount);
    if (again > 0) player.secret(kPaidBack).set(cost.id, back - again);
    if (cost.amount > again) player.did({DeedKind::kSpend, static_cast<double>(cost.amount - again), {cost.id}});
  }
  return 0;
}

void payBack(PlayerData& player, const Amounts& costs, std::int64_t spentAt) {
  give(player, costs);
  // The goods are returned in any case, but only spending of the same day is recorded, since the
  // deeds of earlier days are over.
  if (player.world().get<TimeUtil>().dayNumber(spentAt) != todayOf(player)) return;
  Value& back = player.secret(kPaidBack);
  // The first refund of a day replaces the whole record, so amounts from an earlier day can't mix
  // with new ones.
  if (back["day"].integer() != todayOf(player)) back = Value::map({{"day", todayOf(player)}});
  for (const Amount& cost : costs) back.set(cost.id, back[cost.id].integer() + cost.amount);
}

Value give(PlayerData& player, const Value& rewards, double factor) {
  Value given = Value::list();
  // The VIP level is read once before the loop, so VIP experience among these rewards doesn't
  // change which entries apply.
  for (const Value& entry : vipContent(rewards, player.world().get<Player>().getVipLevel()).items()) {
    const std::string code = entry["code"].text();
    // A missing amount counts as 1, and fractions are cut off: 3 with factor 1.5 gives 4, while 1
    // with factor 0.5 gives 0 and is skipped.
    const auto amount = static_cast<std::int64_t>(floorFixed(entry["amount"].number(1) * factor));
    if (code.empty() || amount <= 0) continue;
    const std::int64_t type = entry["type"].integer(static_cast<int>(RewardType::kItem));
    switch (static_cast<RewardType>(type)) {
      case RewardType::kItem:
        // An item for which there was no room at all is left out of the answer.
        if (const Value arrived = giveItem(player, code, amount); arrived["amount"].integer() > 0) given.push(arrived);
        break;
      case RewardType::kHero:
        // One call for each copy, so an amount of 3 for a new hero gives the hero once and pieces
        // twice.
        for (std::int64_t i = 0; i < amount; ++i) given.push(giveHero(player, code));
        break;
      case RewardType::kHeroSoul:
      case RewardType::kBattleSoul:
        for (std::int64_t i = 0; i < amount; ++i) given.push(giveSoul(player, code));
        break;
      case RewardType::kHeadFrame:
        // Head frames stay for ever, so nobody gets one twice.
        if (player.at(kPlayer + "headFrames." + code).present()) break;
        player.set(kPlayer + "headFrames." + code, 1);
        // Reported as written in the reward, without the factor.
        given.push(entry);
        break;
      case RewardType::kMythGrow:
        // The currency is fixed here; the entry's own code is not used for it.
        given.push(giveItem(player, std::string(CurrencyIdKind::kMythGrow), amount));
        break;
      default:
        // An unknown type is logged and skipped, and the remaining entries are still given.
        Log("server").error("Nobody can give {}: no such type of reward: {}", code, type);
    }
  }
  return given;
}

Value giveReward(PlayerData& player, std::string_view rewardId, double factor) {
  return give(player, rewardContent(player.world(), rewardId), factor);
}

const Value& rewardContent(World& world, std::string_view rewardId) {
  // The reference points into the configuration, so nothing is copied.
  return world.config().row<RewardRow>(rewardId).content.written();
}

void append(Value& rewards, const Value& more) {
  for (const Value& entry : more.items()) rewards.push(entry);
}

Value give(PlayerData& player, const Amounts& amounts) {
  Value given = Value::list();
  // The same id listed twice is given once with the sum. Unlike the other give(), this one also
  // lists items of which nothing arrived.
  for (const Amount& one : merged(amounts)) given.push(giveItem(player, one.id, one.amount));
  return given;
}

}  // namespace qel
