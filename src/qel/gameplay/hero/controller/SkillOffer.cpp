/*
 * Finds what one tap can do for the skill in a slot. Lock and highest level are settled first;
 * only then is a step priced.
 */
#include "qel/gameplay/hero/controller/SkillOffer.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillAdvice.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"

namespace qel {

SkillOffer SkillOffer::of(World& world, const Hero& hero, std::string_view slotId) {
  SkillOffer offer;
  const Skill* skill = hero.getSkillList().getSkillBySlotId(slotId);
  if (!skill) return offer;
  offer.star = hero.getHeroPrototype().getStarByslotSkillId(slotId).value_or(0);
  if (skill->getLock()) {
    offer.can = hero.getStar() < offer.star ? Can::WaitForStar : Can::Unlock;
    return offer;
  }
  if (skill->getLevel() >= world.config().constant("Hero_Maxlevel").integer()) {
    offer.can = Can::Finished;
    return offer;
  }
  const HeroGrowth growth(world);
  offer.step = growth.skillStep(hero, slotId);
  // `can` is still `Nothing` here, and the step carries the refusal to the caller.
  if (offer.step.refusal) return offer;
  offer.can = Can::LevelUp;
  offer.levels = skillLevelsPerTap(world.config().constant("Hero_SkillUpUnlock"), world.get<Player>().getLevel());
  while (offer.levels > 1 && !growth.skillStep(hero, slotId, offer.levels).possible(world.get<Bag>())) --offer.levels;
  // If a tap gives 5 levels but goods suffice for 3, the loop tries 5, 4 and 3. It stops at 1
  // without a check, so this step may be one the player can't pay.
  offer.step = growth.skillStep(hero, slotId, offer.levels);
  return offer;
}

}  // namespace qel
