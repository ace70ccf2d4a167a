#pragma once

#include <utility>

#include "protocol/minigame.h"
#include "qel/base/Service.h"

namespace qel {

/// What Hoops ask the server besides.
class CircusService : public Service {
 public:
  using Service::Service;
  void requestGetRank(Value params, Answered answered) {
    send(protocol::minigame::kCircusRank, std::move(params), std::move(answered), {}, Waiting::Hidden);
  }
  void requestGetResult(Value params, Answered answered, Failed failed) {
    send(protocol::minigame::kCircusResult, std::move(params), std::move(answered), std::move(failed));
  }
};

}  // namespace qel
