#pragma once

#include "qel/base/Service.h"

namespace qel {

class RuxFightService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
