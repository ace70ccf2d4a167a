#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "story/BehaviorNodes.h"

namespace qel {

struct StoryScript;

/// The tree of a whole script: one scene after another.
std::unique_ptr<SequenceBehavior> makeStory(const std::shared_ptr<const StoryScript>& script);

/// The tree of a step whose recipes are written out; a list is a sequence.
std::unique_ptr<BaseBehaviorNode> makeStep(const Value& step);

/// What is wrong with a single step, without those inside it; nothing for a good one.
std::string stepFault(const Value& step);

}  // namespace qel
