/*
 * Gathers a hero's main numbers for display, either as they are or as a change would make them.
 */
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"

#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/hero/Hero.h"

namespace qel {

HeroNumbers HeroNumbers::of(const Hero& hero) {
  // The cast cuts off fractions, so 1234.9 becomes 1234; the critical rate stays a double because
  // it is itself a fraction.
  const auto whole = [&](std::string_view type) { return static_cast<std::int64_t>(hero.getAttr(type)); };
  return {.combat = static_cast<std::int64_t>(hero.getCombat()),
          .health = whole(HeroAttributeType::kHp),
          .attack = whole(HeroAttributeType::kAttack),
          .defence = whole(HeroAttributeType::kDefense),
          .critical = hero.getAttr(HeroAttributeType::kCritRate)};
}

HeroNumbers HeroNumbers::with(const Hero& hero, const Value& change) {
  HeroNumbers numbers;
  // The numbers are copied out inside the callback, from the hero with the change applied.
  hero.previewChange(change, [&](const Hero& changed) { numbers = of(changed); });
  return numbers;
}

}  // namespace qel
