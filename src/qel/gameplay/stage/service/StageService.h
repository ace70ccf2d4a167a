#pragma once

#include "protocol/stage.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the campaign. protocol/stage.h says what each takes and gives.
class StageService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
