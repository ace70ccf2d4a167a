#include "common/Utf8.h"

namespace qel {

char32_t nextCharacter(std::string_view text, std::size_t& at) {
  constexpr char32_t kBroken = 0xFFFD;
  const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  const unsigned char first = byte(at++);
  if (first < 0x80) return first;
  const int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC2 || first >= 0xF5 || at + static_cast<std::size_t>(more) > text.size()) return kBroken;
  char32_t character = first & (0x3Fu >> more);
  for (int i = 0; i < more; ++i) {
    if ((byte(at + static_cast<std::size_t>(i)) & 0xC0) != 0x80) return kBroken;
    character = character << 6 | (byte(at + static_cast<std::size_t>(i)) & 0x3Fu);
  }
  constexpr char32_t kLeast[] = {0, 0x80, 0x800, 0x10000};
  if (character < kLeast[more] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) return kBroken;
  at += static_cast<std::size_t>(more);
  return character;
}

std::size_t utf8Length(std::string_view text) {
  std::size_t count = 0;
  for (std::size_t at = 0; at < text.size(); ++count) nextCharacter(text, at);
  return count;
}

std::string_view utf8Part(std::string_view text, std::size_t from, std::size_t count) {
  std::size_t begin = 0;
  for (; from > 0 && begin < text.size(); --from) nextCharacter(text, begin);
  std::size_t end = begin;
  for (; count > 0 && end < text.size(); --count) nextCharacter(text, end);
  return text.substr(begin, end - begin);
}

std::string inSmallLetters(std::string_view text) {
  std::string small(text);
  for (char& letter : small)
    if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
  return small;
}

}  // namespace qel
