#pragma once

#include <string>

#include "common/Fields.h"
#include "common/Owner.h"

namespace qel {

class MaskNode;
class StoryContext;

/// How the screen is kept from the player while a tutorial waits or points.
struct GuideMask {
  bool touchMask = false, noSkip = false;
  float opacity = 0;
  FIELDS(touchMask, noSkip, opacity)
};

/// Seconds until somebody who is kept from the screen is offered a way out.
inline constexpr double kGuidePatience = 5;

/// What darkens the screen and keeps touches from it; null between two scenes.
MaskNode* guideMask(StoryContext& context);
/// The button that leaves a tutorial, unless nothing is kept or the step can't be skipped.
void showSkip(StoryContext& context, const GuideMask& mask, const std::string& waitType);
/// The same after kGuidePatience, on a darkened screen.
Connection offerSkip(StoryContext& context, const GuideMask& mask, const std::string& waitType);
/// Keeps all touches between two steps, or lets them through again.
void maskScreen(StoryContext& context, bool masked);

}  // namespace qel
