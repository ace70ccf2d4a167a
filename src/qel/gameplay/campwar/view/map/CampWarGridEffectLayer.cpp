/*
 * Plays a clip once over a seat, at the scale of the seats' nodes, and removes it at its end.
 */
#include "qel/gameplay/campwar/view/map/CampWarGridEffectLayer.h"

#include <memory>

#include "engine/Clip.h"

namespace qel {

void CampWarGridEffectLayer::play(int place, const char* clip) {
  Clip& effect = view().make<Clip>(clip);
  effect.setScale(context.viewScale).setPosition(context.pixelOf(place)).setTouchable(false);
  effect.playOnce();
  effect.atEnd([&effect] { effect.remove(); });
}

}  // namespace qel
