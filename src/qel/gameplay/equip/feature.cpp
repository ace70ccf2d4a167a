/*
 * Makes the equipment feature known to the client: an entrance among those of the hero, and a
 * mediator with its layout for each page and popup. The entrance's lambdas hold the client by
 * reference, so the client must outlive them, and they look up EquipSystem only when they are
 * called. The entrance and the main view share one unlock key.
 */
#include <algorithm>

#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/equip/api.h"
#include "qel/gameplay/equip/controller/EquipAdvice.h"
#include "qel/gameplay/equip/view/ActiveSuperSkillMediator.h"
#include "qel/gameplay/equip/view/EquipEvolveMediator.h"
#include "qel/gameplay/equip/view/EquipEvolveSuccMediator.h"
#include "qel/gameplay/equip/view/EquipGrowthMediator.h"
#include "qel/gameplay/equip/view/EquipMediator.h"
#include "qel/gameplay/equip/view/EquipRefineAttrTipMediator.h"
#include "qel/gameplay/equip/view/EquipRefineLimitUpTipMediator.h"
#include "qel/gameplay/equip/view/EquipRefineMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel::features {

void equip(Client& client) {
  ViewRegistry& views = client.views();
  client.get<HeroEntrances>().add(
      {.id = "equip",
       .order = 10,
       .icon = "wardrobe",
       .name = "Equip_Title",
       .unlock = "Hero_Equip",
       .open = [&client](const std::string& hero) { client.get<EquipSystem>().push(kEquipView, {.id = hero}); },
       .hasNew = [&client](const std::string& hero) { return client.get<EquipSystem>().hasRedPoint(hero); },
       .advice = [&client](const std::string& hero) { return equipAdvice(client, hero); }});
  views.add<EquipMediator>(kEquipView, "asset/ui/EquipView.csb", {.id = "H002"}).unlock = "Hero_Equip";
  // The pages for levels and stars share a mediator and a layout. The mediator tells them apart by
  // the stars flag in its page data.
  views.add<EquipGrowthMediator>(kEquipLevelPage, "asset/ui/EquipGrowthPage.csb");
  views.add<EquipGrowthMediator>(kEquipStarPage, "asset/ui/EquipGrowthPage.csb");
  views.add<EquipRefineMediator>(kEquipRefinePage, "asset/ui/EquipRefinePage.csb");
  views.add<EquipEvolveMediator>(kEquipEvolvePage, "asset/ui/EquipEvolvePage.csb");
  // The values in braces follow the order of the popup's data: hero, piece and the relation's
  // level here; hero, slot, skill before, skill after and whether it is active for the skill popup
  // below.
  views.add<EquipEvolveSuccMediator>(kEquipUpEvolveSuccView, "asset/ui/EquipUpEvolveSuccView.csb",
                                     {"H002", "H002_E1", 1});
  views.add<ActiveSuperSkillMediator>(kActiveSuperSkillTipView, "asset/ui/ActiveSuperSkillTipView.csb",
                                      {"H002", "Skill3", "SK_H002_A4", "SK_H002_A4_Awaken", true});
  views.add<EquipRefineLimitUpTipMediator>(kEquipRefineLimitUpTipView, "asset/ui/EquipRefineLimitUpTipView.csb",
                                           {"H002", "H002_E1"});
  views.add<EquipRefineAttrTipMediator>(kEquipRefineAttrTipView, "asset/ui/EquipRefineAttrTipView.csb",
                                        {"H002", "H002_E1"});
}

}  // namespace qel::features
