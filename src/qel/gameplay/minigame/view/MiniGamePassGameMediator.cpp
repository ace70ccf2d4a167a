/*
 * Plays a victory sound and a clip in the middle of the popup; when the clip ends, the popup
 * closes.
 */
#include "qel/gameplay/minigame/view/MiniGamePassGameMediator.h"

#include "engine/Clip.h"
#include "qel/utils/Audio.h"

namespace qel {

void MiniGamePassGameMediator::enterWithData() {
  get<Audio>().play("Se_Alert_Victory");
  Node& main = child("main");
  Clip& clip = main.make<Clip>("zongdh_tongguantexiao");
  clip.setPosition(main.size().width / 2, main.size().height / 2);
  clip.atEnd(bind([this] { close(); }));
  clip.playOnce();
}

}  // namespace qel
