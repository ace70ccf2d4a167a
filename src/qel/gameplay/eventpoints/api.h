#pragma once

#include <cstdint>
#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/eventpoints/controller/EventPointsSystem.h"

namespace qel {

/// What an event point gives, to be taken here.
struct DescReward {
  std::string eventPointId;
  std::string text;  // a text key
};
inline constexpr View<DescReward> kDescRewardView{"DescRewardView"};

/// How long something still takes.
struct EventPointsTimer {
  std::string text;          // a text key; its ${time} counts down
  std::int64_t endTime = 0;  // server seconds; the popup closes by then
};
inline constexpr View<EventPointsTimer> kEventPointsTimerView{"EventPointsTimerView"};

/// A bit of strength that the heroes got for good.
struct EventPointsBuff {
  std::string skillId;
};
inline constexpr View<EventPointsBuff> kEventPointsGetBuffView{"EventPointsGetBuffView"};

}  // namespace qel
