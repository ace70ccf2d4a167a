/*
 * Wraps the two activity requests in typed methods that hand their callbacks over to the base
 * class's send.
 */
#pragma once

#include "protocol/activity.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of activities. protocol/activity.h describes their parameters and answers.
class ActivityService : public Service {
 public:
  using Service::Service;
  void requestDoActivity(const protocol::activity::DoActivity& params, Answered answered, Failed failed = {},
                         Waiting waiting = Waiting::Shown) {
    send(protocol::activity::kDoActivity, params, std::move(answered), std::move(failed), waiting);
  }
  // Takes no failure callback and passes an empty one; the caller must also choose the waiting
  // mode, which has no default here.
  void requestActivityById(const protocol::activity::AboutActivity& params, Answered answered, Waiting waiting) {
    send(protocol::activity::kActivityById, params, std::move(answered), {}, waiting);
  }
};

}  // namespace qel
