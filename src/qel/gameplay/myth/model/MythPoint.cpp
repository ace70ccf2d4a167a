/*
 * Reads a point from its config row. Its combat value isn't in that row but in the "MythFloor" row
 * named by the last id in "Room".
 */
#include "qel/gameplay/myth/model/MythPoint.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

MythPoint::MythPoint(World& world, std::string_view id) : _world(world), _row(world.config().row<"MythPoint">(id)) {}
std::string MythPoint::getName() const { return _world.strings().get(_row["Name"].text()); }
double MythPoint::getCombat() const {
  const Value& last = getRoom().at(getRoom().size() - 1);
  return _world.config().row<"MythFloor">(last.view())["CombatValue"].number();
}

}  // namespace qel
