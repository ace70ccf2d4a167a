#pragma once

#include <string_view>

#include "qel/base/Actor.h"

namespace qel {

enum class LogType { kUpdate, kClient, kViewStay, kRTPVP };

/// Writes what players do into the log, category "statistics", to improve the game. Nothing leaves the device.
class StatisticSystem : public Actor {
 public:
  using Actor::Actor;
  /// A click or a step of a flow: send("bag_tab_click", "clickpoint").
  void send(std::string_view point, std::string_view type) const;
  void record(LogType kind, const Value& content) const;
};

}  // namespace qel
