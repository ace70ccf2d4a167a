/*
 * Connects the potentials to the rest of the client: an entrance among those of a hero, one view
 * and three popups. The entrance's callbacks receive the hero's id when they are called, so one
 * entry serves all heroes. They hold the client by reference, which must therefore outlive them.
 */
#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/HeroPotentialSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/potential/api.h"
#include "qel/gameplay/potential/controller/PotentialAdvice.h"
#include "qel/gameplay/potential/view/HeroInnerAttrMediator.h"
#include "qel/gameplay/potential/view/HeroPotentialBreakPreviewMediator.h"
#include "qel/gameplay/potential/view/HeroPotentialBreakSuccMediator.h"
#include "qel/gameplay/potential/view/HeroPotentialMediator.h"

namespace qel::features {

void potential(Client& client) {
  // hasNew and advice are separate questions: the first asks HeroPotentialSystem for a red point,
  // the second calls potentialAdvice, which can come back empty.
  client.get<HeroEntrances>().add(
      {.id = "potential",
       .order = 30,
       .icon = "creases",
       .name = "HeroPotential_Title",
       .unlock = "Hero_Potential",
       .open = [&client](const std::string& hero) { client.get<HeroSystem>().push(kHeroPotentialView, {hero}); },
       .hasNew = [&client](const std::string& hero) { return client.get<HeroPotentialSystem>().hasRedPoint(hero); },
       .advice = [&client](const std::string& hero) { return potentialAdvice(client, hero); }});
  ViewRegistry& views = client.views();
  // Uses the same unlock name as the entrance above; change both together, or the entrance and the
  // view will open under different conditions.
  views.add<HeroPotentialMediator>(kHeroPotentialView, "asset/ui/HeroPotentialView.csb", {"H002"}).unlock =
      "Hero_Potential";
  views.add<HeroPotentialBreakPreviewMediator>(kHeroPotentialBreakPreviewView,
                                               "asset/ui/HeroPotentialBreakPreviewView.csb", {"H002"});
  // The second value is the index of the potential that was broken through.
  views.add<HeroPotentialBreakSuccMediator>(kHeroPotentialBreakSuccView, "asset/ui/HeroPotentialBreakSuccView.csb",
                                            {"H002", 1});
  views.add<HeroInnerAttrMediator>(kHeroInnerAttrView, "asset/ui/HeroInnerAttrView.csb", {"H002"});
}

}  // namespace qel::features
