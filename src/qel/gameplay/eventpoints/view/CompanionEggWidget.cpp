/*
 * Counts taps on the egg and asks the server to hatch it. The constructor and the refresh event
 * both redraw through refresh(), which chooses the picture from the finished flag first and the
 * tap count second. The count lives in the widget, so a new widget starts with a whole egg.
 */
#include "qel/gameplay/eventpoints/view/CompanionEggWidget.h"

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/eventpoints/controller/EventPointsSystem.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

CompanionEggWidget::CompanionEggWidget(Client& client, Node& view) : BaseWidget(client, view), _egg(client.world()) {
  onTap(view, [this] { onClickEgg(); });
  mapEvent(EVT_YOLANTU_REFRESH, &CompanionEggWidget::refresh);
  refresh();
}

void CompanionEggWidget::refresh() {
  constexpr int kTapsToCrack = 2;
  const char* picture = _egg.isFinished() ? "find_chick" : _taps < kTapsToCrack ? "find_egg" : "find_egg_cracked";
  view().as<Sprite>().setPicture(Pictures::icon(picture, view().size().height));
}

void CompanionEggWidget::onClickEgg() {
  constexpr int kTapsToHatch = 4;
  Movements::pop(view());
  if (_egg.isFinished()) return showTip(text("EP_Chick"));
  get<Audio>().play("Se_Click_Pickup_Stone");
  // Taps 1 to 3 only redraw, cracked from tap 2 on. Tap 4 sends the request, and so does each
  // later tap until the egg is finished.
  if (++_taps >= kTapsToHatch)
    get<EventPointsSystem>().requestTriggerEventEgg(std::string(EggTypes::kKessaro));
  else
    refresh();
}

}  // namespace qel
