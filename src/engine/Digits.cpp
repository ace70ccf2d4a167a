#include "engine/Digits.h"

#include <array>

namespace qel {
namespace {

struct Dress {
  std::string_view name;  // a part of the font's
  std::uint32_t top, bottom, outline;
  float outlineShare;  // of the size
  bool slanted;
};

constexpr std::array<Dress, 9> kDresses = {{
    {"diaoxue", 0xFFFFFF, 0xFFEFD8, 0x2A1040, 0.075f, false},           // health lost
    {"baoji", 0xFFF6D6, 0xFFB136, 0x7A1B35, 0.09f, true},               // a critical hit
    {"huixue", 0xE6FFD9, 0x6FD67E, 0x123A2A, 0.075f, false},            // healing
    {"lianji", 0xFFF6D6, 0xFF9F3A, 0x5A1F52, 0.085f, true},             // the combo counter
    {"zongshanghai", 0xFFF6D6, 0xF5694F, 0x5A1F52, 0.085f, true},       // all harm of a combo
    {"shanghaijiacheng", 0xFFE9F9, 0xE58BFF, 0x36144A, 0.075f, false},  // what it adds
    {"nengliang", 0xFFF8EE, 0xFFDC86, 0x5A2A10, 0.075f, false},         // the cost of a card
    {"minigame", 0xFFFFFF, 0xFFDC86, 0x332D7C, 0.08f, false},
    {"", 0xFFF6D6, 0xFFC24A, 0x4A2410, 0.075f, false},
}};

}  // namespace

TextStyle digitStyle(std::string_view font, float size) {
  const Dress* dress = kDresses.data();
  while (font.find(dress->name) == std::string_view::npos) ++dress;  // the last one takes all
  TextStyle style;
  style.font = Font::Number;
  style.size = size;
  style.gradient = true;
  style.gradientTop = Color::hex(dress->top);
  style.gradientBottom = Color::hex(dress->bottom);
  style.color = style.gradientBottom;
  style.outline = Color::hex(dress->outline);
  style.outlineWidth = size * dress->outlineShare;
  style.shadow = Color::hex(0x0D0626, 90);
  style.shadowOffset = {0, -size * 0.05f};
  style.slanted = dress->slanted;
  return style;
}

}  // namespace qel
