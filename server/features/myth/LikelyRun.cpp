#include "server/features/myth/LikelyRun.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/gameplay/myth/model/MythMapRow.h"
#include "server/core/Server.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

/// The highest floor that somebody with this combat reaches: the last floor of the last point whose recommended combat
/// is not higher.
int floorOn(ConfigReader& config, const MythMapRow& map, double level, double combat) {
  if (level < map.unlockCondition["LEVEL"].number()) return 0;
  int floor = 0;
  for (const std::string& point : map.points) {
    const auto row = config.row<"MythPoint">(point);
    const auto last = static_cast<int>(row["Room"].size());
    if (row["Endless"].integer() != 0) break;
    if (config.row<"MythFloor">(row["Room"].at(row["Room"].size() - 1).view())["CombatValue"].number() > combat) break;
    floor = last;
  }
  return floor;
}

}  // namespace

double likelyScore(Server& server, std::string_view map, const Neighbour& one, double level) {
  // The score for beating all parties of a floor is so many times the floor's number.
  constexpr double kScoreOfFloor = 48;
  ConfigReader& config = server.world().config();
  const int floor = floorOn(config, config.row<MythMapRow>(map), level, server.get<Neighbours>().combat(one, level));
  // The sum for the last five floors.
  return floor == 0 ? 0 : kScoreOfFloor * (5 * floor - 10);
}

int likelyFloor(Server& server, const Neighbour& one, double level) {
  ConfigReader& config = server.world().config();
  const double combat = server.get<Neighbours>().combat(one, level);
  int deepest = 0;
  for (const MythMapRow& map : config.rows<MythMapRow>())
    deepest = std::max(deepest, floorOn(config, map, level, combat));
  return deepest;
}

}  // namespace qel
