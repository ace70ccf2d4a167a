/*
 * Weighs the next steps of a hero's equipment against each other by the combat they would add. For
 * each piece it takes the level or quality step and the star step from EquipOffer and the
 * awakening from EquipGrowth, and drops what the bag can't pay. The rest go to HeroAdvice with
 * their gain, a text and a tap that opens the matching page.
 */
#include "qel/gameplay/equip/controller/EquipAdvice.h"

#include "qel/base/Client.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/equip/api.h"
#include "qel/gameplay/equip/controller/EquipOffer.h"

namespace qel {

HeroAdvice equipAdvice(Client& client, const std::string& heroId) {
  World& world = client.world();
  const EquipSystem& equips = client.get<EquipSystem>();
  const Hero& hero = *client.get<HeroSystem>().getHeroById(heroId);
  const std::int64_t now = HeroNumbers::of(hero).combat;
  HeroAdvice best;
  for (const auto& equip : hero.getEquips()) {
    const auto offer = [&](const GrowthStep& step, const Value& change, EquipViewType page) {
      if (!step.possible(world.get<Bag>())) return;
      // The change is nested under the piece's id, so a step to star 4 reads equips, then the id,
      // then star 4.
      const Value onHero = Value::map({{"equips", Value::map({{equip->getId(), change}})}});
      best.offer({equips.text("Equip_Advice", Value::map({{"name", equip->getName()}})),
                  HeroNumbers::with(hero, onHero).combat - now, [&equips, heroId, place = equip->getIndex(), page] {
                    // The tap comes after this call has ended, so the ids and the page are held as
                    // copies.
                    equips.push(kEquipView, {heroId, place, static_cast<int>(page)});
                  }});
    };
    const EquipOffer level = EquipOffer::level(world, *equip), star = EquipOffer::star(world, *equip);
    if (level.kind != EquipOffer::Kind::Done) offer(level.step, level.change, EquipViewType::kLevel);
    if (star.kind != EquipOffer::Kind::Done) offer(star.step, star.change, EquipViewType::kStar);
    if (!equip->isMaxEvolve())
      offer(EquipGrowth(world).evolveStep(*equip), Value::map({{"evolve", equip->getEvolve() + 1}}),
            EquipViewType::kEvolve);
  }
  return best;
}

}  // namespace qel
