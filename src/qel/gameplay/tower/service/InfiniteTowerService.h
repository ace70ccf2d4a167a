#pragma once

#include "protocol/tower.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the Hatbox Tower. protocol/tower.h says what each takes and gives.
class InfiniteTowerService : public Service {
 public:
  using Service::Service;
  /// Touches on the map follow each other: nobody waits for an answer with the screen blocked.
  void syncActions(Value params, Answered answered, Failed failed) {
    send(protocol::tower::kSyncActions, std::move(params), std::move(answered), std::move(failed), Waiting::Hidden);
  }
};

}  // namespace qel
