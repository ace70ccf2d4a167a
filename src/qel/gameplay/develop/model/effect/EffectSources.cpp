/*
 * Expands the list in sources.inc twice, first to declare each make function and then to call it
 * with the world.
 */
#include "qel/gameplay/develop/model/effect/EffectSources.h"

namespace qel {

#define EFFECTS(make) void make(World&);
#include "qel/gameplay/develop/model/effect/sources.inc"
#undef EFFECTS

void makeEffectSources(World& world) {
#define EFFECTS(make) make(world);
#include "qel/gameplay/develop/model/effect/sources.inc"
#undef EFFECTS
}

}  // namespace qel
