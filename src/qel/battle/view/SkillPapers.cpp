/*
 * Turns the name of a hit effect into the colour and shape of its flying papers, by a fixed table
 * that is built on the first call.
 */
#include "qel/battle/view/SkillPapers.h"

#include <map>
#include <string>

#include "engine/Pictures.h"

namespace qel {

SkillPapers papersOf(std::string_view effect) {
  static const std::map<std::string_view, std::uint32_t> kColors{
      {"foam", 0xD8FFF4},      {"notes", 0xFFB0C8}, {"clubs", 0xFF7A6A},   {"sparkle", 0xFFD6F0},
      {"feathers", 0xF4F8FF},  {"dust", 0xC9B49A},  {"crumbs", 0xE9B36A},  {"fizz", 0xFFA44A},
      {"cards", 0xBFD4FF},     {"water", 0x7FC4FF}, {"pins", 0xE6E0F0},    {"gloves", 0xC9A8FA},
      {"splinters", 0x9CCB7A}, {"ember", 0xFF7A3A}, {"parcels", 0xD9A066}, {"sparks", 0xFFF07A},
      {"coins", 0xFFC24A},     {"violet", 0xB978F5}};
  const auto found = kColors.find(effect);
  if (found == kColors.end()) return plainPapers(Color::hex(0xFFE0B0));
  // Just names from the table get here: "foam" asks for the icon "scrap_foam", so a new row needs
  // a picture named to match.
  return {Color::hex(found->second), Pictures::icon("scrap_" + std::string(effect), 26)};
}

}  // namespace qel
