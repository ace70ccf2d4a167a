#pragma once

#include "protocol/spstage.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the daily shows. protocol/spstage.h says what each takes and gives.
class SpStageService : public Service {
 public:
  using Service::Service;
  void request(protocol::spstage::Opcode opcode, Value params, Answered answered, Failed failed = {}) {
    send(opcode, std::move(params), std::move(answered), std::move(failed));
  }
};

}  // namespace qel
