#pragma once

#include "engine/Geometry.h"

namespace qel {

class Node;

/// How papers move. Those that come onto a screen end where their layout wants them; adjust it first when texts have
/// just changed, or they aim at their old place.
namespace Movements {

/// Drops on its threads and swings to rest.
void dropIn(Node& node, float delay = 0);
/// Slides to its place from so far away.
void slideIn(Node& node, Vec2 from, float delay = 0);
/// The papers on a page rise to their places, one after another, or slide there from elsewhere.
void riseInTurn(Node& page, Vec2 from = {0, -100});
/// Swells and settles: it has just become better.
void pop(Node& node);

}  // namespace Movements
}  // namespace qel
