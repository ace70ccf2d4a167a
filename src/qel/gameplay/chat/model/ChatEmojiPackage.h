#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

/// The emoji in what players write: "[3]" in a text stands for the third one.
class ChatEmojiPackage {
 public:
  struct Emoji {
    std::string code, picture;
    int width = 0, height = 0;
    const std::string& getCode() const { return code; }
    const std::string& getText() const { return code; }
  };
  /// The rows of the table "Emoji".
  void synchronize(const Value& records);
  const std::vector<Emoji>& getEmojiList() const { return _emoji; }

  /// What somebody wrote, as marked text: the pictures in place of their codes, everything else as it stands.
  std::string toMarkup(std::string_view text) const;
  /// What somebody wrote without the emoji, for places with no room for pictures. "" when nothing else was written.
  std::string wordsOf(std::string_view text) const;

 private:
  /// The emoji with whose code `text` begins, or null.
  const Emoji* emojiAt(std::string_view text) const;
  std::vector<Emoji> _emoji;
};

}  // namespace qel
