#pragma once

#include "protocol/arena.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the Arena and the Camp Arena, and of the camps. protocol/arena.h says what each takes and gives.
class ArenaService : public Service {
 public:
  using Service::Service;
  void listenPushArenaBeatenRedPoint(std::function<void()> beaten) {
    onPush(protocol::arena::kPushBeaten, [beaten = std::move(beaten)](const auto&) { beaten(); });
  }
};

}  // namespace qel
