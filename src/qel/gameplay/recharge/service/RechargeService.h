#pragma once

#include "protocol/recharge.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the till. protocol/recharge.h says what each takes and gives.
class RechargeService : public Service {
 public:
  using Service::Service;
  void request(protocol::recharge::Opcode opcode, Value params, Answered answered) {
    send(opcode, std::move(params), std::move(answered));
  }
};

}  // namespace qel
