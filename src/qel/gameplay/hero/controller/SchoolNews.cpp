/*
 * Remembers the open schools at login and compares them again whenever the home view is shown. A
 * school that is missing from the remembered set gets a popup.
 */
#include "qel/gameplay/hero/controller/SchoolNews.h"

#include <algorithm>

#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/sect/SectGrowth.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/launch/api.h"

namespace qel {

SchoolNews::SchoolNews(Client& client) : Actor(client) {
  mapEvent(EVT_ENTER_GAME, [this](const auto&) { _known = openSchools(); });
  mapEvent(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
    if (shown.view == kHomeView.name) tellNext();
  });
}

std::set<std::string> SchoolNews::openSchools() const {
  std::set<std::string> open;
  for (const auto& school : get<SectSystem>().getSectListOj().getSects()) {
    const auto& pupils = school->config["HeroList"].items();
    const auto owned = [&](const Value& pupil) { return get<HeroSystem>().hasHero(pupil["HeroId"].view()); };
    // Both conditions are needed, so a school can also become news when the first of its heroes
    // joins.
    if (SectGrowth(world()).isOpen(*school) && std::any_of(pupils.begin(), pupils.end(), owned))
      open.insert(school->id);
  }
  return open;
}

void SchoolNews::tellNext() {
  if (client().scene().popups().getViewCount() > 0) return;  // something more important is told first
  // Only the school that is told enters `_known`. With two new ones, the second waits for the next
  // time the home view is shown.
  for (const std::string& school : openSchools())
    if (_known.insert(school).second) return popup(kSectNewSectGetView, {school});
}

}  // namespace qel
