/*
 * Finds the mask and the skip button by their ids in the current scene and switches them for
 * tutorial steps. The delayed offer darkens the mask first and then goes through showSkip().
 */
#include "story/GuideMask.h"

#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/nodes/GuideSkipButtonNode.h"
#include "story/nodes/MaskNode.h"

namespace qel {

MaskNode* guideMask(StoryContext& context) {
  RootNode* scene = context.getScene();
  return scene ? static_cast<MaskNode*>(scene->getChildById("guideMask")) : nullptr;
}

void showSkip(StoryContext& context, const GuideMask& mask, const std::string& waitType) {
  if (mask.touchMask && !mask.noSkip)
    static_cast<GuideSkipButtonNode*>(context.getScene()->getChildById("guideSkipButton"))->showFor(waitType);
}

Connection offerSkip(StoryContext& context, const GuideMask& mask, const std::string& waitType) {
  if (!mask.touchMask || mask.noSkip) return {};
  // `mask` and `waitType` are copied for the later call, but `context` is a reference and has to
  // outlive the timer or its connection.
  return context.after(kGuidePatience, [&context, mask, waitType] {
    constexpr float kDarkness = 125.0f / 255;
    guideMask(context)->mask(true, kDarkness);
    showSkip(context, mask, waitType);
  });
}

void maskScreen(StoryContext& context, bool masked) {
  if (MaskNode* mask = guideMask(context)) masked ? mask->mask(true, 0) : mask->hideMask();
}

}  // namespace qel
