#pragma once

#include "protocol/club.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of clubs, which protocol/club.h lists.
class ClubService : public Service {
 public:
  using Service::onPush;
  using Service::Service;
};

}  // namespace qel
