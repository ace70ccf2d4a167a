/*
 * Sets up the daily purchase popup for gold, with a button for all purchases left, and passes each
 * successful result to the popup that shows it.
 */
#include "qel/gameplay/bag/view/BuyGoldMediator.h"

#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/develop/Events.h"

namespace qel {

void BuyGoldMediator::enterWithData() {
  child("main.Panel_item").setVisible(false);
  mapEvent(EVT_BUYGOLD_SUCC, [this](const GoldBought& bought) {
    if (bought.golds.empty()) return;
    GoldSuccess success{.times = static_cast<int>(bought.golds.size()),
                        .gold = static_cast<double>(bought.golds.front().gold)};
    // Factors 1, 2 and 1 give three times and {1, 2, 1}.
    for (const GoldBought::Buy& buy : bought.golds) success.critMap.push_back(buy.factor);
    popup(kBuyGoldSuccView, std::move(success));
  });
  open({std::string(CurrencyIdKind::kGold), "Tapgold_Title", "BuyGold_Times", true});
}

}  // namespace qel
