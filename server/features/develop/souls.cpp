// Souls: made from their pieces or in the soul temple, raised, worn.
#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Paid.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibConfig.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

// An empty text at this path means that the slot is free; takeOff and move write it to clear a
// slot.
std::string slotPath(const Hero& hero, const std::string& slot) {
  return heroPath(hero.getId(), "souls." + slot + ".soulId");
}

// Null when the player doesn't own the soul. make, awakenSlot and makeInTemple use it to refuse a
// second copy, so a soul is owned once or not at all.
HeroSoulItem* soulOf(PlayerData& player, std::string_view id) {
  return player.world().get<HeroSoulBag>().getSoulById(id);
}

int make(PlayerData& player, const OneSoul& asked) {
  const std::string piece = HeroSoulItem::getPieceId(asked.soulId);
  // A soul whose piece is no item in the config can't be made this way.
  if (player.world().config().row<"Item">(piece).isNull()) return kBadRequest;
  if (soulOf(player, asked.soulId)) return kAlreadyDone;
  // The price is one full set of the soul's pieces, with the number taken from the piece item.
  if (const int code = spend(player, {{piece, Item(player.world(), piece).getPieces()}})) return code;
  // This entry is what makes the soul the player's own. It starts at level 1 with no note of
  // payments.
  player.set(soulPath(asked.soulId), Value::map({{"level", 1}}));
  return 0;
}

/// Raises a soul by a level. With `diamonds`, the price is the worth of the materials.
int raise(PlayerData& player, const SoulOrSlot& asked, bool diamonds) {
  World& world = player.world();
  // The soul can be named by its id or by the hero and slot that wear it. The id comes first; the
  // slot is looked at only when the id leads to no soul of the player.
  const HeroSoulItem* soul = soulOf(player, asked.soulId.value_or(""));
  const Hero* hero = world.get<HeroList>().getHeroById(asked.heroId.value_or(""));
  if (!soul && hero)
    if (const HeroSoulSlot* slot = hero->getSoulSlotById(asked.slotId.value_or("")))
      soul = soulOf(player, slot->getSoulId());
  if (!soul) return kBadRequest;
  // No costs means that no further level exists, so the request ends before anything is noted or
  // paid.
  Amounts costs = soul->getCostByUpLevel();
  if (costs.empty()) return kLevelLimit;
  // What was paid is noted, so that a reset gives back just that, also when prices have changed.
  Amounts paid = soul->getCostsBack(true);
  // The materials are added to the note before `costs` may turn into diamonds. A level bought with
  // diamonds is thus noted as its materials, and a reset returns those, not diamonds.
  paid.insert(paid.end(), costs.begin(), costs.end());
  if (diamonds) {
    double worth = 0;
    for (const Amount& cost : costs)
      worth += static_cast<double>(cost.amount) * world.config().row<"Item">(cost.id)["Value"].number();
    // Rounds up to whole diamonds: a worth of 12.2 becomes 13.199 and is cut to 13, while an exact
    // 12 stays 12.
    costs = {{std::string(CurrencyIdKind::kDiamond), static_cast<std::int64_t>(worth + 0.999)}};
  }
  if (const int code = spend(player, costs)) return code;
  player.set(soulPath(soul->getId()) + ".paid", writePaid(paid));
  player.set(soulPath(soul->getId()) + ".level", soul->getLevel() + 1);
  return 0;
}

/// 0 when the hero can wear the soul in this slot, else the code to refuse with. `fromSlot`: the slot that the soul
/// leaves; null when it comes from no slot.
int refusalToWear(PlayerData& player, const Hero& hero, const std::string& slotId, const HeroSoulItem& soul,
                  const HeroSoulSlot* fromSlot = nullptr) {
  const HeroSoulSlot* slot = hero.getSoulSlotById(slotId);
  // A slot with a fixed soul takes no other, so putOn and move can't replace one.
  if (!slot || !slot->getFixedSoulId().empty() || !soul.canLearn()) return kBadRequest;
  if (slot->getStatus() == HeroSoulSlotStatus::kLock) return kLocked;
  // Gives the player a text of its own along with the code, as the hero doesn't fit this soul.
  if (!soul.mayWear(hero)) return player.because(kConditionMissing, "Hero_Soul_Limit3");
  // One hero can't wear the same soul in two slots. The slot being left is passed over, or a move
  // between two slots of the same hero would always be refused.
  for (const auto& other : hero.getSoulSlotArray())
    if (other.get() != fromSlot && other->getSoulId() == soul.getId()) return kAlreadyDone;
  return 0;
}

