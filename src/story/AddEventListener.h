#pragma once

#include <optional>
#include <string>

#include "common/Fields.h"
#include "story/BehaviorNodes.h"

namespace qel {

/// Runs an action of a node each time an event comes, and tells it what the event brings, where it takes that. Blocked,
/// the story waits for the first one.
class AddEventListener : public BaseBehaviorNode {
 public:
  struct Args {
    // The event; the node and its action.
    std::string addEventListener, id, target, listener;
    bool blocked = false, oneshot = false;
    FIELDS(addEventListener, id, target, listener, blocked, oneshot)
  };
  explicit AddEventListener(Args args) : _args(std::move(args)) {}
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  Args _args;
};

}  // namespace qel
