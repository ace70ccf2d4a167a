/*
 * Holds one map's points and star boxes, and works out passed points, stars and box states from
 * them. The constructor reads only the boxes; the points are made by the first sync, so until then
 * the counts are 0 and lookups find nothing. The hidden point and the game point are kept beside
 * the normal list: getPointById finds them, but they add nothing to the counts.
 */
#include "qel/gameplay/stage/model/BaseStageMap.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/stage/model/BaseStage.h"

namespace qel {

// The record is looked up with _id, because the parameter `id` has already been moved from.
BaseStageMap::BaseStageMap(World& world, std::string id, int index, const BaseStage& owner)
    : _world(world),
      _id(std::move(id)),
      _index(index),
      _owner(owner),
      _config(world.config().requireRecordById(mapTableOf(owner.getType()), _id)) {
  for (const Value& box : _config["StarBox"].items())
    _boxes.push_back({.stars = box["stars"].asInt(), .rewardId = box["reward"].text()});
}

std::string BaseStageMap::getName() const {
  return _world.strings().get(_config[_config.has("MapName") ? "MapName" : "Name"].view());
}

std::string BaseStageMap::getDesc() const { return _world.strings().get(_config["Desc"].view()); }

BaseStagePoint* BaseStageMap::getPointByIndex(int index) const {
  return index >= 1 && index <= getPointCount() ? _points[static_cast<std::size_t>(index) - 1].get() : nullptr;
}

BaseStagePoint* BaseStageMap::getPointById(std::string_view id) const {
  for (const auto& point : _points)
    if (point->getId() == id) return point.get();
  for (BaseStagePoint* beside : {getHiddenPoint(), getGamePoint()})
    if (beside && beside->getId() == id) return beside;
  return nullptr;
}

int BaseStageMap::getPassPointCount() const {
  return static_cast<int>(std::ranges::count_if(_points, [](const auto& point) { return point->isPass(); }));
}

int BaseStageMap::getCurrentStarCount() const {
  int stars = 0;
  for (const auto& point : _points) stars += point->getStarCount();
  return stars;
}

int BaseStageMap::getTotalStarCount() const {
  int stars = 0;
  for (const auto& point : _points) stars += point->getTotalStarCount();
  return stars;
}

// The first map asks for index 0, gets null and is therefore open. Each later map needs the one
// before it to be passed.
Unlock BaseStageMap::isUnlock() const {
  const BaseStageMap* before = _owner.getMapByIndex(_index - 1);
  if (!before || before->isPass()) return {};
  return {false, _world.strings().get("Stage_Map_Locked", Value::map({{"name", before->getName()}}))};
}

// The order matters: points must exist before their data can be applied, and the boxes compare
// themselves with the stars that the points have just received. Points that the data doesn't
// mention keep their state, and unknown ids are skipped.
void BaseStageMap::sync(const Value& data) {
  if (_points.empty()) makePoints();
  for (const auto& [id, point] : data["points"].members())
    if (BaseStagePoint* known = getPointById(id)) known->sync(point);
  syncBoxes(data["starRewards"]);
}

void BaseStageMap::makePoints() {
  int index = 0;
  for (const Value& id : _config["SubPoint"].items()) _points.push_back(makePoint(id.text(), ++index));
  // The numbering goes on after the normal points. With ten of them, the hidden point gets 11 and
  // the game point 12, or 11 if there is no hidden point.
  for (const auto& [point, field] : {std::pair(&_hiddenPoint, "StageHidePoint"), {&_gamePoint, "StageGamePoint"}})
    if (const std::string beside = _config[field].text(); !beside.empty()) *point = makeHidePoint(beside, ++index);
}

// `taken` lists the star counts of the claimed boxes, so a box is recognised by its stars.
void BaseStageMap::syncBoxes(const Value& taken) {
  const int stars = getCurrentStarCount();
  for (MapBox& box : _boxes) {
    const bool received =
        std::ranges::any_of(taken.items(), [&](const Value& count) { return count.integer() == box.stars; });
    // A claimed box stays claimed, even if the new data doesn't list it.
    if (!received && box.boxState == StageBoxState::kHasReceived) continue;
    // Keeps the state from before this sync. A box for 10 stars that was out of reach at 9 has
    // kCannotReceive here and kCanReceive in boxState once the map has 10.
    box.lastState = box.boxState;
    box.boxState = received             ? StageBoxState::kHasReceived
                   : box.stars <= stars ? StageBoxState::kCanReceive
                                        : StageBoxState::kCannotReceive;
  }
}

}  // namespace qel
