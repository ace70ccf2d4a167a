#pragma once

#include "protocol/practice.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the practice. protocol/practice.h says what each takes and gives.
class StagePracticeService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
