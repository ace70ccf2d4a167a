/*
 * Compares the sects of the player's heroes with a remembered set whenever the home view is shown.
 * The set is filled at login, renewed by the sect list, and extended as sects are looked at for an
 * announcement. All new open sects share one popup.
 */
#include "qel/gameplay/hero/controller/SectNews.h"

#include <algorithm>

#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/SectSystem.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/sect/SectGrowth.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/sect/api.h"
#include "qel/launch/api.h"

namespace qel {

SectNews::SectNews(Client& client) : Actor(client) {
  mapEvent(EVT_ENTER_GAME, [this](const auto&) { _known = sectsOfHeroes(); });
  mapEvent(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
    // The list of sects has shown which ones are open.
    if (shown.view == kSectListView.name) _known = sectsOfHeroes();
    if (shown.view == kHomeView.name) announce();
  });
}

std::set<std::string> SectNews::sectsOfHeroes() const {
  std::set<std::string> sects;
  for (const auto& sect : get<SectSystem>().getSectListOj().getSects()) {
    const auto& members = sect->config["HeroList"].items();
    const auto owned = [&](const Value& member) { return get<HeroSystem>().hasHero(member["HeroId"].view()); };
    if (std::ranges::any_of(members, owned)) sects.insert(sect->id);
  }
  return sects;
}

void SectNews::announce() {
  // The player can't go to the sects yet.
  if (!_known || !SystemKeeper(world()).isUnlock("Sect")) {
    // Sects gained while the function is locked become known silently, so unlocking it doesn't
    // announce them all at once.
    _known = sectsOfHeroes();
    return;
  }
  // Another popup is open. The sects can wait until the home screen comes again.
  if (client().scene().popups().getViewCount() > 0) return;
  NewSect news;
  for (const std::string& sect : sectsOfHeroes()) {
    // The insertion comes first on purpose of the rule: a sect that is still closed becomes known
    // too, and isn't announced when it opens later.
    if (!_known->insert(sect).second || !SectGrowth(world()).isOpen(*get<SectSystem>().getSectById(sect))) continue;
    if (news.sectId.empty())
      news.sectId = sect;
    else
      news.others.push_back(sect);
  }
  // Two new sects A and B make one popup, with A as `sectId` and B in `others`.
  if (!news.sectId.empty()) popup(kSectNewSectGetView, news);
}

}  // namespace qel
