#pragma once

#include <functional>
#include <map>
#include <string_view>

#include "qel/battle/core/BattleRecorder.h"

namespace qel {

/// Maps each event of a record to the function that handles it, by the event's struct:
///
///   handlers.on([](Role& role, const record::Hurt& hurt) { role.flinch(hurt); });
template <class Subject>
class RecordHandlers {
 public:
  template <class Event>
  void on(void (*handler)(Subject&, const Event&)) {
    _handlers[Event::kName] = [handler](Subject& subject, const RecordedEvent& event) {
      if (const Event* data = event.as<Event>()) handler(subject, *data);
    };
  }
  /// False for an event that has no function.
  bool operator()(Subject& subject, const RecordedEvent& event) const {
    const auto found = _handlers.find(event.name());
    if (found == _handlers.end()) return false;
    found->second(subject, event);
    return true;
  }
  bool knows(std::string_view name) const { return _handlers.contains(name); }

 private:
  std::map<std::string_view, std::function<void(Subject&, const RecordedEvent&)>> _handlers;
};

}  // namespace qel
