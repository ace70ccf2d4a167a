/*
 * Turns the recipe of a temple soul into a list of places and draws a place in a cell.
 * `templePlaces` reads the differing field names of each kind once, so that callers can work with
 * one name, one amount and one icon. `showTemplePlace` then needs only `isItem` to choose between
 * an item's icon and that of a soul.
 */
#include "qel/gameplay/soul/controller/TemplePlace.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/bag/Item.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibConfig.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"

namespace qel {

std::vector<TemplePlace> templePlaces(World& world, std::string_view soulId) {
  std::vector<TemplePlace> places;
  for (const auto& [key, field] : world.config().row<HeroSoulLibRow>(soulId).recipe()) {
    TemplePlace place{.key = key, .field = field};
    const std::string_view type = place.field["type"].view();
    if (type == "Item") {
      place.isItem = true;
      place.itemId = place.field["ItemId"].text();
      place.needed = place.field["amount"].asInt();
      place.name = Item(world, place.itemId).getName();
    } else {
      // A "SoulStar" place brings its own icon, while the other soul places borrow that of the
      // first entry in their list.
      place.shownSoul = type == "SoulStar" ? place.field["Icon"].text() : place.field["list"].at(0)["id"].text();
      // A "Soul" place takes exactly one soul and ignores "num"; the others read "num" with 1 as
      // the fallback.
      place.needed = type == "Soul" ? 1 : place.field["num"].asInt(1);
      place.name = type == "Soul" ? HeroSoulItem::getName(world, place.shownSoul)
                                  : world.strings().get(place.field[type == "SoulStar" ? "Tips" : "tips"].text());
    }
    places.push_back(std::move(place));
  }
  return places;
}

void showSoulCell(Cell& cell, World& world, std::string_view soulId) {
  cell.setIcon("soul" + HeroSoulLibConfig(world).getAnimal(soulId));
  cell.setQuality(world.config().row<HeroSoulLibRow>(soulId).quality);
  // The temple shows the amount in a label of its own beside the cell.
  cell.setCount("");
}

void showTemplePlace(Cell& cell, IconFactory& icons, const TemplePlace& place) {
  if (place.isItem)
    icons.show(cell, place.itemId, 0, {.tips = false, .size = cell.size().width});
  else
    showSoulCell(cell, icons.world(), place.shownSoul);
}

}  // namespace qel
