#pragma once

#include <optional>
#include <string>

#include "common/Fields.h"
#include "story/BehaviorNodes.h"

namespace qel {

/// Runs an action of a node each time an event comes, with the event's data if the action takes them. With `blocked`
/// the story waits for the first event.
class AddEventListener : public BaseBehaviorNode {
 public:
  struct Args {
    // `addEventListener` names the event, `id` this listener, `target` and `listener` the node and its action.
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
