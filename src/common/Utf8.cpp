#include "common/Utf8.h"

#include <algorithm>
#include <iterator>

namespace qel {

namespace {

struct Range {
  char32_t first, last;
};

// Looks like a gap, or like nothing.
constexpr Range kBlanks[] = {{0x09, 0x0D},     {0x20, 0x20},     {0x85, 0x85},     {0xA0, 0xA0},     {0x1680, 0x1680},
                             {0x2000, 0x200A}, {0x2028, 0x2029}, {0x202F, 0x202F}, {0x205F, 0x205F}, {0x2800, 0x2800},
                             {0x3000, 0x3000}, {0x3164, 0x3164}, {0xFFA0, 0xFFA0}};
// Can't be seen, or changes what stands around it: two names would look the same, or one read backwards.
constexpr Range kUnseen[] = {{0x00, 0x1F},     {0x7F, 0x9F},     {0xAD, 0xAD},     {0x034F, 0x034F},
                             {0x061C, 0x061C}, {0x115F, 0x1160}, {0x17B4, 0x17B5}, {0x180B, 0x180E},
                             {0x200B, 0x200F}, {0x202A, 0x202E}, {0x2060, 0x206F}, {0xFE00, 0xFE0F},
                             {0xFEFF, 0xFEFF}, {0xFFF0, 0xFFFF}, {0xE000, 0xF8FF}, {0xE0000, 0x10FFFF}};

template <std::size_t N>
bool in(const Range (&ranges)[N], char32_t letter) {
  return std::any_of(std::begin(ranges), std::end(ranges),
                     [letter](const Range& range) { return letter >= range.first && letter <= range.last; });
}

}  // namespace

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

bool looksBlank(char32_t character) { return in(kBlanks, character); }
bool isUnseen(char32_t character) { return in(kUnseen, character); }

std::string cleanText(std::string_view text) {
  std::string clean;
  bool gap = false;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t from = at;
    const char32_t character = nextCharacter(text, at);
    if (looksBlank(character)) {
      gap = true;
    } else if (!isUnseen(character)) {
      if (gap && !clean.empty()) clean += ' ';
      gap = false;
      clean += text.substr(from, at - from);
    }
  }
  return clean;
}

}  // namespace qel
