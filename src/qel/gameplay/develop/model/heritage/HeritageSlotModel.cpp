/*
 * Gathers the masks and bonuses of one hero for a place in a hall, and remembers which mask hangs
 * there. Both lists are filled once in the constructor; sync changes just the id of the current
 * mask, which getHeroById resolves on demand.
 */
#include "qel/gameplay/develop/model/heritage/HeritageSlotModel.h"

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

HeritageSlotModel::HeritageSlotModel(World& world, const HeritageHallList& halls, std::string id, std::string heroId)
    : _id(std::move(id)), _heroId(std::move(heroId)) {
  ConfigReader& config = world.config();
  for (const auto& [mask, row] : config.getDataTable("HeritageHeroLib").members())
    if (RowOf<"HeritageHeroLib">(row)["HeroId"].view() == _heroId)
      _heroes.push_back(std::make_unique<HeritageHero>(world, std::string(mask)));
  // Rows are tried from "_01" upwards, as in "Heritage_H002_Bonus_01", and the first missing one
  // ends the search. A gap in the numbers would hide the rows after it.
  for (int number = 1;; ++number) {
    const auto bonus = config.row<"HeritageHeroBonus">("Heritage_" + _heroId + "_Bonus_0" + std::to_string(number));
    if (bonus.isNull()) break;
    _bonuses.emplace_back(world, halls, bonus);
  }
}

// The slot keeps ownership of the mask; an id that isn't among this hero's masks gives null.
HeritageHero* HeritageSlotModel::getHeroById(std::string_view heritageId) const {
  for (const auto& hero : _heroes)
    if (hero->getId() == heritageId) return hero.get();
  return nullptr;
}

// Rates add up and don't multiply: 0.1 and 0.05 give 0.15. Without bonuses it is 0.
double HeritageSlotModel::getSubRate() const {
  double rate = 0;
  for (const HeritageBonusModel& bonus : _bonuses) rate += bonus.getRate();
  return rate;
}

void HeritageSlotModel::sync(const Value& slot) {
  // A change without this field leaves the mask where it is.
  if (slot.contains("heroId")) _current = slot["heroId"].text();
}

}  // namespace qel
