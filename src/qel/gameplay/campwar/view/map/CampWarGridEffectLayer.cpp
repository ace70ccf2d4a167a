#include "qel/gameplay/campwar/view/map/CampWarGridEffectLayer.h"

#include <memory>

#include "engine/Clip.h"

namespace qel {

void CampWarGridEffectLayer::play(int place, const char* clip) {
  Clip& paper = view().make<Clip>(clip);
  paper.setScale(context.viewScale).setPosition(context.pixelOf(place)).setTouchable(false);
  paper.playOnce();
  paper.atEnd([&paper] { paper.remove(); });
}

}  // namespace qel
