#pragma once

#include <string>

#include "common/Fields.h"
#include "common/Owner.h"

namespace qel {

class MaskNode;
class StoryContext;

/// How a tutorial covers the screen while it waits or points: `touchMask` keeps all touches, `noSkip` offers no way
/// out, `opacity` darkens the screen.
struct GuideMask {
  bool touchMask = false, noSkip = false;
  float opacity = 0;
  FIELDS(touchMask, noSkip, opacity)
};

/// Seconds that a player has to wait for a signal, or for a missing target, before there is a way out of the tutorial.
inline constexpr double kGuidePatience = 5;

/// The node that darkens the screen and keeps touches; null between two scenes.
MaskNode* guideMask(StoryContext& context);
/// Shows the button that leaves a tutorial, if the mask keeps touches and allows a way out. `waitType` is the signal or
/// target that the step waits for.
void showSkip(StoryContext& context, const GuideMask& mask, const std::string& waitType);
/// Like showSkip(), but after kGuidePatience, on a darkened screen.
Connection offerSkip(StoryContext& context, const GuideMask& mask, const std::string& waitType);
/// Keeps all touches between two steps, or lets them through again.
void maskScreen(StoryContext& context, bool masked);

}  // namespace qel
