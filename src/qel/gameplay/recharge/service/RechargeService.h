#pragma once

#include "protocol/recharge.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the till. protocol/recharge.h says what each takes and gives.
class RechargeService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
