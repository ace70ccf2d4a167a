#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qel {

/// The character that begins at byte `at`, which moves on behind it. A broken byte counts as one character, U+FFFD.
char32_t nextCharacter(std::string_view text, std::size_t& at);

/// A wide letter, digit or sign of a Japanese keyboard as everybody else writes it; any other as it is.
char32_t narrow(char32_t letter);

/// How many characters a text has.
std::size_t utf8Length(std::string_view text);

/// `count` characters from character `from`, counted from 0; less where the text ends.
std::string_view utf8Part(std::string_view text, std::size_t from, std::size_t count = static_cast<std::size_t>(-1));

/// "ÉloDie" as "élodie", in every alphabet that has both. What stands where stays: the rare letter whose small form has
/// another number of bytes is left as it is.
std::string inSmallLetters(std::string_view text);
/// "Élodie" as "ÉLODIE".
std::string inCapitals(std::string_view text);
/// The same for two names that readers would take for one another: small letters and capitals, l and 1, a Latin and a
/// Cyrillic a.
std::string asItLooks(std::string_view name);

/// Looks like a gap, or like nothing.
bool looksBlank(char32_t character);
/// Can't be seen, or changes how what stands around it is read.
bool isUnseen(char32_t character);
/// What people write to each other, on one line: nothing unseen, one blank between words and none around them.
std::string cleanText(std::string_view text);

}  // namespace qel
