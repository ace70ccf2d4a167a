#pragma once

#include "protocol/minigame.h"
#include "qel/base/Service.h"

namespace qel {

/// Sends the requests of protocol/minigame.h, for games that are always there and for games at points of the campaign.
class MiniGameService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
