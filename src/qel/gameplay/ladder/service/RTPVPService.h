#pragma once

#include "protocol/live.h"
#include "qel/base/Service.h"

namespace qel {

/// The line to the battle server; protocol/live.h says what goes over it.
class RTPVPService : public Service {
 public:
  using Service::Service;
  using Service::tell;
  void listen(int push, Answered came) { onPush(push, std::move(came)); }

  void join(const Value& battleData, const std::string& roomId, std::string_view type, Failed failed = {}) {
    ask(protocol::live::kRoom, Value::map({{"type", type}}), {}, {}, Waiting::Hidden);
    ask(protocol::live::kJoin, Value::map({{"battleData", battleData}, {"roomId", roomId}}), {}, std::move(failed),
        Waiting::Hidden);
  }
  void leave(Failed failed = {}) { ask(protocol::live::kLeave, {}, {}, std::move(failed)); }
};

}  // namespace qel
