#pragma once

#include <optional>
#include <string>

#include "common/Fields.h"
#include "story/BehaviorNodes.h"
#include "story/GuideMask.h"

namespace qel {

/// Waits until a screen reports a signal. If a mask keeps all touches meanwhile, a skip button appears after
/// kGuidePatience.
class Wait : public BaseBehaviorNode {
 public:
  struct Args {
    std::string wait;
    std::optional<GuideMask> mask;
    // Seconds after which the step ends without the signal; 0 for never.
    float duration = 0;
    FIELDS(wait, mask, duration)
  };
  explicit Wait(Args args) : _args(std::move(args)) {}
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  void stopWaiting();
  Args _args;
  Connection _listening, _skipOffer, _timeout, _leaving;
};

}  // namespace qel
