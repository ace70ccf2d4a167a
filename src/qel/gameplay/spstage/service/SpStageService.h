#pragma once

#include "protocol/spstage.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the daily shows. protocol/spstage.h says what each takes and gives.
class SpStageService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
