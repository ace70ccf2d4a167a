#include "qel/gameplay/setting/model/PlayerName.h"

#include <algorithm>
#include <iterator>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/StringChecker.h"
#include "legs/World.h"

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

std::string refusedName(World& world, std::string_view name) {
  if (name.empty()) return "Name_Empty";
  for (std::size_t at = 0; at < name.size();) {
    const char32_t letter = nextCharacter(name, at);
    if (in(kBlanks, letter)) return "setting_tips1";
    if (in(kUnseen, letter)) return "Name_Bad";
  }
  if (name.find_first_of("<>${}|\\") != std::string_view::npos) return "Name_Bad";
  const Value& length = world.config().constant("Player_NameLength");
  const auto letters = static_cast<std::int64_t>(utf8Length(name));
  if (letters < length.at(0).integer()) return "Name_TooShort";
  if (letters > length.at(1).integer()) return "Name_TooLong";
  if (world.get<StringChecker>().checkString(name).result != StringCheckResult::Clean) return "Name_Forbidden";
  return {};
}

}  // namespace qel
