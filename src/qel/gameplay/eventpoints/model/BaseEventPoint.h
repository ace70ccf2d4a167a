#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class SkillEffect;
class World;

/// What happens when the player taps an event point: "Event.type" of its row.
enum class EventPointType { kReward, kStory, kBattle, kFlowerpot, kStar, kCrack };

/// Whether an event point has a time limit: "EventType" of its row.
enum class EventPointTimeType { kPermanent = 0, kTimeLimit = 1 };

/// An event point, which lies on a screen until the player finds it: a row of "StageEventPoint" and its state from the
/// server. Some make heroes a little stronger for good.
class BaseEventPoint {
 public:
  BaseEventPoint(World& world, std::string id, RowOf<"StageEventPoint"> config);
  ~BaseEventPoint();

  const std::string& getEventPointId() const { return _id; }
  RowOf<"StageEventPoint"> getConfig() const { return _config; }
  const Value& getEvent() const { return _config["Event"]; }
  EventPointType getType() const { return _type; }
  /// 0 until the event point was found, then 1.
  int getStatus() const { return _status; }
  bool isDone() const { return _status == 1; }

  /// With kTimeLimit, "Duration" says when the event point shows, in the player's local time.
  EventPointTimeType getTimeType() const { return static_cast<EventPointTimeType>(_config["EventType"].integer()); }
  /// Whether the event point had a time limit that is over.
  bool isExpire() const;
  bool isInShowTime() const;
  /// For the server, which doesn't know the player's time zone: whether the event point shows in any time zone.
  bool isInShowTimeSomewhere() const;
  /// Whether time and status let the event point show. EventPointManager::canShow() checks how far the player is.
  bool isEndAndCanShow() const;
  /// Whether the event point may show now or later, so that the screen needs a widget for it.
  bool isCanCreate() const;

  /// The next further reward for a player who has found the event point: an id of "Reward", "" for none.
  std::string getContinueReward() const;

  // --- flowerpots
  bool isPlanted() const { return _planted; }
  /// Server seconds when the plant can be harvested.
  std::int64_t getRipeTime() const { return _plantedAt + getEvent()["duration"].integer(); }
  bool isRipe() const;

  void sync(const Value& record);
  void syncContinued(const Value& record);

 private:
  /// Whether the event point stays on the screen after it was found.
  bool stays() const;
  /// Whether the time limit begins within `early` seconds or has begun.
  bool hasBegun(std::int64_t early) const;
  /// Whether the time limit ended at least `late` seconds ago.
  bool hasEnded(std::int64_t late) const;

  World& _world;
  std::string _id;
  RowOf<"StageEventPoint"> _config;
  EventPointType _type;
  int _status = 0;
  // How many further rewards the player has taken.
  int _continued = 0;
  bool _planted = false;
  // Server seconds when the player has planted the seeds.
  std::int64_t _plantedAt = 0;
  std::unique_ptr<SkillEffect> _effect;
};

}  // namespace qel
