#pragma once

#include "qel/base/View.h"

namespace qel {

/// The three sheets of the Moth Map, from which a run sets out.
struct OpenMythMap {
  // From a run
  bool isBackEntrance = false;
  FIELDS(isBackEntrance)
};
inline constexpr View<OpenMythMap> kMythMapView{"mythMapView"};

}  // namespace qel
