#pragma once

namespace qel {

class World;

/// The factor on the experience from fights of the campaign. It is 1, and grows the further a player is behind the
/// world level, so that late starters catch up.
double worldLevelRate(World& world);

}  // namespace qel
