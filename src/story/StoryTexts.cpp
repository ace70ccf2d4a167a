#include "story/StoryTexts.h"

#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "qel/base/Client.h"
#include "story/StoryContext.h"

namespace qel {

std::string storyText(const StoryContext& context, std::string_view key) {
  return key.empty() ? "" : context.client().world().strings().get(key, context.getVar("translate"));
}

std::string storyMarkup(const StoryContext& context, std::string_view key) {
  const std::string filled = storyText(context, key);
  return hasMarks(context.client().world().strings().find(key).value_or("")) ? filled : escapeMarkup(filled);
}

}  // namespace qel
