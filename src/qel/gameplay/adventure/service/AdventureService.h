#pragma once

#include "protocol/adventure.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the Road Show. protocol/adventure.h says what each takes and gives.
class AdventureService : public Service {
 public:
  using Service::Service;
  void request(protocol::adventure::Opcode opcode, Value params, Answered answered = {}, Failed failed = {},
               Waiting waiting = Waiting::Shown) {
    send(opcode, std::move(params), std::move(answered), std::move(failed), waiting);
  }
};

}  // namespace qel
