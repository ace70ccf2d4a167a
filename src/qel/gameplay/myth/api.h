#pragma once

#include "qel/base/View.h"

namespace qel {

/// The screen with the three maps of the Moth Map, where the player begins a run.
struct OpenMythMap {
  // The player comes back from a run.
  bool isBackEntrance = false;
  FIELDS(isBackEntrance)
};
inline constexpr View<OpenMythMap> kMythMapView{"mythMapView"};

}  // namespace qel
