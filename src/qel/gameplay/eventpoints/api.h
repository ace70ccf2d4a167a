#pragma once

#include <cstdint>
#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/eventpoints/controller/EventPointsSystem.h"

namespace qel {

/// Opens a popup that shows what an event point gives, with a button to take it.
struct DescReward {
  std::string eventPointId;
  // A text key
  std::string text;
};
inline constexpr Popup<DescReward> kDescRewardView{"DescRewardView"};

/// Opens a popup that counts down until something is ready, such as a plant.
struct EventPointsTimer {
  // A text key; its ${time} counts down.
  std::string text;
  // Server seconds when the time is up and the popup closes.
  std::int64_t endTime = 0;
};
inline constexpr Popup<EventPointsTimer> kEventPointsTimerView{"EventPointsTimerView"};

/// Opens a popup about a skill that makes the heroes stronger for good.
struct EventPointsBuff {
  std::string skillId;
};
inline constexpr Popup<EventPointsBuff> kEventPointsGetBuffView{"EventPointsGetBuffView"};

}  // namespace qel
