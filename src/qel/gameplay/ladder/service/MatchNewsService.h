#pragma once

#include "protocol/live.h"
#include "qel/base/Service.h"

namespace qel {

/// Receives the server's messages about matches and rooms. Messages older than protocol::live::kNewsLifetime are
/// ignored, because the match or the invitation is over by then.
class MatchNewsService : public Service {
 public:
  using Service::Service;
  void listen(int push, Answered came) {
    onPush(push, [this, came = std::move(came)](const Value& told) {
      const std::int64_t now = world().serverMillis();
      if (now - told["at"].integer(now) < protocol::live::kNewsLifetime) came(told);
    });
  }
};

}  // namespace qel
