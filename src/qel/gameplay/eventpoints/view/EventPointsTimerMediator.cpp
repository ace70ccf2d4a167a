/*
 * Shows the time left until a given moment and closes the popup when it is reached. The remaining
 * time is always computed from the end and the current time, so it doesn't drift.
 */
#include "qel/gameplay/eventpoints/view/EventPointsTimerMediator.h"

#include "engine/Stage.h"
#include "legs/TimeUtil.h"

namespace qel {

void EventPointsTimerMediator::enterWithData(const EventPointsTimer& data) {
  onTap("main.ok_btn", [this] { close(); });
  _countdown.start(
      client().stage().scheduler(),
      [this, end = data.endTime] { return static_cast<double>(end - world().get<TimeUtil>().now()); },
      [this, key = data.text](double left) {
        setText("main.content_text", text(key, Value::map({{"time", getTimeText(left)}})));
        // Closes through the scheduler, because this code runs inside the callback of a countdown
        // that the popup owns.
        if (left <= 0) after(0, [this] { close(); });
      });
}

/// "1 d 02 h 03 min 04 s", for example. Units that are too large for the time are left out.
std::string EventPointsTimerMediator::getTimeText(double seconds) const {
  // The fields go from large to small, so once one fits, all after it fit too: 3725 seconds skip
  // the day and show 1 hour, 2 minutes and 5 seconds. The limit of 0 keeps the seconds at the very
  // end.
  constexpr struct {
    double seconds;
    const char *number, *unit;
  } kFields[] = {{86400, "${d}", "Time_Day"},
                 {3600, "${HH}", "Arean_Text68"},
                 {60, "${MM}", "Arean_Text69"},
                 {0, "${SS}", "Arean_Text70"}};
  std::string pattern;
  for (const auto& field : kFields)
    if (seconds >= field.seconds) pattern += (pattern.empty() ? "" : " ") + (field.number + text(field.unit));
  return TimeUtil::formatTime(pattern, seconds);
}

}  // namespace qel
