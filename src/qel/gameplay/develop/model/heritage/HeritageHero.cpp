/*
 * Ties a mask to its config row and to the star level of the hero it belongs to. The bought state
 * comes from sync; until then getStatus compares the owned hero's stars with the demand at each
 * call, so nothing needs updating when the hero grows.
 */
#include "qel/gameplay/develop/model/heritage/HeritageHero.h"

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

// The row is looked up by _id because the parameter has been moved from. This relies on _id being
// declared before _config.
HeritageHero::HeritageHero(World& world, std::string id)
    : _world(world), _id(std::move(id)), _config(world.config().requireRow<"HeritageHeroLib">(_id)) {}

std::string HeritageHero::getName() const { return _world.strings().get(_config["Name"].text()); }

Amounts HeritageHero::getPrice() const {
  Amounts price;
  for (const Value& cost : _config["Price"].items()) price.push_back(readFields<Amount>(cost));
  return price;
}

HeritageHeroState HeritageHero::getStatus() const {
  if (_active) return HeritageHeroState::kActive;
  const Hero* hero = _world.get<HeroList>().getHeroById(getHeroId());
  // A hero that isn't owned leaves the mask locked. With a demand of 3 stars, a hero with 2 gives
  // kLock and one with 3 gives kCanActive.
  return hero && hero->getStar() >= getDemand()["Star"].integer() ? HeritageHeroState::kCanActive
                                                                  : HeritageHeroState::kLock;
}

std::optional<AttrEffectFormula::AttrMap> HeritageHero::getAttrConfig() const {
  const auto ids = _world.get<PrototypeFactory>().getSkillPrototype(getSkillId()).getAttrEffectIds(0);
  // The first effect alone is described, at level 1; further effects of the skill don't show up in
  // the result.
  if (ids.empty()) return {};
  return AttrEffectFormula::getAttrMapByEffectId(_world.config(), ids.front(), 1);
}

}  // namespace qel
