/*
 * Fills in the result of a lost fight and passes the player's confirmation on to an optional
 * callback.
 */
#include "qel/gameplay/myth/view/MythBattleAccountMediator.h"

#include <cmath>

namespace qel {

void MythBattleAccountMediator::enterWithData(const MythAccount& data) {
  // Rounded up, so that a rest of 0.004 reads as 1 and not as 0.
  const std::string rate =
      text("Myth_Hp_Rate", Value::map({{"rate", static_cast<int>(std::ceil(data.enemyHpRate * 100))}}));
  setText("main.left", text("Myth_Account_Left", Value::map({{"count", data.enemyCount}, {"health", rate}})));
  onTap("main.btn_ok", [this, closed = data.closeCallback] {
    close();
    if (closed) closed();
  });
}

}  // namespace qel
