#pragma once

namespace qel {

class World;

/// The factor for the experience from fights of the campaign. It is 1, or more for players whose level is below the
/// world level, so that they catch up.
double worldLevelRate(World& world);

}  // namespace qel
