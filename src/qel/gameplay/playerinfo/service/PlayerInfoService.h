#pragma once

#include "protocol/playerinfo.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests about players' cards. protocol/playerinfo.h says what each takes and gives.
class PlayerInfoService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
