#pragma once

#include "protocol/setting.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the settings. protocol/setting.h says what each takes and gives.
class SettingService : public Service {
 public:
  using Service::Service;
  void listenCDKEyExchange(Answered outcome) { onPush(protocol::setting::kPushCodeOutcome, std::move(outcome)); }
};

}  // namespace qel
