#pragma once

#include "protocol/stage.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the campaign. protocol/stage.h says what each takes and gives.
class StageService : public Service {
 public:
  using Service::Service;

  /// `answered` also gets refusals; `failed` runs when no answer came.
  void request(protocol::stage::Opcode opcode, Value params, Answered answered, Failed failed = {},
               Waiting waiting = Waiting::Shown) {
    send(opcode, std::move(params), std::move(answered), std::move(failed), waiting);
  }
};

}  // namespace qel
