/*
 * Lists the bonds of a hero with one piece of equipment, and picks the next step for that piece.
 */
#include "qel/gameplay/hero/controller/RelationOffer.h"

#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/Relation.h"

namespace qel {

RelationOffer RelationOffer::of(World& world, const HeroEquip& equip) {
  RelationOffer offer;
  if (const Relation* relation = equip.getOwner().getRelationById(equip.getRelationId()))
    for (int level = 1; level <= relation->getMaxLevel(); ++level)
      offer.bonds.push_back(
          {Relation::getShortEffectDesc(world, level, relation->getConfig()), level <= relation->getLevel()});
  // The bonds are filled in by now, so a finished piece still shows them, with the kind left at
  // `Done`.
  if (equip.isMaxEvolve()) return offer;
  const EquipGrowth growth(world);
  offer.stars = static_cast<int>(equip.getUpEvolveLimit()["Star"].integer());
  // With 3 of 5 required stars the next step is a star; with 5 it is the awakening.
  offer.kind = equip.getStar() < offer.stars ? Kind::Star : Kind::Awakening;
  offer.step = offer.kind == Kind::Star ? growth.starStep(equip) : growth.evolveStep(equip);
  offer.level = static_cast<int>(equip.getUpStarLimit()["Level"].integer());
  return offer;
}

}  // namespace qel
