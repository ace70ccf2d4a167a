/*
 * Makes a hall for each row of "HeritageHall" and keeps their effects up to date through two
 * listeners on PlayerSync. One passes on new hall data, the other reacts to changed heroes. The
 * totals are not stored but summed over halls, slots and masks on each call.
 */
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

HeritageHallList::HeritageHallList(World& world) {
  for (const std::string& id : world.config().getKeysOfTable("HeritageHall"))
    _halls.push_back(std::make_unique<HeritageHallModel>(world, *this, id));
  // Made first, because bonuses depend on the heroes.
  world.get<HeroList>();
  auto& player = world.get<PlayerSync>();
  _connections.push_back(player.onChange("develop.inheritanceMuseumData", [this](const Value& halls) {
    for (const auto& hall : _halls)
      if (const Value& data = halls[hall->getId()]; !data.isNull()) hall->sync(data);
    // A second round is needed because a bonus can depend on the masks in all halls. When the
    // first hall refreshed itself in sync, the later ones still held their old masks.
    for (const auto& hall : _halls) hall->refreshEffects();
  }));
  // The stars and the quality of a hero raise what its mask gives.
  _connections.push_back(player.onChange("develop", [this](const Value& develop) {
    if (develop.has("heroes") && getPlacedCount() > 0)
      for (const auto& hall : _halls) hall->refreshEffects();
  }));
}

HeritageHallModel* HeritageHallList::getHallById(std::string_view hallId) const {
  for (const auto& hall : _halls)
    if (hall->getId() == hallId) return hall.get();
  return nullptr;
}

double HeritageHallList::getTotalValue() const {
  double value = 0;
  for (const auto& hall : _halls) value += hall->getTotalValue();
  return value;
}

// Closed halls are skipped. A mask's price can name several items, and only amounts of `itemId`
// are added.
std::int64_t HeritageHallList::getOpenCost(std::string_view itemId) const {
  std::int64_t sum = 0;
  for (const auto& hall : _halls) {
    if (!hall->getIsOpen()) continue;
    for (const auto& slot : hall->getSlotList())
      for (const auto& mask : slot->getHeroes())
        if (mask->getStatus() != HeritageHeroState::kActive)
          for (const Amount& cost : mask->getPrice()) sum += cost.id == itemId ? cost.amount : 0;
  }
  return sum;
}

// Bonuses with a "Num" condition read this count.
int HeritageHallList::getPlacedCount() const {
  int count = 0;
  for (const auto& hall : _halls)
    for (const auto& slot : hall->getSlotList())
      if (!slot->getCurHeroId().empty()) ++count;
  return count;
}

}  // namespace qel
