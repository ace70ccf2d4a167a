/*
 * Plays a one-shot clip with the gained amount and a sound over the middle of a node.
 */
#include "qel/gameplay/bag/view/EnergyGain.h"

#include "engine/Clip.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/base/BaseWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/utils/Audio.h"

namespace qel {

void playEnergyGain(ScreenPart& screen, Node& over, std::int64_t amount) {
  constexpr const char* kName = "pepGain";
  // The fixed name lets a second gain find a clip that is still running and replace it, so that
  // two amounts never lie on top of each other.
  if (Node* running = over.find(kName)) running->remove();
  Clip& clip = over.add(std::make_unique<Clip>("tilishiyong_tilishiyong"), 999);
  clip.setName(kName).setTouchable(false).setPosition(over.size().width / 2, over.size().height / 2);
  clip.slot("num").make<Label>(GameStyle::changeText(amount), Skin::text("number 36 gold outlined"));
  Audio& audio = screen.get<Audio>();
  clip.atFrame(5.0f, [&audio] { audio.play("Se_Alert_Add_Energy"); });
  clip.atEnd([&clip] { clip.remove(); });
  clip.playOnce();
}

}  // namespace qel
