/*
 * Draws a set of boxes from the state of a map element and opens them through queued actions. A
 * tap is checked and synchronized, then the panel is built again from the new record. The element
 * is looked up anew through _pos for each use, because it can vanish from the map while the popup
 * is open.
 */
#include "qel/gameplay/myth/view/MythGetRewardBoxMediator.h"

#include <utility>

#include "common/Fields.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/utils/Audio.h"

namespace qel {

void MythGetRewardBoxMediator::enterWithData(const MythChoice& data) {
  _pos = GridPos::of(data.pos);
  if (!element()) return close();
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &MythGetRewardBoxMediator::refreshRewardView);
  setText("main.title", text("MYTH_CHOOESE_BOX_TITLE"));
  refreshRewardView();
  showAfterOpening("main.panel_box");
}

// The record lists the opened boxes, while "boxes" in the effect is their total: 3 entries with a
// total of 3 give true. Call it only while element() isn't null.
bool MythGetRewardBoxMediator::isAllBoxOpened() const {
  return static_cast<std::int64_t>(element()->record()["boxes"].size()) >=
         element()->getStateEffect()["boxes"].integer();
}

void MythGetRewardBoxMediator::refreshRewardView() {
  if (!element()) return;
  const Value& effect = element()->getStateEffect();
  const Value& boxes = element()->record()["boxes"];
  const std::int64_t price = effect["cost"]["amount"].integer();
  setText("main.desc", text(effect["title"].view()));
  Node& panel = child("main.panel_box");
  // This method runs again after each synchronization, so the old boxes must go first or they
  // would pile up.
  panel.removeChildren();
  for (int place = 1; place <= effect["boxes"].integer(); ++place) {
    Node& box = panel.add(child("box").clone());
    // Boxes are keyed by their place as text, from "1" on. A map under that key marks an opened
    // box and holds its rewards.
    const Value& opened = boxes[std::to_string(place)];
    box.child<Sprite>("picture").setPicture(Pictures::icon("gift", 120));
    box.child("picture").setGray(opened.isMap()).setOpacity(opened.isMap() ? 120 : 255);
    box.child("cost").setVisible(!opened.isMap() && price > 0);
    CostWidget::show(client(), box.child("cost"), {.id = std::string(CurrencyIdKind::kDiamond), .amount = price});
    get<IconFactory>().fill(box.child("rewards"), readFields<Rewards>(opened["rewards"]), {.size = 64});
    onTap(box, [this, place] { onTouchItem(place); });
  }
  // Further synchronizations come back here while the popup waits to close. The flag makes sure
  // that the clearing action and the timer start just once; it is set only when all boxes are
  // open.
  if (!isAllBoxOpened() || std::exchange(_closing, true)) return;
  // The boxes leave the map at once, because the player may close the popup before its time is over.
  _system.actions().add(ActionType::kClearElmType, _pos);
  _system.actions().syncActions();
  after(2.4f, [this] {
    showTip(text("MYTH_ALLBOX_OPENED_TIP"));
    close();
  });
}

void MythGetRewardBoxMediator::onTouchItem(int place) {
  // The boxes have already left the map.
  if (_closing) return showTip(text("MYTH_BOX_CANT_OPEN_TIP"));
  // The next box has to wait, because its price is paid from what this one leaves.
  if (_system.actions().busy()) return;
  // The boxes were emptied on another device.
  if (!element()) return close();
  if (element()->record()["boxes"].has(std::to_string(place))) return showTip(text("MYTH_BOX_CANT_OPEN_TIP"));
  if (world().get<Bag>().count(CurrencyIdKind::kDiamond) < element()->getStateEffect()["cost"]["amount"].integer())
    return askForDiamonds();
  _system.actions().add(ActionType::kTakeBoxType, _pos, Value::map({{"index", place}}));
  _system.actions().syncActions(bind([this](const Value&) {
    refreshRewardView();
    get<Audio>().play("se_ty_box");
  }));
}

}  // namespace qel
