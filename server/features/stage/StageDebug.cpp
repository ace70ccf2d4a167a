#include "server/features/stage/StageDebug.h"

#include <algorithm>
#include <vector>

#include "config/ConfigReader.h"
#include "protocol/adventure.h"
#include "protocol/stage.h"
#include "qel/gameplay/adventure/model/AdventureStage.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/rank/StageRecords.h"
#include "server/features/stage/Victory.h"

namespace qel {
namespace {

constexpr const char* kNoSuchPoint = "There is no such stage.";
constexpr int kAllStars = 3;

/// Gives the player the experience that is missing for a level.
void raiseLevelTo(PlayerData& player, int level) {
  const Player& own = player.world().get<Player>();
  if (own.getLevel() >= level) return;
  std::int64_t least = 0, most = 10'000'000'000;
  while (least < most) {
    const std::int64_t exp = (least + most) / 2;
    if (own.afterExp(exp).level < level)
      least = exp + 1;
    else
      most = exp;
  }
  give(player, Amounts{{std::string(CurrencyIdKind::kExp), least}});
}

/// Marks all points before this one as won, and gives the rewards of first victories, because later rules count on
/// them.
void winAllBefore(PlayerData& player, std::string_view type, int map, int index) {
  // A map of the elite campaign opens once the main map of the same number is passed.
  if (type == StageType::kElite) winAllBefore(player, StageType::kMain, map + 1, 1);
  const BaseStage& stage = *player.world().get<Stages>().getStage(type);
  for (int chapter = 1; chapter <= std::min(map, stage.getMapCount()); ++chapter) {
    const BaseStageMap& points = *stage.getMapByIndex(chapter);
    for (int i = 1; i <= points.getPointCount() && (chapter < map || i < index); ++i) {
      const BaseStagePoint& point = *points.getPointByIndex(i);
      if (!notePassed(player, point, kAllStars)) continue;
      // At hard points players claim this reward themselves.
      if (type != StageType::kHard) give(player, point.getConfig()["FirstKillReward"].view());
      countVictory(player, point);
    }
  }
}

std::string goToAdventurePoint(PlayerData& player, int map, int index) {
  const AdventureStage road(player.world());
  std::vector<std::string> before;
  std::string_view last;
  int chapter = 0, point = 0;
  for (const std::string& id : road.getPointIds()) {
    const std::string_view own = road.getPointConfig(id)["Map"].view();
    if (own != last) ++chapter, point = 0, last = own;
    if (chapter == map && ++point == index) {
      for (const std::string& won : before)
        player.set(protocol::adventure::roadPath("stars." + won), AdventureStage::kStars);
      raiseLevelTo(player, road.getPointConfig(id)["UnlockCondition"]["level"].asInt());
      return {};
    }
    before.push_back(id);
  }
  return kNoSuchPoint;
}

/// Makes a point the next one at which the player fights. Points that are already won stay won.
std::string changeStage(PlayerData& player, const Value& values) {
  constexpr std::string_view kTypes[] = {StageType::kMain, StageType::kElite, StageType::kHard};
  const int type = countOf(values["stageType"]), map = countOf(values["map"]), index = countOf(values["point"]);
  constexpr int kAdventure = 4;
  if (type == kAdventure) return goToAdventurePoint(player, map, index);
  if (type < 1 || type > kAdventure) return kNoSuchPoint;
  const BaseStageMap* chapter = player.world().get<Stages>().getStage(kTypes[type - 1])->getMapByIndex(map);
  const BaseStagePoint* point = chapter ? chapter->getPointByIndex(index) : nullptr;
  if (!point) return kNoSuchPoint;
  raiseLevelTo(player, point->getOpenLevel());
  winAllBefore(player, kTypes[type - 1], map, index);
  return {};
}

/// Fills the boxes of the main and the elite campaign, so that the player can open them again.
void fillBoxes(PlayerData& player) {
  const auto full = static_cast<int>(StageBoxState::kCanReceive);
  const auto fullValue = [&](std::string_view field) { return field == "hasObtainEarly" ? Value(false) : Value(full); };
  // A copy, because the loop changes the original.
  const Value maps = player.at("player.stages");
  for (const auto& [map, data] : maps.members())
    for (const auto& [point, fields] : data["points"].members()) {
      for (const auto& [field, value] : fields["boxReward"].members())
        player.set(protocol::stage::pointPath(map, point, "boxReward." + std::string(field)), fullValue(field));
      for (const auto& [slot, box] : fields["runBoxes"].members())
        player.set(protocol::stage::pointPath(map, point, "runBoxes." + std::string(slot) + ".initialStatus"), full);
    }
}

}  // namespace

void addStageDebugOperations(Server& server) {
  auto& debug = server.get<DebugOperations>();
  debug.add(172, changeStage);
  debug.add(178, [&server](PlayerData& player, const Value& values) -> std::string {
    const BaseStagePoint* point = player.world().get<Stages>().getPointById(values["pointId"].view());
    if (!point || point->getType() != StageType::kHard) return "Only Storm Night keeps records: H01P01 and on.";
    server.get<StageRecords>().addNeighbours(point->getId(), countOf(values["uid"]), countOf(values["addCount"]),
                                             countOf(values["fightTime"]), values["combat"].number());
    return {};
  });
  debug.add(422, [](PlayerData& player, const Value&) -> std::string {
    fillBoxes(player);
    return {};
  });
}

}  // namespace qel
