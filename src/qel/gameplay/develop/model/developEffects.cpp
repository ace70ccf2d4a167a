#include "legs/World.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/gameplay/develop/model/signet/SignetList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"

namespace qel {

/// The models whose skill effects reach all heroes.
void developEffects(World& world) {
  // The returned models are dropped, so these calls matter only for what asking the world for each
  // of the five does; nothing is computed from them here.
  world.get<HeroSoulBag>();
  world.get<HeroList>();
  world.get<SignetList>();
  world.get<SectList>();
  world.get<HeritageHallList>();
}

}  // namespace qel
