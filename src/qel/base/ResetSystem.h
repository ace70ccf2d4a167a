#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

/// Counters went back to their start. `ids` are rows of the table "Reset", such as "Power_BuyTime".
struct ResetDone {
  std::vector<std::string> ids;
  bool has(std::string_view id) const;
};
inline constexpr Event<ResetDone> EVT_RESET_DONE{"EVT_RESET_DONE"};

/// Tells screens that a new day has begun, and which counters it has reset. The new numbers come from the server, which
/// runs the same rules; the event comes two seconds late, so that they are there first.
class ResetSystem : public Actor {
 public:
  explicit ResetSystem(Client& client);

 private:
  void reportResets();
  // The time up to which resets were reported, in seconds of server time.
  std::int64_t _checked;
};

}  // namespace qel
