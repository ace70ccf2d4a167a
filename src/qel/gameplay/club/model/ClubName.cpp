/*
 * Decides whether a club's name may be used, by its length, its characters and forbidden words.
 */
#include "qel/gameplay/club/model/ClubName.h"

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/StringChecker.h"
#include "legs/World.h"

namespace qel {

bool isClubName(World& world, std::string_view name) {
  const Value& length = world.config().constant("Club_NameLength");
  const auto letters = static_cast<std::int64_t>(utf8Length(name));
  // Both length limits are allowed. A name that cleanText would change is refused, not corrected.
  return letters >= length.at(0).integer() && letters <= length.at(1).integer() && cleanText(name) == name &&
         !world.get<StringChecker>().isForbiddenName(name);
}

}  // namespace qel
