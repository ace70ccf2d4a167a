/*
 * Splits a quality into tens for the colour text and units for the suffix, so 30 has none.
 */
#include "qel/gameplay/develop/model/hero/QualityName.h"

#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

std::string qualityName(World& world, int quality) {
  const auto colour = world.strings().find("Quality_" + std::to_string(quality / 10));
  if (!colour) return {};
  return quality % 10 ? *colour + " +" + std::to_string(quality % 10) : *colour;
}

}  // namespace qel
