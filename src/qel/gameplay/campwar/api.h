#pragma once

#include "qel/base/View.h"

namespace qel {

inline constexpr View<> kCampWarSingleMainView{"campWarSingleMainView"};

}  // namespace qel
