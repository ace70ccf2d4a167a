#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "story/BehaviorNodes.h"

namespace qel {

struct StoryScript;

/// Makes the tree of nodes for a whole script: one scene after another.
std::unique_ptr<SequenceBehavior> makeStory(const std::shared_ptr<const StoryScript>& script);

/// Makes the tree of nodes for a step without recipes. A list becomes a sequence.
std::unique_ptr<BaseBehaviorNode> makeStep(const Value& step);

/// What is wrong with a single step, not counting the steps inside it; "" if nothing is.
std::string stepFault(const Value& step);

}  // namespace qel
