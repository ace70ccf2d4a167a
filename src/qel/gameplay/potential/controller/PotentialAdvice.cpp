/*
 * Turns the next step of a hero's potentials into advice with a text, the gain in combat and a
 * callback that opens the potential view. An empty HeroAdvice is returned when there is no
 * potential, its state allows no step, or the Bag doesn't cover the cost.
 */
#include "qel/gameplay/potential/controller/PotentialAdvice.h"

#include <algorithm>

#include "qel/base/Client.h"
#include "qel/gameplay/develop/HeroPotentialSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/potential/api.h"

namespace qel {

HeroAdvice potentialAdvice(Client& client, const std::string& heroId) {
  const HeroPotentialSystem& potentials = client.get<HeroPotentialSystem>();
  const int index = potentials.getPotentialBreakInitIndex(heroId);
  const HeroPotential* potential = potentials.getPotential(heroId, index);
  if (!potential) return {};
  const PotentialState state = potential->getState();
  const bool canRise = state == PotentialState::kUp || state == PotentialState::kBreak;
  if (!canRise || !client.world().get<Bag>().covers(potential->getCost())) return {};
  const Hero& hero = *client.get<HeroSystem>().getHeroById(heroId);
  const Value step =
      state == PotentialState::kUp ? Value::map({{"lv", potential->getLv() + 1}}) : Value::map({{"broken", 1}});
  // Describes the step as a change to the hero without applying it. Raising potential 3 from level
  // 4 gives potentials, 3, lv 5; breaking through sets broken to 1 instead.
  const Value change = Value::map({{"potentials", Value::map({{std::to_string(index), step}})}});
  // The gain is the combat with the change minus the combat now.
  return {potentials.text("HeroPotential_Advice"),
          HeroNumbers::with(hero, change).combat - HeroNumbers::of(hero).combat,
          [&potentials, heroId] { potentials.push(kHeroPotentialView, {heroId}); }};
}

}  // namespace qel
