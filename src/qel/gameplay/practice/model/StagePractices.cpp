/*
 * Keeps the lessons of all maps in table order and finds the one where the player goes on. The
 * constructor builds them locked and then listens to PlayerSync; each change runs through
 * synchronize into the lessons that have an entry, which unlocks them. The searches walk maps and
 * lessons in the same order, so "first" and "last" mean table order.
 */
#include "qel/gameplay/practice/model/StagePractices.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

StagePractices::StagePractices(World& world) : _world(world) {
  for (const std::string& id : world.config().getKeysOfTable("StagePracticeMap")) {
    // The reference holds only until the next emplace_back. The lessons sit behind unique_ptr, so
    // pointers to them stay valid while _maps grows.
    Map& map = _maps.emplace_back(Map{id, {}});
    for (const Value& point : world.config().row<"StagePracticeMap">(id)["SubPoint"].items())
      map.points.push_back(std::make_unique<StagePracticePoint>(world, point.text(), id));
  }
  _syncing = world.get<PlayerSync>().onChange("practice.stageMaps", [this](const Value& maps) { synchronize(maps); });
  // A lesson's sync can't express that an entry is gone. So all lessons are forgotten first, and
  // then those that PlayerSync still holds are filled in again.
  _deleting = world.get<PlayerSync>().onDelete("practice.stageMaps", [this](const Value&) {
    for (const Map& map : _maps)
      for (const auto& point : map.points) point->forget();
    synchronize(_world.get<PlayerSync>().part("practice.stageMaps"));
  });
}

void StagePractices::synchronize(const Value& stageMaps) {
  for (const Map& map : _maps)
    for (const auto& point : map.points)
      if (const Value& data = stageMaps[map.id]["points"][point->getId()]; data.isMap()) point->sync(data);
}

StagePracticePoint* StagePractices::getPointById(std::string_view id) const {
  for (const Map& map : _maps)
    for (const auto& point : map.points)
      if (point->getId() == id) return point.get();
  return nullptr;
}

// Locked lessons are skipped, so the result is also null when the only unpassed lessons are
// locked.
StagePracticePoint* StagePractices::firstUnpassed() const {
  for (const Map& map : _maps)
    for (const auto& point : map.points)
      if (!point->isLock() && !point->getPassed()) return point.get();
  return nullptr;
}

StagePracticePoint* StagePractices::next() const {
  for (const Map& map : _maps)
    if (StagePracticePoint* firstWithReward = map.firstWithReward()) return firstWithReward;
  if (StagePracticePoint* lesson = firstUnpassed()) return lesson;
  StagePracticePoint* last = nullptr;
  for (const Map& map : _maps)
    for (const auto& point : map.points)
      if (!point->isLock()) last = point.get();
  return last;
}

StagePracticePoint& StagePractices::next(const Map& map) const {
  if (StagePracticePoint* firstWithReward = map.firstWithReward()) return *firstWithReward;
  // The map must have at least one lesson. This first one is the answer if the loop finds none
  // unlocked.
  StagePracticePoint* last = map.points.front().get();
  // With passed, passed, unlocked, locked the third is chosen; with passed, passed, locked it
  // stays at the second.
  for (const auto& point : map.points) {
    if (point->isLock()) continue;
    last = point.get();
    if (!point->getPassed()) break;
  }
  return *last;
}

/// Whether a condition of a map is met. The table "StagePracticeMap" writes "level" where other tables have "LEVEL".
SystemKeeper::Reached StagePractices::reached(const Map& map, std::string_view condition) const {
  const Value& wanted = _world.config().row<"StagePracticeMap">(map.id).record()[condition];
  // The level is wrapped again under the key that SystemKeeper knows, so its tip comes back with
  // the answer.
  return SystemKeeper(_world).isConditionReached(Value::map({{"LEVEL", wanted["level"].integer(1)}}));
}

bool StagePractices::canShow(const Map& map) const { return static_cast<bool>(reached(map, "ShowCondition")); }

SystemKeeper::Reached StagePractices::isUnlock(const Map& map) const { return reached(map, "UnlockCondition"); }

StagePracticePoint* StagePractices::Map::firstWithReward() const {
  const auto found = std::ranges::find_if(points, [](const auto& point) { return point->hasRedPoint(); });
  return found == points.end() ? nullptr : found->get();
}

bool StagePractices::hasRedPoint() const { return std::ranges::any_of(_maps, &Map::firstWithReward); }

bool StagePractices::hasNew() const { return hasRedPoint() || firstUnpassed(); }

bool StagePractices::mayOpen(const StagePracticePoint& point) const {
  // A "PrePoint" that names no lesson gives null and counts as no requirement.
  const StagePracticePoint* before = getPointById(point.getConfig()["PrePoint"].view());
  if (before && !before->getPassed()) return false;
  return static_cast<bool>(SystemKeeper(_world).isConditionReached(point.getConfig()["UnlockCondition"]));
}

}  // namespace qel
