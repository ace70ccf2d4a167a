/*
 * The button and a tap beside the sheet leave the same way, announcing the exit before closing.
 */
#include "qel/gameplay/club/view/ClubCampRuleMediator.h"

namespace qel {

void ClubCampRuleMediator::enterWithData() { onTap("main.btn_close", &ClubCampRuleMediator::leave); }

void ClubCampRuleMediator::leave() {
  notifyWaiting("exit_club_camp_rule_view");
  close();
}

}  // namespace qel
