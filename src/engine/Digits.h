#pragma once

#include <string_view>

#include "engine/TextStyle.h"

namespace qel {

/// The rules ask for fonts of painted digits by name ("asset/font/zd_diaoxue.fnt"). Ours are the number font in a dress
/// of its own: white for harm, warm for a critical hit, green for healing, gold for whatever is counted or won.
TextStyle digitStyle(std::string_view font, float size = 40);

}  // namespace qel
