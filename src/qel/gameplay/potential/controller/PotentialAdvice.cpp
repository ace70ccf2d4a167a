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
  const HeroPotentialSystem& folds = client.get<HeroPotentialSystem>();
  const int index = folds.getPotentialBreakInitIndex(heroId);
  const HeroPotential* fold = folds.getPotential(heroId, index);
  if (!fold) return {};
  const PotentialState state = fold->getState();
  const bool grows = state == PotentialState::kUp || state == PotentialState::kBreak;
  if (!grows || !client.world().get<Bag>().covers(fold->getCost())) return {};
  const Hero& hero = *client.get<HeroSystem>().getHeroById(heroId);
  const Value step =
      state == PotentialState::kUp ? Value::map({{"lv", fold->getLv() + 1}}) : Value::map({{"broken", 1}});
  const Value change = Value::map({{"potentials", Value::map({{std::to_string(index), step}})}});
  return {folds.text("HeroPotential_Advice"), HeroNumbers::with(hero, change).combat - HeroNumbers::of(hero).combat,
          [&folds, heroId] { folds.push(kHeroPotentialView, {heroId}); }};
}

}  // namespace qel
