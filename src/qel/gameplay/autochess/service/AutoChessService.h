#pragma once

#include "protocol/autochess.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of Cork Chess. protocol/autochess.h says what each takes and gives.
class AutoChessService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
