#include "engine/Digits.h"

#include <array>

namespace qel {
namespace {

struct DigitLook {
  // A part of the font's name, by which the colours are found.
  std::string_view name;
  std::uint32_t top, bottom, outline;
  // The width of the outline as a share of the size.
  float outlineShare;
  bool slanted;
};

constexpr std::array<DigitLook, 9> kDigitLooks = {{
    // Health lost
    {"diaoxue", 0xFFFFFF, 0xFFEFD8, 0x2A1040, 0.075f, false},
    // A critical hit
    {"baoji", 0xFFF6D6, 0xFFB136, 0x7A1B35, 0.09f, true},
    // Healing
    {"huixue", 0xE6FFD9, 0x6FD67E, 0x123A2A, 0.075f, false},
    // The combo counter
    {"lianji", 0xFFF6D6, 0xFF9F3A, 0x5A1F52, 0.085f, true},
    // All damage of a combo
    {"zongshanghai", 0xFFF6D6, 0xF5694F, 0x5A1F52, 0.085f, true},
    // The damage bonus of a combo
    {"shanghaijiacheng", 0xFFE9F9, 0xE58BFF, 0x36144A, 0.075f, false},
    // The energy that a card costs
    {"nengliang", 0xFFF8EE, 0xFFDC86, 0x5A2A10, 0.075f, false},
    {"minigame", 0xFFFFFF, 0xFFDC86, 0x332D7C, 0.08f, false},
    {"", 0xFFF6D6, 0xFFC24A, 0x4A2410, 0.075f, false},
}};

}  // namespace

TextStyle digitStyle(std::string_view font, float size) {
  const DigitLook* look = kDigitLooks.data();
  // The last look has an empty name, which is part of every font's name.
  while (font.find(look->name) == std::string_view::npos) ++look;
  TextStyle style;
  style.font = Font::Number;
  style.size = size;
  style.gradient = true;
  style.gradientTop = Color::hex(look->top);
  style.gradientBottom = Color::hex(look->bottom);
  style.color = style.gradientBottom;
  style.outline = Color::hex(look->outline);
  style.outlineWidth = size * look->outlineShare;
  style.shadow = Color::hex(0x0D0626, 90);
  style.shadowOffset = {0, -size * 0.05f};
  style.slanted = look->slanted;
  return style;
}

}  // namespace qel
