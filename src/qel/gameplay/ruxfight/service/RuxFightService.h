#pragma once

#include "qel/base/Service.h"

namespace qel {

/// Speaks to the server of Top Billing.
class RuxFightService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
