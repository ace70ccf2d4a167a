#include "qel/gameplay/campwar/view/CampWarSceneMediator.h"

#include <utility>
#include <vector>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/base/Breadcrumbs.h"
#include "qel/base/LoadingView.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/campwar/api.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/gameplay/home/api.h"

namespace qel {

void CampWarSceneMediator::enterScene(const Route& first) {
  const Route shown = first.view.empty() ? Route::to(kCampWarSingleMainView) : first;
  _hallWasSeen = shown.view == kCampWarSingleMainView.name;
  const Value& asked = first.payload.link();
  // Code passes the payload as typed values, a link as text.
  const Value &skips = asked["skipLoading"], &screens = asked["loadingList"];
  if (skips.boolean() || skips.view() == "true") return switchView(shown);
  const std::string screen = !asked.has("loadingList") ? randomLoadingView()
                             : screens.isList()        ? randomLoadingScreen(world(), screens)
                                                       : screens.text();
  _first = shown;
  // A duel may have led the player on meanwhile. Then `shown` waits until he comes back.
  switchView(Route::to(kLoadingView, {.onCompleted = [this] { popView(*getViewAtIndex(1)); },
                                      .minLoadingDuration = loadingSeconds(world(), screen),
                                      .screen = screen}));
}

std::string CampWarSceneMediator::randomLoadingView() const {
  const bool camps =
      get<CampWarSystem>().getCurrentCampWarGame().getCampWarGameModeType() == CampWarGameModeType::kCampMode;
  return randomLoadingScreen(world(), world().config().constant(camps ? "GB_LoadingConfig" : "GBC_LoadingConfig"));
}

/// Leaving a view that a link has opened leads to the hall, and leaving the hall leads home.
void CampWarSceneMediator::onEmpty() {
  if (!_first.view.empty()) return pushView(std::exchange(_first, {}));
  if (_hallWasSeen) return client().switchScene("mainScene", Route::to(kHomeView));
  _hallWasSeen = true;
  pushView(Route::to(kCampWarSingleMainView));
}

/// The way back from a fight that began here leads through the screens above the hall, and then through the hall.
void CampWarSceneMediator::onRemove() {
  std::vector<Route> screens{Route::to(kCampWarSingleMainView)};
  for (std::size_t i = 1; const QelAreaViewMediator* screen = getViewAtIndex(i); ++i)
    if (screen->getViewName() != kLoadingView.name && screen->getViewName() != kCampWarSingleMainView.name)
      screens.push_back(routeTo(*screen));
  if (getViewStackSize() > 0) get<Breadcrumbs>().addScreens(std::move(screens));
  QelSceneMediator::onRemove();
}

}  // namespace qel
