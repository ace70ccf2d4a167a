#pragma once

#include "engine/Skin.h"

namespace qel {

class Node;

/// Shows a place in a ranking, on a copy of the layout "PlaceMedal": a medal for the first three places, a number for
/// the others, and a dash for 0, which is no place. `on` is the surface behind the medal.
void showPlace(Node& medal, int place, Surface on = Surface::Night);

}  // namespace qel
