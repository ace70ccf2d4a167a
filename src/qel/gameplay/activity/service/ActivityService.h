#pragma once

#include "protocol/activity.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of activities. protocol/activity.h says what each takes and gives.
class ActivityService : public Service {
 public:
  using Service::Service;
  void requestDoActivity(Value params, Answered answered, Failed failed = {}, Waiting waiting = Waiting::Shown) {
    send(protocol::activity::kDoActivity, std::move(params), std::move(answered), std::move(failed), waiting);
  }
  void requestActivityById(Value params, Answered answered, Waiting waiting) {
    send(protocol::activity::kActivityById, std::move(params), std::move(answered), {}, waiting);
  }
};

}  // namespace qel
