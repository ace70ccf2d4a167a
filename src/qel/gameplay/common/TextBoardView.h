#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// A longer text on a board, such as the rules of a mode; it scrolls:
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
