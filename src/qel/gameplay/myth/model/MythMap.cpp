/*
 * Registers "MythMap" as the table of MythMapRow and ties each MythMap to one of its rows, whose
 * title is a key into the strings.
 */
#include "qel/gameplay/myth/model/MythMap.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/myth/model/MythMapRow.h"

namespace qel {

const RowKind MythMapRow::kTable = readRows<MythMapRow>("MythMap");

MythMap::MythMap(World& world, std::string_view id) : _world(world), _row(world.config().row<MythMapRow>(id)) {}
std::string MythMap::getTitle() const { return _world.strings().get(_row.title); }

}  // namespace qel
