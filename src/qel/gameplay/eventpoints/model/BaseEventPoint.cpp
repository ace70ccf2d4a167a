/*
 * Combines a fixed table row with the state that the server sends, and answers from both whether
 * an event point shows, stays or has more to give. sync() and syncContinued() change the state;
 * the questions about time read the clock at each call, so their answers can change without a
 * sync.
 */
#include "qel/gameplay/eventpoints/model/BaseEventPoint.h"

#include <array>
#include <stdexcept>

#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

namespace qel {

namespace {

EventPointType typeOf(std::string_view id, std::string_view name) {
  constexpr std::array<std::string_view, 6> kNames{"reward", "story", "battle", "flowerpot", "star", "crack"};
  // The position in kNames becomes the enum value, so both must keep the same order: "flowerpot"
  // at index 3 is kFlowerpot. An unknown name throws while the event point is constructed.
  for (std::size_t i = 0; i < kNames.size(); ++i)
    if (kNames[i] == name) return static_cast<EventPointType>(i);
  throw std::runtime_error("StageEventPoint " + std::string(id) + ": unknown type \"" + std::string(name) + "\"");
}

/// Reads a date of the tables in the player's local time.
std::int64_t timeOf(const Value& date) { return TimeUtil::localTime(TimeUtil::parseDateTime(date.view())); }

}  // namespace

BaseEventPoint::BaseEventPoint(World& world, std::string id, RowOf<"StageEventPoint"> config)
    : _world(world), _id(std::move(id)), _config(config), _type(typeOf(_id, getEvent()["type"].view())) {}

// Defined here because the header only declares SkillEffect, and unique_ptr needs the complete
// type to delete it.
BaseEventPoint::~BaseEventPoint() = default;

bool BaseEventPoint::hasBegun(std::int64_t early) const {
  const Value& start = _config["Duration"]["start"];
  return getTimeType() != EventPointTimeType::kTimeLimit || start.isNull() ||
         timeOf(start) - early <= _world.get<TimeUtil>().now();
}

// The end second itself counts as ended, while the start second counts as begun. A missing date
// leaves that side open.
bool BaseEventPoint::hasEnded(std::int64_t late) const {
  const Value& end = _config["Duration"]["end"];
  return getTimeType() == EventPointTimeType::kTimeLimit && !end.isNull() &&
         timeOf(end) + late <= _world.get<TimeUtil>().now();
}

bool BaseEventPoint::isExpire() const { return hasEnded(0); }
bool BaseEventPoint::isInShowTime() const { return hasBegun(0) && !hasEnded(0); }

bool BaseEventPoint::isInShowTimeSomewhere() const {
  constexpr std::int64_t kHour = 3600, kEastmost = 14 * kHour, kWestmost = 12 * kHour;
  const std::int64_t here = TimeUtil::calcLocalUTCDiff();
  // The dates were read in local time, so the shift is the distance to the outermost zones. At one
  // hour ahead of UTC, the period begins 13 hours earlier and ends 13 hours later.
  return hasBegun(kEastmost - here) && !hasEnded(kWestmost + here);
}

bool BaseEventPoint::isEndAndCanShow() const {
  if (!isInShowTime()) return false;
  return _status == 0 || (isDone() && stays());
}

// Unlike isEndAndCanShow(), this doesn't ask for the start.
bool BaseEventPoint::isCanCreate() const { return !isExpire() && (!isDone() || stays()); }

bool BaseEventPoint::stays() const { return _config["EndStatus"].integer() == 1 || !getContinueReward().empty(); }

std::string BaseEventPoint::getContinueReward() const {
  const Value& more = getEvent()["continue"];
  const auto next = static_cast<std::size_t>(_continued);
  // The count of rewards taken is also the index of the next: after one of three, at(1) is the
  // second, and after three there is none.
  return isDone() && next < more.size() ? more.at(next).text() : std::string();
}

bool BaseEventPoint::isRipe() const {
  const auto& time = _world.get<TimeUtil>();
  return _planted && (getRipeTime() <= time.now() || time.isAhead(_plantedAt));
}

void BaseEventPoint::sync(const Value& record) {
  if (record.contains("status")) _status = record["status"].asInt();
  if (const Value& pot = record["eggEvent"]; !pot.isNull()) {
    // Once set, _planted stays set, even if a later record has no seed.
    _planted = _planted || pot.contains("flowerSeed");
    _plantedAt = pot["lastUpdateTime"].integer(_plantedAt);
  }
  // `record` always has the complete list of skills, so it replaces the old one.
  if (record["skills"].empty()) return;
  std::vector<EffectLevel> skills;
  for (const Value& skill : record["skills"].items()) skills.push_back({skill.text(), 1});
  if (!_effect) _effect = std::make_unique<SkillEffect>(_world, AttrSystemName::kEventPoints, _id);
  _effect->refreshEffectBySkillIds(skills);
}

void BaseEventPoint::syncContinued(const Value& record) { _continued = record["times"].asInt(_continued); }

}  // namespace qel
