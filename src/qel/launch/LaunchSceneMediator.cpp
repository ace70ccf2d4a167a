#include "qel/launch/LaunchSceneMediator.h"

#include "engine/Place.h"
#include "engine/sound/SoundPlayer.h"
#include "qel/launch/api.h"

namespace qel {

void LaunchSceneMediator::enterScene(const Route& first) {
  if (SoundPlayer* sound = client().sound()) {  // first: what comes too late stays silent
    sound->prepareEffects("touch");
    sound->prepareEffects("paper");
  }
  Place::prepare("court", Place::View::Hero);  // painted while the version service is asked
  dispatch(EVT_ENTER_LAUNCH_SCENE);
  pushView(first.view.empty() ? Route::to(kGameUpdateView) : first);
}

}  // namespace qel
