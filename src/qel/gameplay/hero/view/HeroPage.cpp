/*
 * Connects a page with the screen that hosts it, and looks up the hero on each call, so no pointer
 * is kept that could go stale.
 */
#include "qel/gameplay/hero/view/HeroPage.h"

#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/HeroSystem.h"

namespace qel {

HeroPageHost& HeroPage::screen() const { return dynamic_cast<HeroPageHost&>(*host()); }
Hero* HeroPage::hero() const { return get<HeroSystem>().getHeroById(heroId()); }

// Meant for answers that come late: all conditions are read at the time of the call, and any open
// popup counts as covering the page.
bool HeroPage::isWatched(const std::string& watched) const {
  QelSceneMediator& scene = client().scene();
  return heroId() == watched && view().shown() && scene.topView() == host() && scene.popups().getViewCount() == 0;
}

}  // namespace qel
