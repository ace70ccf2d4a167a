#include "legs/World.h"
#include "qel/gameplay/myth/model/MythDpSkills.h"

namespace qel {

/// Creates MythDpSkills, so that skills from achievements take effect.
void mythEffects(World& world) { world.get<MythDpSkills>(); }

}  // namespace qel
