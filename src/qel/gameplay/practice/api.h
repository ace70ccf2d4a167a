#pragma once

#include <string>

#include "qel/base/View.h"

/// The practice for other features: lessons that teach how to fight, with heroes that are lent to the player.
///
///   push(kStagePracticeView, {.pointId = "PM01P02"});
namespace qel {

/// Opens the practice screen.
struct OpenPractice {
  // The id of a lesson; "" for the one where the player goes on.
  std::string pointId;
  FIELDS(pointId)
};
inline constexpr View<OpenPractice> kStagePracticeView{"StagePracticeView"};
/// The popup with the explanations of a lesson.
inline constexpr Popup<OpenPractice> kStagePracticeHelpTipView{"StagePracticeHelpTipView"};

/// Asks the popup with the explanations of a lesson to close.
inline constexpr Event<> EVT_STAGEPRACTICE_CLOSEGUIDETIP{"EVT_STAGEPRACTICE_CLOSEGUIDETIP"};

}  // namespace qel