int putOn(PlayerData& player, Hero& hero, const WornSoul& asked) {
  const HeroSoulItem* soul = soulOf(player, asked.soulId);
  if (!soul) return kBadRequest;
  if (const int code = refusalToWear(player, hero, asked.slotId, *soul)) return code;
  // Asked only here: move takes a soul straight from one slot to another and goes without this
  // check.
  if (!soul->canPut()) return player.because(kConditionMissing, "SoulTampleTips_5");
  // A soul already in the slot is replaced by this write. Its own entry isn't touched, so it
  // remains the player's with its level.
  player.set(slotPath(hero, asked.slotId), soul->getId());
  player.did({DeedKind::kPutSoul, 1, {hero.getId()}});
  return 0;
}

int takeOff(PlayerData& player, Hero& hero, const WornSoul& asked) {
  const HeroSoulSlot* slot = hero.getSoulSlotById(asked.slotId);
  // An empty slot is refused as well, so a request that would change nothing isn't answered as a
  // success.
  if (!slot || !slot->getFixedSoulId().empty() || slot->getSoulId().empty()) return kBadRequest;
  player.set(slotPath(hero, slot->getId()), "");
  return 0;
}

int move(PlayerData& player, Hero& hero, const MovedSoul& asked) {
  const HeroSoulItem* soul = soulOf(player, asked.soulId);
  const Hero* from = player.world().get<HeroList>().getHeroById(asked.fromHeroId);
  // Stays null both for an unknown hero and for a slot that the hero lacks, so one check below
  // covers the two.
  const HeroSoulSlot* fromSlot = from ? from->getSoulSlotById(asked.fromSlotId) : nullptr;
  // A soul that belongs to its slot can't be moved.
  if (!soul || !fromSlot || !fromSlot->getFixedSoulId().empty() || fromSlot->getSoulId() != soul->getId())
    return kBadRequest;
  const std::string fromPath = slotPath(*from, fromSlot->getId());
  if (const int code = refusalToWear(player, hero, asked.slotId, *soul, fromSlot)) return code;
  // The old slot is cleared first. If both slots are the same, the second write puts the soul
  // back; the other way round it would end up worn nowhere.
  player.set(fromPath, "");
  player.set(slotPath(hero, asked.slotId), soul->getId());
  return 0;
}

/// Gives the fixed soul of a slot that the hero's quality has opened. Such souls come with the quality; this request is
/// for old saves that lack them.
int awakenSlot(PlayerData& player, Hero& hero, const HeroSlot& asked) {
  const HeroSoulSlot* slot = hero.getSoulSlotById(asked.slotId);
  // The reverse of the check in putOn and takeOff: only a slot with a fixed soul will do here.
  if (!slot || slot->getFixedSoulId().empty()) return kBadRequest;
  if (slot->getStatus() == HeroSoulSlotStatus::kLock) return kLocked;
  if (soulOf(player, slot->getFixedSoulId())) return kAlreadyDone;
  // Only the soul itself is added. The slot already names its fixed soul, so nothing is written
  // there.
  player.set(soulPath(slot->getFixedSoulId()), Value::map({{"level", 1}}));
  return 0;
}

/// What the player gives for one part of a soul's recipe.
struct Offering {
  // Items are charged through spend together with the price of the new soul, whereas souls are
  // owned things that makeInTemple removes by their path.
  Amounts items;
  std::vector<std::string> souls;
};
// Returns nothing when the choice doesn't fit the recipe. It only checks and collects; the taking
// is left to makeInTemple.
std::optional<Offering> offeringFor(World& world, const Value& recipe, const std::vector<std::string>& chosen) {
  Offering offering;
  const std::string_view type = recipe["type"].view();
  // A part of this type has a set price, so whatever was chosen for it is ignored.
  if (type == "Item") {
    offering.items = {{recipe["ItemId"].text(), recipe["amount"].integer()}};
    return offering;
  }
  // The number chosen must match exactly: for a `num` of 3, both two and four ids are refused.
  const std::size_t needed = type == "Soul" ? 1 : static_cast<std::size_t>(recipe["num"].integer());
  if (chosen.size() != needed) return {};
  for (const std::string& id : chosen) {
    const HeroSoulItem* soul = world.get<HeroSoulBag>().getSoulById(id);
    // Pieces count as the soul that they make.
    const std::string made = soul ? id : Item(world, id).getTargetId()["soul"].text();
    // A part that asks for stars accepts a soul with just that many stars and no condition on its
    // hero, or the pieces for a soul of that many stars.
    bool listed = type == "SoulStar" && (!soul || soul->getHeroCondition().empty()) &&
                  world.config().row<HeroSoulLibRow>(made).star == recipe["Star"].integer();
    // The list is compared with the id as chosen, not with the soul that pieces make, so pieces
    // pass here only if the list names the piece item itself.
    for (const Value& candidate : recipe["list"].items()) listed |= candidate["id"].text() == id;
    if (!listed) return {};
    // Pieces are charged as a full set, enough to make the soul that they stand for.
    if (!soul) {
      offering.items.push_back({id, Item(world, id).getPieces()});
    } else {
      // An owned soul can be given once, and only while no hero wears it; otherwise a slot would
      // go on naming a soul that is gone.
      const bool twice = std::ranges::find(offering.souls, id) != offering.souls.end();
      if (twice || soul->getUseCount() > 0) return {};
      offering.souls.push_back(id);
    }
  }
  return offering;
}

