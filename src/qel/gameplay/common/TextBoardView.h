#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// Opens a popup with a longer text that scrolls, such as the rules of a mode:
///
///   popup(kStageElementBoardView, {text("Adventure_Title"), "Adventure_Help"});
struct TextBoard {
  std::string title;
  // A text key
  std::string text;
  FIELDS(title, text)
};
inline constexpr Popup<TextBoard> kStageElementBoardView{"stageElementBoardView"};

}  // namespace qel
