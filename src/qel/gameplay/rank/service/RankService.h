#pragma once

#include "protocol/rank.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the rankings. protocol/rank.h says what each takes and gives.
class RankService : public Service {
 public:
  using Service::Service;
  void listenLeaders(std::function<void(const protocol::rank::Leaders&)> heads) {
    onPush(protocol::rank::kPushLeaders, std::move(heads));
  }
};

}  // namespace qel
