/*
 * Shows the price of one more training spot and, once the player agrees, runs the opener's
 * callback before the popup closes.
 */
#include "qel/gameplay/club/view/ClubPracticeSureOpenSlotMediator.h"

#include "qel/utils/Audio.h"

namespace qel {

void ClubPracticeSureOpenSlotMediator::enterWithData(const ClubOpenSlot& data) {
  setRichText("main.text", "Club_Open_Slot_Desc", Value::map({{"num", data.costAmount}}));
  onTap("main.surebtn", [this, sure = data.sureCallBack] {
    get<Audio>().play("Se_Click_Common_1");
    if (sure) sure();
    close();
  });
}

}  // namespace qel
