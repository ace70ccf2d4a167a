#include "qel/gameplay/setting/model/PlayerName.h"

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/StringChecker.h"
#include "legs/World.h"

namespace qel {

namespace {

// The variation selector that emoji keyboards add to some characters, such as a heart.
constexpr char32_t kInColour = 0xFE0F;

/// Whether a character is an accent, or otherwise belongs to the letter before it.
bool isAccent(char32_t letter) {
  return letter == kInColour || (letter >= 0x0300 && letter < 0x0370) || (letter >= 0x0483 && letter < 0x048A) ||
         (letter >= 0x1AB0 && letter < 0x1B00) || (letter >= 0x1DC0 && letter < 0x1E00) ||
         (letter >= 0x20D0 && letter < 0x2100) || (letter >= 0xFE20 && letter < 0xFE30);
}

}  // namespace

std::string refusedName(World& world, std::string_view name) {
  if (name.empty()) return "Name_Empty";
  // Vietnamese letters have up to two accents. More would reach into the lines above and below.
  constexpr int kMostAccents = 2;
  // An accent at the beginning is one too many, because there is no letter before it.
  int accents = kMostAccents;
  for (std::size_t at = 0; at < name.size();) {
    const char32_t letter = nextCharacter(name, at);
    if (looksBlank(letter)) return "setting_tips1";
    accents = isAccent(letter) ? accents + 1 : 0;
    if ((isUnseen(letter) && letter != kInColour) || accents > kMostAccents) return "Name_Bad";
  }
  if (name.find_first_of("<>${}|\\") != std::string_view::npos) return "Name_Bad";
  const Value& length = world.config().constant("Player_NameLength");
  const auto letters = static_cast<std::int64_t>(utf8Length(name));
  if (letters < length.at(0).integer()) return "Name_TooShort";
  if (letters > length.at(1).integer()) return "Name_TooLong";
  if (world.get<StringChecker>().isForbiddenName(name)) return "Name_Forbidden";
  return {};
}

}  // namespace qel
