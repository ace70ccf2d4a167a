#pragma once

#include <string_view>

#include "engine/TextStyle.h"

namespace qel {

/// The text style that stands for a font of painted digits, which rules and tables name by its file
/// ("asset/font/zd_diaoxue.fnt"). All use the number font, each in colours of its own: white for damage, warm for a
/// critical hit, green for healing, gold for whatever is counted or won.
TextStyle digitStyle(std::string_view font, float size = 40);

}  // namespace qel
