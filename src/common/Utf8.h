#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qel {

/// The character that begins at byte `at`, which moves on behind it. A broken byte counts as one character, U+FFFD.
char32_t nextCharacter(std::string_view text, std::size_t& at);

/// Replaces a full-width letter, digit or sign, as Japanese keyboards write them, by the usual one. Others stay.
char32_t toHalfWidth(char32_t letter);

/// How many characters a text has.
std::size_t utf8Length(std::string_view text);

/// `count` characters from character `from`, counted from 0; less where the text ends.
std::string_view utf8Part(std::string_view text, std::size_t from, std::size_t count = static_cast<std::size_t>(-1));

/// Turns "ÉloDie" into "élodie", in every alphabet that has capitals. The few letters whose small form has another
/// number of bytes stay, so that all positions in the text remain valid.
std::string inSmallLetters(std::string_view text);
/// Turns "Élodie" into "ÉLODIE".
std::string inCapitals(std::string_view text);
/// Gives the same result for two names that look alike. It ignores the difference between small letters and capitals, l
/// and 1, or a Latin and a Cyrillic a.
std::string lookalikeKey(std::string_view name);

/// Whether players see a gap, or nothing at all.
bool looksBlank(char32_t character);
/// Whether the character is invisible, or changes how the text around it is displayed.
bool isUnseen(char32_t character);
/// A text that a player has typed, on one line: without invisible characters, with single blanks only between words.
std::string cleanText(std::string_view text);

}  // namespace qel
