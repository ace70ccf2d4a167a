#pragma once

#include <string>
#include <string_view>

#include "qel/gameplay/ladder/service/MatchNewsService.h"

namespace qel {

/// The requests and messages of live fights. protocol/live.h says what each takes and gives.
class RTPVPService : public MatchNewsService {
 public:
  using MatchNewsService::MatchNewsService;
  using Service::tell;

  void join(const Value& battleData, const std::string& roomId, std::string_view type, Failed failed = {}) {
    using namespace protocol::live;
    ask(kRoom, {std::string(type)}, {}, {}, Waiting::Hidden);
    ask(kJoin, {readFields<protocol::ladder::Ticket>(battleData), roomId}, {}, std::move(failed), Waiting::Hidden);
  }
  void leave(Failed failed = {}) { ask(protocol::live::kLeave, {}, {}, std::move(failed)); }
};

}  // namespace qel
