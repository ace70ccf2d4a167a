/*
 * Refreshes the clock, the network display and the battery twice a second, and once at the start
 * so that the layout's own texts don't show. Everything is read anew each time; only the state of
 * the colon is kept between two calls.
 */
#include "qel/gameplay/home/view/StatusWidget.h"

#include <ctime>

#include "engine/Device.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/base/GameServerAgent.h"

namespace qel {

namespace {

/// The server's time in the device's time zone.
std::string localTime(std::int64_t timestamp, bool colon) {
  const std::time_t seconds = timestamp;
  std::tm local{};
  localtime_r(&seconds, &local);
  // Room for the five characters of a time such as "09:05" and the final null.
  char text[8];
  std::strftime(text, sizeof text, colon ? "%H:%M" : "%H %M", &local);
  return text;
}

}  // namespace

// The limits belong to the slower class: 149 is "good", 150 is "gold" and 400 is "bad".
const char* delayStyle(int milliseconds) { return milliseconds < 150 ? "good" : milliseconds < 400 ? "gold" : "bad"; }

StatusWidget::StatusWidget(Client& client, Node& view) : BaseWidget(client, view) {
  every(0.5f, [this] { refresh(); });
  refresh();
}

void StatusWidget::refresh() {
  GameServerAgent& agent = client().gameServer();
  // Flips the colon with each call, so a full blink takes one second.
  setText("time", localTime(agent.remoteTimestamp(), _colon = !_colon));
  const bool open = agent.link().state() == GameLink::State::Open;
  // Without an open link the last measured delay says nothing, so the style is "bad" whatever its
  // value.
  label("netinfo").setStyle(Skin::text(std::string("small ") + (open ? delayStyle(agent.getNetDelay()) : "bad")));
  const int battery = Device::batteryLevel();
  // A negative level hides the battery; 0 is still shown.
  child("battery").setVisible(battery >= 0);
  if (battery >= 0) setText("battery", std::to_string(battery) + "%");
}

}  // namespace qel
