#pragma once

namespace qel {

class World;

/// Who began later than the others learns faster: the further a player is behind the level of the world, the more
/// experience a fight of the campaign brings. 1 for those who keep pace.
double worldLevelRate(World& world);

}  // namespace qel
