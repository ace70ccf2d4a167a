#include "qel/gameplay/campwar/view/CampWarSceneMediator.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/base/LoadingView.h"
#include "qel/gameplay/campwar/api.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/gameplay/home/api.h"

namespace qel {

void CampWarSceneMediator::enterScene(const Route& first) {
  const Route shown = first.view.empty() ? Route::to(kCampWarSingleMainView) : first;
  _hallWasSeen = shown.view == kCampWarSingleMainView.name;
  const std::string screen = randomLoadingView();
  const double millis = world().config().getDataByNameIdAndKey("Loading", screen, "WaitingTime").number();
  switchView(Route::to(
      kLoadingView,
      {.onCompleted = [this, shown] { switchView(shown); }, .minLoadingDuration = millis / 1000, .screen = screen}));
}

std::string CampWarSceneMediator::randomLoadingView() const {
  const bool camps =
      get<CampWarSystem>().getCurrentCampWarGame().getCampWarGameModeType() == CampWarGameModeType::kCampMode;
  const Value& list = world().config().constant(camps ? "GB_LoadingConfig" : "GBC_LoadingConfig");
  if (list.empty()) return {};
  return list.at(static_cast<std::size_t>(world().random().random(1, static_cast<int>(list.size())) - 1)).text();
}

/// Behind every other view lies the hall.
void CampWarSceneMediator::onEmpty() {
  if (_hallWasSeen) return client().switchScene("mainScene", Route::to(kHomeView));
  _hallWasSeen = true;
  pushView(Route::to(kCampWarSingleMainView));
}

}  // namespace qel
