/*
 * Finds bracketed emoji codes in chat text and either puts pictures in their place or leaves them
 * out. Both conversions walk the text once and look for a match only at a '[', so a bracket that
 * begins no known code stays ordinary text. Until synchronize() has filled the list, nothing
 * matches. It rebuilds the list, so pointers from emojiAt() don't outlive the next call.
 */
#include "qel/gameplay/chat/model/ChatEmojiPackage.h"

#include <algorithm>

#include "config/TextTemplate.h"

namespace qel {

void ChatEmojiPackage::synchronize(const Value& records) {
  _emoji.clear();
  for (const auto& [id, row] : records.members())
    _emoji.push_back({.code = "[" + row["Id"].text() + "]",
                      .picture = row["ResName"].text(),
                      .width = row["Width"].asInt(),
                      .height = row["Height"].asInt()});
}

const ChatEmojiPackage::Emoji* ChatEmojiPackage::emojiAt(std::string_view text) const {
  const auto found = std::ranges::find_if(_emoji, [&](const Emoji& one) { return text.starts_with(one.code); });
  return found == _emoji.end() ? nullptr : &*found;
}

std::string ChatEmojiPackage::toMarkup(std::string_view text) const {
  std::string markup;
  // Where the part of `text` begins that is not in the markup yet.
  std::size_t plain = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const Emoji* emoji = text[i] == '[' ? emojiAt(text.substr(i)) : nullptr;
    if (!emoji) continue;
    markup += escapeMarkup(text.substr(plain, i - plain));
    markup += "<img src='" + emoji->picture + "' height='" + std::to_string(emoji->height) + "'/>";
    // The loop's ++i adds the last step: "[3]" found at i = 4 gives i = 6 and plain = 7.
    i += emoji->code.size() - 1;
    plain = i + 1;
  }
  return markup + escapeMarkup(text.substr(plain));
}

std::string ChatEmojiPackage::wordsOf(std::string_view text) const {
  std::string words;
  for (std::size_t i = 0; i < text.size(); ++i)
    if (const Emoji* emoji = text[i] == '[' ? emojiAt(text.substr(i)) : nullptr)
      i += emoji->code.size() - 1;
    else
      words += text[i];
  // Spaces alone count as nothing written: "[3] [4]" with both codes known leaves " " and gives
  // "".
  return words.find_first_not_of(' ') == std::string::npos ? "" : words;
}

}  // namespace qel
