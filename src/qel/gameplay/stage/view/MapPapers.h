#pragma once

#include "engine/Picture.h"

namespace qel {

/// The papers that lie on a chapter map.
enum class DiscTone { Passed, Open, Locked, Boss };
/// What a point stands on. The middle of its top lies at kDiscTop of the picture's size.
Picture pointDisc(DiscTone tone);
inline constexpr float kDiscTop = 0.6f;
Picture wayStone(bool walked);
/// Points down at the next fight.
Picture nextArrow();

}  // namespace qel
