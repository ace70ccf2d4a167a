#pragma once

#include "protocol/crossarena.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the World Stage. protocol/crossarena.h says what each takes and gives.
class CrossArenaService : public Service {
 public:
  using Service::Service;
  void listenNewReport(std::function<void(const Nothing&)> came) {
    onPush(protocol::crossarena::kPushNewReport, std::move(came));
  }
  void listenRankChange(std::function<void(const protocol::crossarena::NewPlace&)> came) {
    onPush(protocol::crossarena::kPushRankChange, std::move(came));
  }
};

}  // namespace qel
