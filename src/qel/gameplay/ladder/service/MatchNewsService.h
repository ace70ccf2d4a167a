#pragma once

#include "protocol/live.h"
#include "qel/base/Service.h"

namespace qel {

/// Hears what is said of matches and rooms. A client that was away for longer does not want to know any more: the match
/// is over, and whoever has asked has gone.
class MatchNewsService : public Service {
 public:
  using Service::Service;
  void listen(int push, Answered came) {
    onPush(push, [this, came = std::move(came)](const Value& told) {
      const std::int64_t now = world().serverMillis();
      if (now - told["at"].integer(now) < protocol::live::kNews) came(told);
    });
  }
};

}  // namespace qel
