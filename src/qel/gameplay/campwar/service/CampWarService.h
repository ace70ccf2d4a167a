#pragma once

#include "protocol/campwar.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the Seat War, which protocol/campwar.h lists.
class CampWarService : public Service {
 public:
  using Service::onPush;
  using Service::Service;
  /// `answered` gets every answer unchanged, also refusals.
  void request(int opcode, Value params, Answered answered, Waiting waiting = Waiting::Shown);
};

}  // namespace qel
