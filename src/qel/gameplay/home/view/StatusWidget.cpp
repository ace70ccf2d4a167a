#include "qel/gameplay/home/view/StatusWidget.h"

#include <ctime>

#include "engine/Device.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/base/GameServerAgent.h"

namespace qel {

namespace {

/// The server's time on the wall where the player sits.
std::string localTime(std::int64_t timestamp) {
  const std::time_t seconds = timestamp;
  std::tm local{};
  localtime_r(&seconds, &local);
  char text[8];
  // The colon blinks, so one sees that the clock goes.
  std::strftime(text, sizeof text, timestamp % 2 ? "%H %M" : "%H:%M", &local);
  return text;
}

}  // namespace

const char* delayStyle(int milliseconds) { return milliseconds < 150 ? "good" : milliseconds < 400 ? "gold" : "bad"; }

StatusWidget::StatusWidget(Client& client, Node& view) : BaseWidget(client, view) {
  every(0.5f, [this] { refresh(); });
  refresh();
}

void StatusWidget::refresh() {
  GameServerAgent& agent = client().gameServer();
  const std::string time = localTime(agent.remoteTimestamp());
  if (label("time").text() != time) label("time").setText(time);
  const bool open = agent.link().state() == GameLink::State::Open;
  label("netinfo").setColor(Skin::text(open ? delayStyle(agent.getNetDelay()) : "bad").color);
  const int battery = Device::batteryLevel();
  child("battery").setVisible(battery >= 0);
  if (battery >= 0) setText("battery", std::to_string(battery) + "%");
}

}  // namespace qel
