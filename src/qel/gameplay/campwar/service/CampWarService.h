#pragma once

#include "protocol/campwar.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the Seat War. protocol/campwar.h says what each takes and gives.
class CampWarService : public Service {
 public:
  using Service::Service;
  void request(protocol::campwar::Opcode opcode, Value params, Answered answered, Waiting waiting = Waiting::Shown);
  void listen(protocol::campwar::Push op, Answered handler) { onPush(op, std::move(handler)); }
};

}  // namespace qel
