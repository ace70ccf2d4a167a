#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class SkillEffect;
class World;

/// What happens when it is found: "Event.type" of its row.
enum class EventPointType { kReward, kStory, kBattle, kFlowerpot, kStar, kCrack };

/// "EventType" of its row.
enum class EventPointTimeType { kPermanent = 0, kTimeLimit = 1 };

/// Something little that lies about on a screen until the player finds it: a row of "StageEventPoint", with what the
/// server knows of it. Some give heroes a bit of strength for good.
class BaseEventPoint {
 public:
  BaseEventPoint(World& world, std::string id, RowOf<"StageEventPoint"> config);
  ~BaseEventPoint();

  const std::string& getEventPointId() const { return _id; }
  RowOf<"StageEventPoint"> getConfig() const { return _config; }
  const Value& getEvent() const { return _config["Event"]; }
  EventPointType getType() const { return _type; }
  /// 0 until it was found, then 1.
  int getStatus() const { return _status; }
  bool isDone() const { return _status == 1; }

  /// Only some come and go: "Duration" then says when, by the clock in the player's room.
  EventPointTimeType getTimeType() const { return static_cast<EventPointTimeType>(_config["EventType"].integer()); }
  /// Its time, if it has one, is over.
  bool isExpire() const;
  bool isInShowTime() const;
  /// For the server, which doesn't see the player's clock: it is that time somewhere on earth.
  bool isInShowTimeSomewhere() const;
  /// By its time and status; whether the player has come far enough is EventPointManager's to say.
  bool isEndAndCanShow() const;
  /// It may be shown now or later, so a screen makes a place for it.
  bool isCanCreate() const;

  /// What lies below, for those who go on after they have found it: an id of "Reward", "" for nothing.
  std::string getContinueReward() const;

  // --- flowerpots
  bool isPlanted() const { return _planted; }
  /// Server seconds.
  std::int64_t getRipeTime() const { return _plantedAt + getEvent()["duration"].integer(); }
  bool isRipe() const;

  void sync(const Value& record);
  void syncContinued(const Value& record);

 private:
  /// Something of it is left on the screen.
  bool stays() const;
  /// With a tolerance at both ends, in seconds.
  bool hasBegun(std::int64_t early) const;
  bool hasEnded(std::int64_t late) const;

  World& _world;
  std::string _id;
  RowOf<"StageEventPoint"> _config;
  EventPointType _type;
  int _status = 0;
  int _continued = 0;
  bool _planted = false;
  std::int64_t _plantedAt = 0;
  std::unique_ptr<SkillEffect> _effect;
};

}  // namespace qel
