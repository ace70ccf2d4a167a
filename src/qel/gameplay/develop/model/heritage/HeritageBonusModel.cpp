/*
 * Finds a bonus's level by counting the conditions met from the start of its list, stopping at the
 * first that fails, so a later one can't make up for it.
 */
#include "qel/gameplay/develop/model/heritage/HeritageBonusModel.h"

#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

int HeritageBonusModel::getLevel() const {
  auto& heroes = _world.get<HeroList>();
  int level = 0;
  for (const Value& condition : _config["Condition"].items()) {
    const Hero* hero = heroes.getHeroById(condition["Hero"].view());
    // "Num" is tested before "Star", and "Quality" is what remains. Without the hero, only "Num"
    // can be reached.
    const bool reached = condition.has("Num")    ? _halls.getPlacedCount() >= condition["Num"].integer()
                         : condition.has("Star") ? hero && hero->getStar() >= condition["Star"].integer()
                                                 : hero && hero->getQuality() >= condition["Quality"].integer();
    if (!reached) break;
    ++level;
  }
  return level;
}

}  // namespace qel
