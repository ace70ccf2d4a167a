#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "qel/gameplay/eventpoints/model/BaseEventPoint.h"

namespace qel {

/// All event points, found or not, and the rules for them that client and server share.
class EventPointManager {
 public:
  explicit EventPointManager(World& world);

  /// Null for an id without a row.
  BaseEventPoint* getEventPointDataById(std::string_view id) const;
  const std::map<std::string, std::unique_ptr<BaseEventPoint>, std::less<>>& getEventPointsMap() const {
    return _points;
  }

  /// Whether the player is far enough for an event point. `condition` has any of LEVEL, STAGE (a stage point that is
  /// passed) and EVENTPOINT (an event point that was found).
  bool canShow(const Value& condition) const;

  /// How the story of an event point ended. `reached` is false when the player's choices lead to no reward.
  struct StoryEnd {
    bool reached = false;
    // The reward for the player's choice: a row of "Reward". The event point may give another reward of its own.
    std::string reward;
  };
  /// `choices` has what the player has chosen in the story: [{select: id of an "Option"}].
  StoryEnd endOfStory(const BaseEventPoint& point, const Value& choices) const;

 private:
  void sync(const Value& points);

  World& _world;
  std::map<std::string, std::unique_ptr<BaseEventPoint>, std::less<>> _points;
  std::vector<Connection> _connections;
};

}  // namespace qel
