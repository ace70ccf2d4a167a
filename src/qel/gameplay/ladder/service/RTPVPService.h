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

/// The line to the battle server; protocol/live.h says what goes over it.
class RTPVPService : public MatchNewsService {
 public:
  using MatchNewsService::MatchNewsService;
  using Service::tell;

  void join(const Value& battleData, const std::string& roomId, std::string_view type, Failed failed = {}) {
    ask(protocol::live::kRoom, Value::map({{"type", type}}), {}, {}, Waiting::Hidden);
    ask(protocol::live::kJoin, Value::map({{"battleData", battleData}, {"roomId", roomId}}), {}, std::move(failed),
        Waiting::Hidden);
  }
  void leave(Failed failed = {}) { ask(protocol::live::kLeave, {}, {}, std::move(failed)); }
};

}  // namespace qel
