/*
 * Works out once what the soul popup may offer, from the player's souls, the hero, the slot and
 * the configs. The hero and the soul can both be missing: the player may look at a soul that isn't
 * owned, or without a hero.
 */
#include "qel/gameplay/soul/controller/SoulOffer.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibConfig.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"

namespace qel {

SoulOffer SoulOffer::of(World& world, const OpenSoul& data) {
  SoulOffer offer;
  const HeroSoulItem* soul = world.get<HeroSoulBag>().getSoulById(data.soulId);
  const Hero* hero = world.get<HeroList>().getHeroById(data.heroId);
  offer.slotId = data.slotId.empty() ? HeroSoulLibConfig(world).getSoltBySoul(data.soulId) : data.slotId;
  const HeroSoulSlot* slot = hero ? hero->getSoulSlotById(offer.slotId) : nullptr;
  offer.owned = soul != nullptr;
  // A slot that exists counts as locked only if the caller asked to show that. If a hero and a
  // slot are named but no such slot is found, it is locked in any case.
  offer.locked = slot ? data.showSlotLock && slot->getStatus() == HeroSoulSlotStatus::kLock
                      : !offer.slotId.empty() && !data.heroId.empty();
  const std::vector<std::string>& flags = world.config().row<HeroSoulLibRow>(data.soulId).limitFlags;
  // One common flag is enough: a soul limited to A or B fits a hero with B and C. Without a limit
  // or a hero, fits keeps its default.
  if (data.isStudy && !data.heroId.empty() && !flags.empty()) {
    const auto& own = world.get<PrototypeFactory>().getHeroPrototype(data.heroId).getFlagMap();
    offer.fits = std::ranges::any_of(flags, [&](const std::string& flag) { return own.contains(flag); });
  }
  offer.atMost = soul && soul->getLevel() >= soul->getLevelMax();
  const auto wearers = soul ? soul->getUseHeros() : std::vector<std::string>();
  const bool wears = std::ranges::find(wearers, data.heroId) != wearers.end();
  // Putting on needs isStudy and levelling needs its opposite, so the two are never offered
  // together.
  offer.canPut = data.isStudy && offer.fits && soul && !wears && !data.isTemple;
  offer.canLevel = !data.isStudy && !data.isTemple && !offer.locked && soul && !offer.atMost;
  // The soul is tested first, since the level is read from it.
  offer.canReset = soul && !world.get<GameConfigs>().has("closeHeroSoulRebirth") &&
                   soul->getLevel() >= world.config().row<"HeroReborn">("HeroSoul")["Limit"].integer();
  return offer;
}

std::string soulShade(World& world, std::string_view soulId) {
  return "shade" + HeroSoulLibConfig(world).getAnimal(soulId);
}

}  // namespace qel
