/*
 * Tells what a reward is called, how good it is, what it looks like and what it does, and reads
 * reward lists for the current player. The type of a reward, and for some its code, chooses the
 * table, and record() makes that choice for the getters. Quality and picture first try a
 * currency's step by amount, then fall back to that row. Lists go from the raw table content
 * through the choice by VIP level to Reward values, which can then have owned heroes swapped for
 * pieces or equal entries added up.
 */
#include "qel/gameplay/reward/model/Reward.h"

#include <algorithm>

#include "common/AmountText.h"
#include "common/Fields.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/bag/Item.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibConfig.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/gameplay/reward/model/RewardRow.h"

namespace qel {

// A plain list is told by its first entry, which is no map or has a "type", and comes back
// unchanged. Otherwise [{"0": A, "3": B}] gives A at VIP 2 and B at VIP 3. The result refers into
// `content`, which must outlive it.
const Value& vipContent(const Value& content, int vipLevel) {
  if (!content.at(0).isMap() || content.at(0).contains("type")) return content;
  // Stands when the player has reached none of the listed levels.
  const Value* best = &content.at(0)["0"];
  // Starts below 0 so that level 0 can win. A level that isn't a number counts as 0, and of equal
  // levels the first one found stays.
  int reached = -1;
  for (const Value& levels : content.items())
    for (const auto& [level, entries] : levels.members())
      if (const int number = static_cast<int>(parseNumber(level).value_or(0)); number <= vipLevel && number > reached) {
        reached = number;
        best = &entries;
      }
  return *best;
}

namespace {

/// The quality or the picture of a currency, which get better with the amount. `list`: the column that has them. Null
/// for rewards that are no currency.
const Value& byAmount(World& world, const Reward& reward, const char* list) {
  const bool isMythGrow = reward.type == RewardType::kMythGrow && reward.code == "0";
  const auto money = world.config().row<"ResourcesIcon">(isMythGrow ? "IR_MythGrow" : reward.code);
  const Value& limits = money["Segmentation"];
  // The first limit isn't compared, so an amount below it still gets step 0. With limits 0, 100
  // and 1000, an amount of 99 gives step 0, 100 gives step 1, and 5000 stops at step 2, the last
  // one.
  std::size_t step = 0;
  while (step + 1 < limits.size() && reward.amount >= limits.at(step + 1).integer()) ++step;
  // The step serves as index here, so the column has to run parallel to "Segmentation".
  return money.record()[list].at(step);
}

bool isSoul(const Reward& reward) {
  return reward.type == RewardType::kHeroSoul || reward.type == RewardType::kBattleSoul;
}

}  // namespace

// Defined here, where Reward is a complete type; RewardRow.h only declares it.
const RowKind RewardRow::kTable = readRows<RewardRow>("Reward");

const Value& RewardSystem::record(const Reward& reward) const {
  ConfigReader& config = _world.config();
  if (reward.type == RewardType::kHero) return config.row<"HeroBase">(reward.code);
  if (isSoul(reward)) return config.row<"HeroSoulLib">(reward.code);
  if (reward.type == RewardType::kHeadFrame) return config.row<"Frame">(reward.code);
  // Has to come before the next check, which would look up the code "0" in "MythItem".
  if (reward.type == RewardType::kMythGrow && reward.code == "0") return config.row<"ResourcesIcon">("IR_MythGrow");
  if (reward.type == RewardType::kMythGrow) return config.row<"MythItem">(reward.code);
  // An id that is in both tables is described by "Item".
  const auto item = config.row<"Item">(reward.code);
  return item.isNull() ? config.row<"ResourcesIcon">(reward.code).record() : item.record();
}

std::string RewardSystem::getName(const Reward& reward) const {
  if (isSoul(reward)) return HeroSoulItem::getName(_world, reward.code);
  // A reward whose row has no name shows its code instead of a blank.
  const Value& name = record(reward)["Name"];
  return name.isNull() ? reward.code : _world.strings().get(name.text());
}

int RewardSystem::getQuality(const Reward& reward) const {
  if (reward.type == RewardType::kRewardLink) return 6;
  if (const Value& quality = byAmount(_world, reward, "Quality"); !quality.isNull()) return quality.asInt(1);
  const Value& found = record(reward);
  // Rows without "Quality" are rated by "Rare". A value of 0 becomes 1, and 9 becomes 6.
  return std::clamp(found[found.has("Quality") ? "Quality" : "Rare"].asInt(1), 1, 6);
}

// Souls are described by their skill at the level given, other rewards by the text of their row
// with its placeholders filled in. Pieces of a soul or a hero that the player already has get
// texts of their own instead.
std::string RewardSystem::getFunctionDesc(const Reward& reward) const {
  // The amount of a soul is its level.
  if (const auto* soul = _world.config().find<HeroSoulLibRow>(reward.code); soul && isSoul(reward))
    return _world.get<PrototypeFactory>()
        .getSkillPrototype(soul->soulSkill)
        .getDesc(static_cast<int>(std::clamp<std::int64_t>(reward.amount, 1, soul->levelMax)));
  const Value& found = record(reward);
  const Value& text = found.has("FunctionDesc") ? found["FunctionDesc"] : found["Desc"];
  if (text.isNull()) return {};
  // The text may name what the item is for: "${amountNeed} of these make: ${name}."
  Value words = Value::map({{"Exp", amountText(found["Exp"].integer())}});
  const Value& target = found["TargetId"];
  if (!target.empty()) words.set("amountNeed", Item(_world, reward.code).getPieces());
  // The fields of the target become placeholders under their own keys, next to "Exp" and
  // "amountNeed".
  for (const auto& [key, value] : target.members()) words.set(key, value);
  if (target.has("item"))
    words.set("name", getName({.code = target["item"].text()}));
  else if (target.has("hero"))
    words.set("name", getName({.type = RewardType::kHero, .code = target["hero"].text()}));
  const std::string_view type = found["SubType"].view();
  // A player can't make the same soul twice.
  if (type == ItemType::kHeroSoulPiece && _world.get<HeroSoulBag>().getSoulById(target["soul"].view()))
    return _world.strings().get("Item_Soul_Owned");
  // Stays null unless the item is a hero piece and the player has that hero; the row's own text is
  // used then.
  const Hero* hero = type == ItemType::kHeroPiece ? _world.get<HeroList>().getHeroById(target["hero"].view()) : nullptr;
  if (!hero) return _world.strings().get(text.text(), words);
  const HeroGrowth::PiecesNeeded needed = HeroGrowth(_world).piecesNeeded(*hero);
  // For an owned hero the number is what he needs next, in place of the item's own piece count.
  words.set("amountNeed", needed.amount);
  return _world.strings().get(needed.forStar      ? "Item_HeroPiece_Star"
                              : needed.amount > 0 ? "Item_HeroPiece_Masks"
                                                  : "Item_HeroPiece_AllStars",
                              words);
}

std::string RewardSystem::getPicture(const Reward& reward) const {
  if (const Value& heap = byAmount(_world, reward, "LargeIcons"); !heap.isNull()) return heap.text();
  if (isSoul(reward)) return "soul" + HeroSoulLibConfig(_world).getAnimal(reward.code);
  const Value& found = record(reward);
  return found.has("Icon") ? found["Icon"].text() : reward.code;
}

Rewards RewardSystem::getContent(std::string_view rewardId) const {
  // The column stays in its written form until the VIP level has chosen the entries, since a list
  // by levels can't be read as rewards before that.
  return readFields<Rewards>(
      vipContent(_world.config().row<RewardRow>(rewardId).content, _world.get<Player>().getVipLevel()));
}

Rewards RewardSystem::withoutOwnedHeroes(Rewards rewards) const {
  for (Reward& reward : rewards) {
    if (reward.type != RewardType::kHero || !_world.get<HeroList>().hasHero(reward.code)) continue;
    const Amount pieces = HeroGrowth(_world).piecesForOwned(reward.code);
    // Replaces the whole reward, so the type goes back to kItem and the amount is that of the
    // pieces.
    reward = {.code = pieces.id, .amount = pieces.amount};
  }
  return rewards;
}

Rewards RewardSystem::mergeRewards(const std::vector<Rewards>& lists) {
  Rewards merged;
  for (const Rewards& list : lists)
    for (const Reward& reward : list) {
      // Compares each field but the amount, so a field added to Reward has to be added here too,
      // or different rewards would melt together. A×2, B×1 and then A×3 give A×5, B×1.
      const auto same = std::ranges::find_if(merged, [&](const Reward& known) {
        return known.type == reward.type && known.code == reward.code && known.heroId == reward.heroId &&
               known.sourceType == reward.sourceType && known.isSurprise == reward.isSurprise &&
               known.targetItemId == reward.targetItemId;
      });
      if (same == merged.end()) {
        merged.push_back(reward);
      } else {
        same->amount += reward.amount;
      }
    }
  return merged;
}

}  // namespace qel
