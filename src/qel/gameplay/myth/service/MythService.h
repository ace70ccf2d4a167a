#pragma once

#include "protocol/myth.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the Moth Map. protocol/myth.h says what each takes and gives.
class MythService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
