/*
 * Writes what a victory leaves in the player's data. notePassed stores the pass mark and the
 * stars, and at a first victory also readies the box, gives badges and moves a wandering box on.
 * countVictory is a separate step that reports a deed at each call, so callers decide whether a
 * repeated victory counts.
 */
#include "server/features/stage/Victory.h"

#include "config/ConfigReader.h"
#include "protocol/stage.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"
#include "server/core/Server.h"

namespace qel {

using namespace protocol::stage;

namespace {

/// A wandering box (kBoxRun) leaves its point when the point is won, and moves to the next one.
void moveRunBox(PlayerData& player, const BaseStagePoint& won) {
  const StagePointBox* box = won.getBox();
  const BaseStagePoint* next = won.getOwner().getPointByIndex(won.getIndex() + 1);
  // At the last point of a map there is no next one, so the box isn't moved.
  if (!box || box->getBoxType() != StageElementType::kBoxRun || !next) return;
  player.set(pathOf(*next, "runBoxes.0"), Value::map({{"initialPoint", won.getId()},
                                                      {"initialStatus", static_cast<int>(StageBoxState::kCanReceive)},
                                                      {"inPoint", true}}));
}

}  // namespace

std::string pathOf(const BaseStagePoint& point, std::string_view field) {
  return pointPath(point.getOwner().getId(), point.getId(), field);
}

bool notePassed(PlayerData& player, const BaseStagePoint& point, int stars) {
  // Read before `isPass` is written, or no victory would look like the first.
  const bool first = !point.isPass();
  player.set(pathOf(point, "isPass"), true);
  if (first && point.getBox())
    player.set(pathOf(point, "boxReward.status"), static_cast<int>(StageBoxState::kCanReceive));
  // Stars only rise: 2 stars after an earlier 3 change nothing.
  if (stars > point.getStarCount()) player.set(pathOf(point, "stars"), stars);
  if (first) {
    // Follows the writes above, so that badge conditions can count this victory.
    giveBadges(player);
    moveRunBox(player, point);
  }
  return first;
}

void countVictory(PlayerData& player, const BaseStagePoint& point) {
  player.did({DeedKind::kWinStage, 1, {point.getType(), point.getOwner().getId(), point.getId()}});
}

void giveBadges(PlayerData& player) {
  World& world = player.world();
  for (const std::string& id : world.config().getKeysOfTable("StageBadge")) {
    const Value& condition = world.config().row<"StageBadge">(id)["Condition"];
    // A badge that already has a time is skipped and keeps it.
    if (player.at(badgePath("badgeTaken", id)).isNull() && SystemKeeper(world).isConditionReached(condition))
      player.set(badgePath("badgeTaken", id), world.serverMillis() / 1000);
  }
}

}  // namespace qel
