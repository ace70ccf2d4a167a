#pragma once

#include <cstdint>
#include <string_view>

#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "server/core/Server.h"

namespace qel {

/// Prices and rewards, the same for every feature's handlers.

/// Takes all costs, or nothing. 0 when paid, else the ResultCode to refuse with; the player reads what is missing.
int spend(PlayerData& player, const Amounts& costs);
/// Gives back costs that were paid at `spentAt`, in server seconds. If the player spends them again on the same day,
/// quests don't count them a second time.
void payBack(PlayerData& player, const Amounts& costs, std::int64_t spentAt);
/// Returns what spend() would return, without paying.
int refuseUnpaid(PlayerData& player, const Amounts& costs);
/// 0 when a function, a row of "UnlockSystem", is open to the player; else kLocked, and the player reads what opens it.
int refuseLocked(PlayerData& player, std::string_view function);

/// Stores how much has recovered so far of the goods that recover with time, such as stamina. Needed before their limit
/// changes, because a full store would otherwise rise to the new limit at once. Also needed at each login and when the
/// clock jumps, because it may come back to hours that have counted already.
void writeRecovery(PlayerData& player);

/// Stores the level and experience that a hero has gained. A new level counts as a deed.
void storeExp(PlayerData& player, const Hero& hero, const HeroGrowth::ExpResult& result);

/// Gives reward entries: [{type, code, amount}], or the id of a row of "Reward". `factor` multiplies amounts.
///
/// The answer lists what arrived, as screens show it. A hero that the player already has arrives as pieces of that
/// hero; experience raises the player's level, with the stamina that a level brings; nothing goes beyond what can be
/// held.
Value give(PlayerData& player, const Value& rewards, double factor = 1);
Value giveReward(PlayerData& player, std::string_view rewardId, double factor = 1);
template <class Text>
requires std::is_convertible_v<const Text&, std::string_view> Value give(PlayerData& player, const Text& rewardId,
                                                                         double factor = 1) {
  return giveReward(player, rewardId, factor);
}
Value give(PlayerData& player, const Amounts& amounts);

/// Pays and gives in one go, and answers with {rewards}; or refuses, and nothing has changed hands.
template <class Goods>
Answer trade(PlayerData& player, const Amounts& costs, const Goods& goods) {
  if (const int code = spend(player, costs)) return Answer::refuse(code);
  return Value::map({{"rewards", give(player, goods)}});
}

/// A whole number above 0 that a client has sent; 0 for anything else.
int countOf(const Value& sent, int most = 1'000'000);
/// countOf() for a parameter that may be left out, which means 1.
int timesOf(const Value& params, std::string_view name, int most = 1'000'000);

/// What a row of "Reward" holds.
const Value& rewardContent(World& world, std::string_view rewardId);
/// Adds what `more` lists to a list of rewards.
void append(Value& rewards, const Value& more);

/// The shape of a reward entry for an item or a currency.
Value rewardEntry(std::string_view id, std::int64_t amount);

}  // namespace qel
