#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "common/Value.h"
#include "story/BehaviorNodes.h"

namespace qel {

/// An act on a node: it looks the node up by its id when it starts, and the action by its name. A node that is not
/// there is passed over, and so is an action that the node doesn't know.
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
  // Tells this run from an earlier one.
  std::shared_ptr<int> _run;
  std::function<void()> _stop;
  Connection _gone;
};

}  // namespace qel
