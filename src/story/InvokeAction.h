#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "common/Value.h"
#include "story/BehaviorNodes.h"

namespace qel {

/// Runs an action of a node. The node is looked up by its id when the step starts, and the action by its name. If
/// either is missing, the step ends at once.
class InvokeAction : public BaseBehaviorNode {
 public:
  InvokeAction(std::string actor, std::string action, Value args)
      : _actor(std::move(actor)), _action(std::move(action)), _args(std::move(args)) {}
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  std::string _actor, _action;
  Value _args;
  // Made anew for each run of this step, so that the end of an earlier run's action is ignored.
  std::shared_ptr<int> _run;
  std::function<void()> _stop;
  // Hears when the node is removed.
  Connection _gone;
};

}  // namespace qel
