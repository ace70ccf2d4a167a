#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

/// The prices and yields that effects can change.
struct ConsumeEffectType {
  static constexpr std::string_view kActivity = "ACTIVITY";
  static constexpr std::string_view kArenaProduce = "ARENA_SCORE_PRODUCE";
  static constexpr std::string_view kArtifactPoint = "ARTI_COST";
  static constexpr std::string_view kBuyGoldMaker = "GOLD_MAKER";
  static constexpr std::string_view kBuyStamina = "BUY_STAMINA";
  static constexpr std::string_view kEquipLeveCost = "EQUIP_LEVEL_COST";
  static constexpr std::string_view kHeroBuyExpItemCost = "HERO_BUYEXP_COST";
  static constexpr std::string_view kHeroLevelCost = "HERO_EXP_PRODUCE";
  static constexpr std::string_view kHeroQualityCost = "HERO_QUALITY_COST";
  static constexpr std::string_view kHeroSkillCost = "HERO_SKILL_COST";
  static constexpr std::string_view kHeroStarCost = "HERO_STAR_COST";
  static constexpr std::string_view kRuxBattleReward = "RUX_BATTLEREWARD";
  static constexpr std::string_view kMyth = "MYTH";
  static constexpr std::string_view kStageProduce = "STAGE_PRODUCE";
  static constexpr std::string_view kTowerProduce = "TOWER_CHEST_PRODUCE";
};

/// What effects add to an amount (or take off, below 0): `custom`, a fixed number, and `rate`, a share of the amount.
struct ConsumeFactor {
  double custom = 0;
  double rate = 0;
  /// The changed amount: whole, and never below 0.
  std::int64_t apply(std::int64_t amount) const;
};

/// Works out prices and yields under the player's CONSUME effects, and other effects that change no attribute. It
/// changes nothing. Screens and server both use it, so that players pay and get what they were shown:
///
///   ConsumeSystem prices(world());
///   prices.getHeroGrowUpConsume(ConsumeEffectType::kHeroSkillCost, heroId, CurrencyIdKind::kGold).apply(gold);
///   prices.getProduce(ConsumeEffectType::kArenaProduce, itemId).apply(amount);
///   prices.getActivityConsume(activityId).apply(amount) - amount;  what the activity gives on top
class ConsumeSystem {
 public:
  explicit ConsumeSystem(World& world) : _world(world) {}

  using Filter = std::function<bool(const SpecialEffect&)>;
  ConsumeFactor getConsumeFactor(std::string_view consumeType, const Filter& filter = {}) const;

  /// What effects change about the price of a hero's growth. Throws for a type that isn't about hero growth.
  ConsumeFactor getHeroGrowUpConsume(std::string_view consumeType, std::string_view heroId,
                                     std::string_view itemId) const;
  ConsumeFactor getStageProduce(std::string_view stageId, std::string_view itemId) const;
  /// What effects add to rewards of `tower`, `myth`, `ruxfight` and `arena`, where only the item counts.
  ConsumeFactor getProduce(std::string_view consumeType, std::string_view itemId) const;
  ConsumeFactor getActivityConsume(std::string_view activityId) const;

  /// How many more times a day the player may buy stamina.
  int getPowerAddTime() const;
  /// The energy with which a battle in this environment starts.
  double getBasePower(double energy, std::string_view environment) const;

 private:
  const std::vector<SpecialEffect>& effects() const;
  World& _world;
};

}  // namespace qel
