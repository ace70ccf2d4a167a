#pragma once

#include <string>

#include "qel/base/View.h"

/// Rehearsals for other features: lessons that teach how to fight, with heroes that are lent.
///
///   push(kStagePracticeView, {.pointId = "PM01P02"});
namespace qel {

struct OpenPractice {
  // By default the one where the player goes on.
  std::string pointId;
  FIELDS(pointId)
};
inline constexpr View<OpenPractice> kStagePracticeView{"StagePracticeView"};
/// The words of a lesson, to read again.
inline constexpr Popup<OpenPractice> kStagePracticeHelpTipView{"StagePracticeHelpTipView"};

/// The player reads no more.
inline constexpr Event<> EVT_STAGEPRACTICE_CLOSEGUIDETIP{"EVT_STAGEPRACTICE_CLOSEGUIDETIP"};

}  // namespace qel
