#pragma once

#include "protocol/stage.h"
#include "qel/base/Service.h"

namespace qel {

/// Sends the requests of the campaign, which protocol/stage.h describes.
class StageService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
