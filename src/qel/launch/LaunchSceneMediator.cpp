#include "qel/launch/LaunchSceneMediator.h"

#include "engine/Place.h"
#include "qel/launch/api.h"

namespace qel {

void LaunchSceneMediator::enterScene(const Route& first) {
  Place::prepare("court", Place::View::Hero);  // painted while the version service is asked
  dispatch(EVT_ENTER_LAUNCH_SCENE);
  pushView(first.view.empty() ? Route::to(kGameUpdateView) : first);
}

}  // namespace qel
