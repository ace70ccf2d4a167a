/*
 * Asks whether to buy a turn at the price in data.costNum, and on yes checks the diamonds before
 * calling flopCard for the tapped position.
 */
#include "qel/gameplay/autochess/view/BattleChessBuyCardTipMediator.h"

#include <string>

#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/develop/BagSystem.h"

namespace qel {

void BattleChessBuyCardTipMediator::enterWithData(const BattleChessBuyCard& data) {
  setText("main.text", text("AutoChess_Buy", Value::map({{"num", data.costNum}})));
  bindWidget<CostWidget>("main.cost",
                         {.id = std::string(CurrencyIdKind::kDiamond), .amount = data.costNum, .showHeld = true});
  onTap("main.buttons.btn_no", [this] { close(); });
  // Copies data because the tap comes after enterWithData has returned, when the caller's
  // reference may have ended.
  onTap("main.buttons.btn_yes", [this, data] {
    if (!get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, data.costNum, Shortage::Source)) return;
    get<AutoChessSystem>().flopCard(data.posIndex);
    close();
  });
}

}  // namespace qel
