#pragma once

#include "protocol/playerinfo.h"
#include "qel/base/Service.h"

namespace qel {

/// Asks for the cards of players, and likes them.
class PlayerInfoService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
