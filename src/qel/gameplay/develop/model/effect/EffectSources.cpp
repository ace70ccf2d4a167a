#include "qel/gameplay/develop/model/effect/EffectSources.h"

#include "legs/World.h"
#include "qel/gameplay/artifact/model/ArtifactList.h"
#include "qel/gameplay/collection/model/Collection.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/gameplay/develop/model/signet/SignetList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/eventpoints/model/EventPointManager.h"
#include "qel/gameplay/myth/model/MythDpSkills.h"

namespace qel {

void makeEffectSources(World& world) {
  world.get<HeroSoulBag>();
  world.get<HeroList>();
  world.get<SignetList>();
  world.get<SectList>();
  world.get<HeritageHallList>();
  world.get<ArtifactList>();
  world.get<Collection>();
  world.get<EventPointManager>();
  world.get<MythDpSkills>();
}

}  // namespace qel
