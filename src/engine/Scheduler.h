#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "common/Owner.h"

namespace qel {

/// Calls back over time, in the order of registration. Callbacks may register and end others, and themselves.
class Scheduler {
 public:
  using Callback = std::function<void(float seconds)>;

  /// Every `interval` seconds; 0 is every frame. The callback learns the time since its own last call.
  [[nodiscard]] Connection every(float interval, Callback callback);
  [[nodiscard]] Connection after(float seconds, std::function<void()> callback);

  void step(float seconds);

 private:
  struct Entry;
  std::vector<std::weak_ptr<Entry>> _entries;
};

}  // namespace qel
