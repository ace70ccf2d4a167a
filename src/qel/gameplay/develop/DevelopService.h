#pragma once

#include <functional>

#include "protocol/develop.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of everything a player develops. protocol/develop.h says what each takes and gives.
class DevelopService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
