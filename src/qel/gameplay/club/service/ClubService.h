#pragma once

#include "protocol/club.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of clubs. protocol/club.h says what each takes and gives.
class ClubService : public Service {
 public:
  using Service::Service;
  void request(int opcode, Value params, Answered answered = {}, Failed failed = {}, Waiting waiting = Waiting::Shown) {
    send(opcode, std::move(params), std::move(answered), std::move(failed), waiting);
  }
  void listen(protocol::club::Push push, Answered handler) { onPush(push, std::move(handler)); }
};

}  // namespace qel
