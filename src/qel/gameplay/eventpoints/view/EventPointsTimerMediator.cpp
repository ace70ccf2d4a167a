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
        const char* pattern = left >= 86400 ? "${d} d ${HH}:${MM}:${SS}" : "${HH}:${MM}:${SS}";
        setText("main.content_text", text(key, Value::map({{"time", TimeUtil::formatTime(pattern, left)}})));
        if (left <= 0) after(0, [this] { close(); });
      });
}

}  // namespace qel
