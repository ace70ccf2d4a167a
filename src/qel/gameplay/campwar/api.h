#pragma once

#include "qel/base/View.h"

namespace qel {

inline constexpr View<> kCampWarSingleMainView{"campWarSingleMainView"};
inline constexpr View<> kCampWarTechPersonView{"campWarTechPersonView"};

}  // namespace qel
