/*
 * Builds a name from random entries of the name tables: a pattern picks the tables, one entry is
 * drawn from each, and the pieces are joined without a space. A name that is too long is drawn
 * again, and after the last try it is cut to fit.
 */
#include "qel/gameplay/setting/model/RandomName.h"

#include <initializer_list>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

namespace {

constexpr int kMostTries = 20;

std::string part(World& world, const char* table) {
  const auto& ids = world.config().getKeysOfTable(table);
  if (ids.empty()) return {};
  // The draw counts from 1, so with 5 ids a draw of 5 becomes index 4.
  const auto drawn = static_cast<std::size_t>(world.random().random(static_cast<int>(ids.size())) - 1);
  return world.config().getDataByNameIdAndKey(table, ids[drawn], table).text();
}

std::string joined(World& world, std::initializer_list<const char*> tables) {
  std::string name;
  for (const char* table : tables) name += part(world, table);
  return name;
}

std::string drawn(World& world, int pattern) {
  switch (pattern) {
    case 1:
      return joined(world, {"NameFirst", "NameMiddle", "NameLast"});
    case 2:
      return joined(world, {"NameFirst", "NameMiddle"});
    case 3:
      return joined(world, {"NameMiddle", "NameLast"});
    default:
      return joined(world, {"NameFirst", "NameLast"});
  }
}

}  // namespace

std::string randomName(World& world, bool plain) {
  const auto longest = static_cast<std::size_t>(world.config().constant("Player_NameLength").at(1).integer());
  std::string name;
  for (int i = 0; i < kMostTries; ++i) {
    // Pattern 4 lands in the default case: first and last part.
    name = drawn(world, plain ? 4 : world.random().random(4));
    if (utf8Length(name) <= longest) return name;
  }
  return std::string(utf8Part(name, 0, longest));
}

}  // namespace qel
