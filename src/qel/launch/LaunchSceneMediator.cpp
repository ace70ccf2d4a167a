#include "qel/launch/LaunchSceneMediator.h"

#include "engine/Backdrop.h"
#include "engine/sound/SoundPlayer.h"
#include "qel/launch/api.h"

namespace qel {

void LaunchSceneMediator::enterScene(const Route& first) {
  // Before anything else, because a sound that isn't ready in time stays silent.
  if (SoundPlayer* sound = client().sound())
    for (const char* level : {"touch", "paper", "type"}) sound->prepareEffects(level);
  // The background of the first screens, painted while the version service is asked.
  Backdrop::prepare(client().stage(), "court", Backdrop::View::Hero);
  dispatch(EVT_ENTER_LAUNCH_SCENE);
  pushView(first.view.empty() ? Route::to(kGameUpdateView) : first);
}

}  // namespace qel
