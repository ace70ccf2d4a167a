/*
 * Explains the members' double reward, with its picture if there is one, and on confirmation
 * closes before the membership screen or the tip about its unlock appears.
 */
#include "qel/gameplay/monthsign/view/MonthSignInRecTipsMediator.h"

#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void MonthSignInRecTipsMediator::enterWithData(const Reward& twice) {
  setText("main.words", text("Charge_Tips12"));
  child("main.reward").setVisible(!twice.code.empty());
  if (!twice.code.empty()) get<IconFactory>().fill(child("main.reward"), {twice}, {.size = 96});
  setText("main.way", text("Charge_Tips09"));
  onTap("main.button_ensure", [this] {
    close();
    get<MonthSignInSystem>().showMembers();
  });
}

}  // namespace qel
