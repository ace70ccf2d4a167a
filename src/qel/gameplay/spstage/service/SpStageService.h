#pragma once

#include "protocol/spstage.h"
#include "qel/base/Service.h"

namespace qel {

/// Sends the requests of the special stages, which protocol/spstage.h describes.
class SpStageService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
