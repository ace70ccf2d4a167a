#pragma once

#include <string>
#include <string_view>

namespace qel {

class StoryContext;

/// A text of a script, with the parameters of its run (the variable "translate") filled in.
std::string storyText(const StoryContext& context, std::string_view key);
/// Like storyText(), for a RichText: marks in the parameters show as plain text.
std::string storyMarkup(const StoryContext& context, std::string_view key);

}  // namespace qel
