/*
 * Owns one BaseEventPoint for each row of "StageEventPoint" and passes the player's synchronized
 * data on to them. The points are created before the handlers are connected, so a handler finds
 * the complete map. canShow() and endOfStory() only read, and weigh the table's conditions against
 * level, stages, bag and other points.
 */
#include "qel/gameplay/eventpoints/model/EventPointManager.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

EventPointManager::EventPointManager(World& world) : _world(world) {
  ConfigReader& config = world.config();
  for (const std::string& id : config.getKeysOfTable("StageEventPoint"))
    _points[id] = std::make_unique<BaseEventPoint>(world, id, config.row<"StageEventPoint">(id));
  auto& player = world.get<PlayerSync>();
  // Both parts of the player's data hold records by id, so one handler serves them.
  for (const char* part : {"eventPoints", "limitEventPoints.timeLimitEventPoints"})
    _connections.push_back(player.onChange(part, [this](const Value& points) { sync(points); }));
  _connections.push_back(player.onChange("globalEggs.customEgg.continueDiamondInfos", [this](const Value& infos) {
    for (const auto& [id, info] : infos.members())
      if (BaseEventPoint* point = getEventPointDataById(id)) point->syncContinued(info);
  }));
}

BaseEventPoint* EventPointManager::getEventPointDataById(std::string_view id) const {
  const auto found = _points.find(id);
  return found == _points.end() ? nullptr : found->second.get();
}

void EventPointManager::sync(const Value& points) {
  for (const auto& [id, record] : points.members())
    if (BaseEventPoint* point = getEventPointDataById(id)) point->sync(record);
}

// A stage or an event point that can't be found doesn't block; one that is found must be passed or
// have a status other than 0.
bool EventPointManager::canShow(const Value& condition) const {
  if (_world.get<Player>().getLevel() < condition["LEVEL"].integer()) return false;
  if (const BaseStagePoint* stage = _world.get<Stages>().getPointById(condition["STAGE"].view());
      stage && !stage->isPass())
    return false;
  const BaseEventPoint* before = getEventPointDataById(condition["EVENTPOINT"].view());
  return !before || before->getStatus() != 0;
}

// A story without a library counts as reached, without a reward. Otherwise the first choice wins
// that belongs to the library, has the end sign and meets its condition.
EventPointManager::StoryEnd EventPointManager::endOfStory(const BaseEventPoint& point, const Value& choices) const {
  const std::string_view library = point.getEvent()["library"].view();
  if (library.empty()) return {.reached = true, .reward = {}};
  for (const Value& choice : choices.items()) {
    const auto option = _world.config().row<"Option">(choice["select"].view());
    if (!option["Lib"].view().starts_with(library)) continue;
    const Value& event = option["Event"];
    if (event["endsign"].integer() != 1) continue;
    // With an amount of 3 and 2 in the bag, this choice is passed over and the next one is tried.
    if (!event.contains("condition") || _world.get<Bag>().count(event["condition"].view()) >= event["amount"].integer())
      return {.reached = true, .reward = event["reward"].text()};
  }
  return {};
}

}  // namespace qel
