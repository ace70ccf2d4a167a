#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "story/BehaviorNodes.h"

namespace qel {

struct StoryScript;

/// An act on a node: it looks the node up by its id when it starts, and the action by its name. A node that is not there
/// is passed over, and so is an action that the node doesn't know.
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
  std::shared_ptr<int> _run;  // tells this run from an earlier one
  std::function<void()> _stop;
};

/// Builds the stage of a script over the present screen, plays one of its scenes there, and takes it down again.
class EnterScene : public BaseBehaviorNode {
 public:
  EnterScene(std::shared_ptr<const StoryScript> script, const std::string& scene);
  ~EnterScene() override;
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  void leave();
  std::shared_ptr<const StoryScript> _script;
  std::unique_ptr<BaseBehaviorNode> _steps;
};

/// The tree of a whole script: one scene after another.
std::unique_ptr<SequenceBehavior> makeStory(const std::shared_ptr<const StoryScript>& script);

/// The tree of a step whose recipes are written out; a list is a sequence.
std::unique_ptr<BaseBehaviorNode> makeStep(const Value& step);

/// What is wrong with a single step, without those inside it; nothing for a good one.
std::string stepFault(const Value& step);

}  // namespace qel
