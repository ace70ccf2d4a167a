#pragma once

#include "engine/Skin.h"

namespace qel {

class Node;

/// A place in a ranking, on a copy of "PlaceMedal": the first three have a medal, others a number, and who has none yet
/// a dash.
void showPlace(Node& medal, int place, Surface on = Surface::Night);

}  // namespace qel
