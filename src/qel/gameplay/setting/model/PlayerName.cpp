#include "qel/gameplay/setting/model/PlayerName.h"

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/StringChecker.h"
#include "legs/World.h"

namespace qel {

std::string refusedName(World& world, std::string_view name) {
  if (name.empty()) return "Name_Empty";
  for (std::size_t at = 0; at < name.size();) {
    const char32_t letter = nextCharacter(name, at);
    if (looksBlank(letter)) return "setting_tips1";
    if (isUnseen(letter)) return "Name_Bad";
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
