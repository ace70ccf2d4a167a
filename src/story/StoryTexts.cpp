#include "story/StoryTexts.h"

#include "config/Strings.h"
#include "qel/base/Client.h"
#include "story/StoryContext.h"

namespace qel {

std::string storyText(const StoryContext& context, std::string_view key) {
  return key.empty() ? "" : context.client().world().strings().get(key, context.getVar("translate"));
}

}  // namespace qel
