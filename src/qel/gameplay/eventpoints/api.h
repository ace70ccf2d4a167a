#pragma once

#include <cstdint>
#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/eventpoints/controller/EventPointsSystem.h"

namespace qel {

/// What an event point gives, to be taken here.
struct DescReward {
  std::string eventPointId;
  // A text key
  std::string text;
};
inline constexpr Popup<DescReward> kDescRewardView{"DescRewardView"};

/// How long something still takes.
struct EventPointsTimer {
  // A text key; its ${time} counts down.
  std::string text;
  // Server seconds; the popup closes by then.
  std::int64_t endTime = 0;
};
inline constexpr Popup<EventPointsTimer> kEventPointsTimerView{"EventPointsTimerView"};

/// A bit of strength that the heroes got for good.
struct EventPointsBuff {
  std::string skillId;
};
inline constexpr Popup<EventPointsBuff> kEventPointsGetBuffView{"EventPointsGetBuffView"};

}  // namespace qel
