#pragma once

#include "protocol/myth.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the Moth Map. protocol/myth.h says what each takes and gives.
class MythService : public Service {
 public:
  using Service::Service;
  /// Touches on the map follow each other: nobody waits for an answer with the screen blocked.
  void syncActions(Value params, Answered answered, Failed failed) {
    send(protocol::myth::kActions, std::move(params), std::move(answered), std::move(failed), Waiting::Hidden);
  }
};

}  // namespace qel
