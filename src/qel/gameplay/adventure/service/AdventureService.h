#pragma once

#include "protocol/adventure.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the Road Show. protocol/adventure.h says what each takes and gives.
class AdventureService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
