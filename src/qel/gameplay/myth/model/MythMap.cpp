#include "qel/gameplay/myth/model/MythMap.h"

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

MythMap::MythMap(World& world, std::string_view id)
    : _world(world), _row(world.config().getRecordById("MythMap", id)) {}
std::string MythMap::getSceneId() const { return _row.has("SceneId") ? _row["SceneId"].text() : "MM01"; }
std::string MythMap::getTitle() const { return _world.strings().get(_row["Title"].text()); }
std::vector<std::string> MythMap::getPoints() const { return readFields<std::vector<std::string>>(_row["Points"]); }

}  // namespace qel
