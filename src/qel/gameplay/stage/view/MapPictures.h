#pragma once

#include "engine/Picture.h"

namespace qel {

/// The colours of the disc below a point on a campaign map.
enum class DiscTone { Passed, Open, Locked, Boss };
/// The disc below a point. The middle of its upper face lies at kDiscTop of the picture's height.
Picture pointDisc(DiscTone tone);
inline constexpr float kDiscTop = 0.6f;
/// A stepping stone between two points; `walked` if the player has won the point before it.
Picture wayStone(bool walked);
/// An arrow that points down, for the next fight.
Picture nextArrow();

}  // namespace qel
