/*
 * Tries each possible next step for a hero's souls and measures what it would add to the combat
 * number. Filled slots are tried with their soul one level higher, empty ones with each free soul
 * the hero may wear. All results go through one lambda into the same HeroAdvice.
 */
#include "qel/gameplay/soul/controller/SoulAdvice.h"

#include "qel/base/Client.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "qel/gameplay/soul/api.h"

namespace qel {

HeroAdvice soulAdvice(Client& client, const std::string& heroId) {
  World& world = client.world();
  const HeroSoulSystem& souls = client.get<HeroSoulSystem>();
  // The hero is used unchecked, so heroId must belong to a hero that the HeroSystem finds.
  const Hero& hero = *client.get<HeroSystem>().getHeroById(heroId);
  const std::int64_t now = HeroNumbers::of(hero).combat;
  HeroAdvice best;
  // Takes the combat after the step and offers the gain: from 5000 to 5120 is 120.
  const auto offer = [&](const char* what, std::int64_t then) {
    best.offer({souls.text(what), then - now, [&souls, heroId] { souls.push(kStrengthenSoulView, {heroId}); }});
  };
  for (const HeroSoulSlot* slot : souls.getSoulSlotArray(heroId)) {
    if (slot->getStatus() == HeroSoulSlotStatus::kLock) continue;
    if (HeroSoulItem* soul = souls.getSoulById(slot->getSoulId())) {
      const Amounts costs = soul->getCostByUpLevel();
      // Empty costs mean that there is no level to pay for, so no offer is made.
      if (!costs.empty() && world.get<Bag>().covers(costs))
        soul->previewLevel(soul->getLevel() + 1, [&] { offer("Soul_Advice_Level", HeroNumbers::of(hero).combat); });
    } else if (slot->getSoulId().empty()) {
      for (const auto& [id, free] : world.get<HeroSoulBag>().getSoulList())
        if (free->getUseCount() == 0 && free->canPut() && free->mayWear(hero)) {
          // Describes the hero with just this slot filled.
          const Value worn = Value::map({{slot->getId(), Value::map({{"soulId", id}})}});
          offer("Soul_Advice_Put", HeroNumbers::with(hero, Value::map({{"souls", worn}})).combat);
        }
    }
  }
  return best;
}

}  // namespace qel
