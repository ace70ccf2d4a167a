#include "qel/launch/LaunchSceneMediator.h"

#include "qel/launch/api.h"

namespace qel {

void LaunchSceneMediator::enterScene(const Route& first) {
  dispatch(EVT_ENTER_LAUNCH_SCENE);
  pushView(first.view.empty() ? Route::to(kLoginView) : first);
}

}  // namespace qel
