/*
 * Leads from the announcement to the bag: a tap closes this popup and opens the other.
 */
#include "qel/gameplay/luckybag/view/LuckBagTipMediator.h"

#include "qel/gameplay/luckybag/api.h"

namespace qel {

void LuckBagTipMediator::enterWithData() {
  onTap("main.btn_look", [this] {
    close();
    popup(kLuckyBagView);
  });
}

}  // namespace qel
