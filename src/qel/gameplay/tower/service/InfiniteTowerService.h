#pragma once

#include "protocol/tower.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the Hatbox Tower. protocol/tower.h says what each takes and gives.
class InfiniteTowerService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
