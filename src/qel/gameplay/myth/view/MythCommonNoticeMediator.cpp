/*
 * Fills a popup with a title, a rich text and two buttons, and runs the callback of the one that
 * was tapped before it closes.
 */
#include "qel/gameplay/myth/view/MythCommonNoticeMediator.h"

#include "qel/base/Events.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

void MythCommonNoticeMediator::enterWithData(const MythNotice& data) {
  _data = data;
  setText("main.title", data.title);
  setRichText("main.words.showStr", data.showStr);
  setText("main.buttons.sure_btn", data.surBtnName);
  setText("main.buttons.cancel_btn", data.cancelBtnName);
  child("main.btn_close").setVisible(!data.bHideClose);
  const auto cancel = [this](bool tell) {
    if (tell && _data.cancelBtnCallback) _data.cancelBtnCallback();
    close();
  };
  // With bBackBtnClose the close button just closes; without it, it counts as the cancel answer.
  onTap("main.btn_close", [this, cancel] { cancel(!_data.bBackBtnClose); });
  onTap("main.buttons.cancel_btn", [cancel] { cancel(true); });
  onTap("main.buttons.sure_btn", [this] {
    // Read before the callback runs, because a refresh() during it may clear bKeep, and the popup
    // would then close on this very tap.
    const bool stays = _data.bKeep;
    if (const auto sure = _data.sureBtnCallback) sure();
    if (!stays) close();
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &MythCommonNoticeMediator::refresh);
}

void MythCommonNoticeMediator::onBack() {
  if (!_data.bHideClose) child("main.btn_close").tap();
}

/// With bKeep, the popup stays until the player can pay for the next revive.
void MythCommonNoticeMediator::refresh() {
  if (!_data.bKeep) return;
  const std::int64_t price = _system.getMythGame().getCurReviveCost();
  const bool enough = world().get<Bag>().count(CurrencyIdKind::kDiamond) >= price;
  setRichText("main.words.showStr", enough ? "Myth_REVIVE_TIP" : "Myth_CONT_REVIVE_TIP",
              Value::map({{"count", price}}));
  // With a price of 30 and 50 diamonds this clears bKeep, so the next tap on the sure button also
  // closes the popup.
  _data.bKeep = !enough;
}

}  // namespace qel
