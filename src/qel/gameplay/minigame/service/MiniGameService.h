#pragma once

#include "protocol/minigame.h"
#include "qel/base/Service.h"

namespace qel {

/// Asks for the games that are always there, and for those on the way of the campaign: protocol/minigame.h lists what.
class MiniGameService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
