#pragma once

#include <cstdint>
#include <string_view>

namespace qel {

/// The character that begins at byte `at`, which moves on behind it. A broken byte counts as one character, U+FFFD.
char32_t nextCharacter(std::string_view text, std::size_t& at);

/// How many characters a text has.
std::size_t utf8Length(std::string_view text);

/// `count` characters from character `from`, counted from 0; less where the text ends.
std::string_view utf8Part(std::string_view text, std::size_t from, std::size_t count = static_cast<std::size_t>(-1));

/// "BadGer" as "badger"; other alphabets stay as they are.
std::string inSmallLetters(std::string_view text);

/// Looks like a gap, or like nothing.
bool looksBlank(char32_t character);
/// Can't be seen, or changes how what stands around it is read.
bool isUnseen(char32_t character);
/// What people write to each other, on one line: nothing unseen, one blank between words and none around them.
std::string cleanText(std::string_view text);

}  // namespace qel