AnswerTo<OneSoul> makeInTemple(PlayerData& player, const SoulFromOthers& asked) {
  World& world = player.world();
  const HeroSoulLibRow& soul = world.config().row<HeroSoulLibRow>(asked.soulId);
  const std::vector<std::string> temple = HeroSoulLibConfig(world).getSoulListInTemple();
  // Being a known soul isn't enough: only those on the temple's list can be made here.
  if (std::ranges::find(temple, asked.soulId) == temple.end()) return kBadRequest;
  if (soulOf(player, asked.soulId)) return kAlreadyDone;
  // Starts with the soul's own price; the items of each recipe part are added, so that one payment
  // covers them all.
  Amounts costs = soul.price();
  std::vector<std::string> given;
  for (const auto& [place, recipe] : soul.recipe()) {
    // A place that the request leaves out counts as an empty choice. That is fine for a part that
    // asks for an item, but a part that asks for a soul needs one id and so refuses.
    const auto chosen = asked.costList.find(place);
    const auto offering =
        offeringFor(world, recipe, chosen == asked.costList.end() ? std::vector<std::string>() : chosen->second);
    if (!offering) return kBadRequest;
    costs.insert(costs.end(), offering->items.begin(), offering->items.end());
    for (const std::string& one : offering->souls) {
      // offeringFor sees a single part of the recipe, so a soul offered for two parts can only be
      // noticed here.
      if (std::ranges::find(given, one) != given.end()) return kBadRequest;
      given.push_back(one);
    }
  }
  if (const int code = spend(player, costs)) return code;
  // The given souls are removed after the payment has gone through, so a player short of items
  // loses none of them.
  for (const std::string& one : given) player.remove(soulPath(one));
  player.set(soulPath(asked.soulId), Value::map({{"level", 1}}));
  return OneSoul{asked.soulId};
}

/// Sets a soul back to level 1. All materials come back when `paid`, else four fifths, and only a few times a day.
AnswerTo<Given> resetLevel(PlayerData& player, const OneSoul& asked, bool paid) {
  World& world = player.world();
  const HeroSoulItem* soul = soulOf(player, asked.soulId);
  const auto rule = world.config().row<"HeroReborn">(HeroRebornType::kHeroSoul);
  // A soul that the player lacks and one below the level limit of the rule get the same code.
  if (!soul || soul->getLevel() < rule["Limit"].integer()) return kConditionMissing;
  // getTimes tells how many free resets are left, while the stored "times" raised further down
  // counts those used.
  if (!paid && Reborn(world).getTimes(HeroRebornType::kHeroSoul) == 0) return kNoTimesLeft;
  if (paid)
    if (const int code = spend(player, {readFields<Amount>(rule["entryShow"])})) return code;
  // Worked out before the level and the note of payments are cleared, as afterwards nothing would
  // tell what went into the soul.
  const Amounts back = soul->getCostsBack(paid);
  player.set(soulPath(soul->getId()) + ".level", 1);
  // The note has to go with the level, or the next reset would return the same materials again.
  player.remove(soulPath(soul->getId()) + ".paid");
  if (!paid) player.add(kDevelop + "reborn." + std::string(HeroRebornType::kHeroSoul) + ".times", 1);
  return Given{give(player, back)};
}

}  // namespace

void souls(Server& server) {
  // The flag is fixed when the handler is made, so the two ways to pay share raise and differ only
  // in the price; `resets` does the same for resetLevel.
  const auto raises = [](bool diamonds) {
    return [diamonds](PlayerData& player, const SoulOrSlot& asked) { return raise(player, asked, diamonds); };
  };
  const auto resets = [](bool paid) {
    return [paid](PlayerData& player, const OneSoul& asked) { return resetLevel(player, asked, paid); };
  };
  server.handle(kGetHeroSoul, make);
  for (const auto& ask : {kUpHeroSoul, kSoulUpByItem}) server.handle(ask, raises(false));
  server.handle(kSoulUpByDiamond, raises(true));
  handleHero(server, kPutHeroSoul, putOn);
  handleHero(server, kDownHeroSoul, takeOff);
  handleHero(server, kDownAndPutHeroSoul, move);
  for (const auto& ask : {kSoulUnlock, kAwakenHeroSoulSlot}) handleHero(server, ask, awakenSlot);
  for (const auto& ask : {kHeroSoulCompare, kCompareHeroSoulItem}) server.handle(ask, makeInTemple);
  server.handle(kSoulFreeRebirth, resets(false));
  server.handle(kSoulCostRebirth, resets(true));
}

}  // namespace qel::develop
