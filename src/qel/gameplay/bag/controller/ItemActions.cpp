/*
 * Decides which buttons an item has in the bag and where its use leads. ItemFacts::of() gathers
 * everything that depends on the player and the config, including the link from placeOfUse(), of
 * which it keeps only whether there is one. ItemActions::of() then derives the buttons from these
 * facts alone, without access to the world.
 */
#include "qel/gameplay/bag/controller/ItemActions.h"

#include <algorithm>
#include <map>
#include <utility>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/bag/ItemUse.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"

namespace qel {
namespace {

bool isOneOf(std::string_view type, std::initializer_list<std::string_view> types) {
  for (const std::string_view candidate : types)
    if (type == candidate) return true;
  return false;
}

enum Page { kAbout = 1, kLevel = 2, kQuality = 3, kStars = 5 };

// For kStars and the hero "H7" the link ends in "&tabType=5&id=H7". Without a hero the id is left
// out.
std::string heroPage(Page page, const std::string& heroId = {}) {
  return "view://StrengthenView&viewType=push&tabType=" + std::to_string(page) +
         (heroId.empty() ? "" : "&id=" + heroId);
}

constexpr char kEquipPage[] = "view://EquipView&viewType=push";

/// Leads to a hero whose next star takes the item, or to a piece of equipment whose next quality does.
std::string placeOfNextStep(World& world, const Item& item, const std::string& otherwise) {
  // Steps that the player can pay for now come last, and of several that of the strongest hero.
  std::map<std::pair<bool, double>, std::string> places;
  const Bag& bag = world.get<Bag>();
  for (const auto& [id, hero] : world.get<HeroList>().getHeros()) {
    const GrowthStep star = HeroGrowth(world).starStep(*hero);
    // The item must match the hero's rarity: rarity 4 takes "IM_FAll4". A hero whose star step is
    // refused is no destination.
    if (star.refusal == 0 && item.getId() == "IM_FAll" + std::to_string(hero->getHeroPrototype().getRarity()))
      places.emplace(std::pair(star.possible(bag), hero->getCombat()), heroPage(kStars, id));
    for (const auto& piece : hero->getEquips()) {
      const GrowthStep quality = EquipGrowth(world).qualityStep(*piece);
      if (std::ranges::find(quality.costs, item.getId(), &Amount::id) != quality.costs.end())
        places.emplace(std::pair(quality.possible(bag), hero->getCombat()),
                       std::string(kEquipPage) + "&id=" + id + "&equipIndex=" + std::to_string(piece->getIndex()));
    }
  }
  // The key compares `possible` before combat, so a payable step of a hero with combat 300 wins
  // over an unpayable one of a hero with 900. Without any step the caller's general page remains.
  return places.empty() ? otherwise : places.rbegin()->second;
}

}  // namespace

ItemFacts ItemFacts::of(World& world, const BagEntry& entry) {
  const Item& item = *entry.item;
  const Value& target = item.getTargetId();
  ItemFacts facts{
      .type = item.getType(), .count = entry.count, .sellPrice = item.getSellNumber(), .pieces = item.getPieces()};
  if (facts.type == ItemType::kHeroPiece) {
    const std::string hero = target["hero"].text();
    if (const Hero* owned = world.get<HeroList>().getHeroById(hero)) {
      facts.makesOwned = true;
      // For an owned hero, the pieces that he still takes replace the item's own number for
      // combining.
      facts.pieces = HeroGrowth(world).piecesNeeded(*owned).amount;
    }
    const auto* row = world.config().find<HeroBaseRow>(hero);
    // A hero makes nothing when his row has 0 in ifHidden. Without a row the flag stays false.
    facts.makesNothing = row && row->ifHidden == 0;
  } else if (facts.type == ItemType::kHeroSoulPiece) {
    facts.makesOwned = world.get<HeroSoulBag>().getSoulById(target["soul"].text()) != nullptr;
  }
  facts.isExchangeable = item.getId() == world.config().constant("Item_FAllExchange").at(0)["item"].view();
  facts.givesAtOnce = ItemUse::of(world, item).gives;
  facts.isUsedElsewhere = !placeOfUse(world, entry).empty();
  return facts;
}

ItemActions ItemActions::of(const ItemFacts& facts) {
  ItemActions actions{.sell = facts.sellPrice > 0};
  const std::string& type = facts.type;
  const bool enough = facts.count >= facts.pieces;
  if (type == ItemType::kHeroPiece) {
    // Pieces of such a hero keep at most the sell button.
    if (facts.makesNothing) return actions;
    // Use and compose exclude each other: pieces of an owned hero are used, those of a new one are
    // combined. With 30 of 50 pieces for a new hero neither button shows, only the source, with
    // needNum 50.
    actions.use = facts.makesOwned;
    actions.compose = !facts.makesOwned && enough;
    actions.source = true;
    actions.needNum = facts.pieces;
  } else if (type == ItemType::kHeroSoulPiece && facts.makesOwned) {
    // Must be tested before the next branch, which takes the same type for souls that the player
    // doesn't own yet.
    actions.dissolve = true;
  } else if (isOneOf(type, {ItemType::kEquipPiece, ItemType::kHeroSoulPiece, ItemType::kDiamondDrawFrag})) {
    // Here compose and source alternate: the player either has enough pieces or is told where to
    // get more.
    actions.compose = enough;
    actions.source = !enough;
    actions.needNum = facts.pieces;
  } else {
    actions.use = type == ItemType::kHeroSoulN || facts.givesAtOnce || facts.isUsedElsewhere;
    actions.convert = facts.isExchangeable;
    actions.fromBag = isOneOf(type, {ItemType::kHeroEquipRouleau, ItemType::kHeroQualityGem});
    actions.source = actions.fromBag || isOneOf(type, {ItemType::kHeroQualityItem, ItemType::kCollectTeam,
                                                       ItemType::kCollectUp, ItemType::kUpEquipStar});
  }
  return actions;
}

std::int64_t missingRecharge(World& world, const Item& item) {
  const std::int64_t needed = item.getUnlockCondition()["PAY"].integer();
  // A condition of 500 with 320 paid leaves 180. Having paid more gives 0, not a negative number,
  // and so does an item without a condition.
  return needed > 0 ? std::max<std::int64_t>(needed - world.get<Player>().getPaid(), 0) : 0;
}

std::string placeOfUse(World& world, const BagEntry& entry) {
  const Item& item = *entry.item;
  const std::string type = item.getType();
  if (type == ItemType::kExp) return heroPage(kLevel);
  if (type == ItemType::kHeroQualityItem) return heroPage(kQuality);
  // The general page is the fallback for when no hero has a fitting next step.
  if (type == ItemType::kUpHeroStar) return placeOfNextStep(world, item, heroPage(kStars));
  if (isOneOf(type, {ItemType::kHeroQualityGem, ItemType::kHeroEquipRouleau}))
    return placeOfNextStep(world, item, kEquipPage);
  if (type == ItemType::kUpEquipStar) return std::string(kEquipPage) + "&tabType=2";
  if (type == ItemType::kHeroPiece || type == ItemType::kEquip) {
    const Hero* hero = world.get<HeroList>().getHeroById(item.getTargetId()["hero"].text());
    // Without the hero there is nowhere to use the item. The empty link also makes isUsedElsewhere
    // false.
    if (!hero) return "";
    if (type == ItemType::kEquip) return heroPage(kAbout, hero->getId());
    const HeroGrowth::PiecesNeeded needed = HeroGrowth(world).piecesNeeded(*hero);
    // Goes to the heritage screen only while pieces are still needed for something other than a
    // star. With an amount of 0 the link is the hero's star page.
    const bool goesToMasks = !needed.forStar && needed.amount > 0;
    return goesToMasks ? "view://HeritageMainView&viewType=push" : heroPage(kStars, hero->getId());
  }
  // Types not handled above take their link from the config.
  return item.getConfig()["SpentAt"].text();
}

}  // namespace qel
