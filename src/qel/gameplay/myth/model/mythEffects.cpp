#include "legs/World.h"
#include "qel/gameplay/myth/model/MythDpSkills.h"

namespace qel {

/// What finds have taught the company.
void mythEffects(World& world) { world.get<MythDpSkills>(); }

}  // namespace qel
