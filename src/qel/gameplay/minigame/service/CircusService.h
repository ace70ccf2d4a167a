/*
 * Sends the ranking and result requests of one minigame, each with a callback for the answer.
 */
#pragma once

#include <utility>

#include "protocol/minigame.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests that only the game Hoops sends.
class CircusService : public Service {
 public:
  using Service::Service;
  // The empty braces stand for the failure callback, so callers cannot pass one here.
  void requestGetRank(const protocol::minigame::HoopsPage& page, Answered answered) {
    send(protocol::minigame::kCircusRank, page, std::move(answered), {}, Waiting::Hidden);
  }
  void requestGetResult(const protocol::minigame::HoopsReport& report, Answered answered, Failed failed) {
    send(protocol::minigame::kCircusResult, report, std::move(answered), std::move(failed));
  }
};

}  // namespace qel
