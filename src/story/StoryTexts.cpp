/*
 * Looks up script texts by key in the world's strings; an empty key gives "" without a lookup.
 */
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
  // Escaping comes after filling in, so it covers the parameters too.
  return context.client().world().strings().isMarked(key) ? filled : escapeMarkup(filled);
}

}  // namespace qel
