#pragma once

#include "engine/Picture.h"

namespace qel {

/// The colours of the disc below a point on a campaign map.
enum class DiscTone { Passed, Open, Locked, Boss };
/// The disc below a point. The middle of its upper face lies at kDiscTop of the picture's height.
Picture pointDisc(DiscTone tone);
inline constexpr float kDiscTop = 0.6f;
Picture wayStone(bool walked);
/// Points down at the next fight.
Picture nextArrow();

}  // namespace qel
