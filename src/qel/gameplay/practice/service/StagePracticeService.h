#pragma once

#include "protocol/practice.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of rehearsals. protocol/practice.h says what each takes and gives.
class StagePracticeService : public Service {
 public:
  using Service::Service;

  void request(protocol::practice::Opcode opcode, const std::string& pointId, Answered answered, Value params = {},
               Failed failed = {}) {
    if (!params.isMap()) params = Value::map();
    params.set("pointId", pointId);
    send(opcode, std::move(params), std::move(answered), std::move(failed));
  }
};

}  // namespace qel
