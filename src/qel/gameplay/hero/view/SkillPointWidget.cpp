/*
 * Shows the skill points with a countdown to the next one, and handles the purchase of more.
 * refresh only reads the current data, on each synchronization and once a second. buy gets an
 * offer, lets the player confirm the price and then sends the request; it doesn't touch the shown
 * amount itself.
 */
#include "qel/gameplay/hero/view/SkillPointWidget.h"

#include <cmath>

#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"

namespace qel {

SkillPointWidget::SkillPointWidget(Client& client, Node& view) : BaseWidget(client, view) {
  onTap("btn_add", &SkillPointWidget::buy);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &SkillPointWidget::refresh);
  mapEvent<None>(EVT_BUYSKILLPOINT_SUCC, [this](const None&) { showTip(text("Strenghten_Text192")); });
  // The countdown moves on without any event, so it needs a timer. The direct call after it fills
  // the texts before the first second is over.
  every(1, [this] { refresh(); });
  refresh();
}

void SkillPointWidget::refresh() {
  setText("amount", GameStyle::amountText(get<BagSystem>().getSkillPoint()));
  // Rounding up keeps the countdown above 0 until the time is really over: 59.2 seconds are shown
  // as 1:00.
  const int wait = static_cast<int>(std::ceil(world().get<Bag>().secondsToRecover(CurrencyIdKind::kSkillPoint)));
  std::string seconds = std::to_string(wait % 60);
  // Pads to two digits, so that 65 seconds read 1:05 and not 1:5.
  if (seconds.size() < 2) seconds.insert(0, "0");
  setText("next",
          wait > 0 ? text("Hero_NextTrick", Value::map({{"time", std::to_string(wait / 60) + ":" + seconds}})) : "");
}

void SkillPointWidget::buy() {
  const Purchases::Offer offer = Purchases(world()).skillPoints();
  // The number of the refusal is itself the key of the text that explains it.
  if (offer.step.refusal) return showTip(text(std::to_string(offer.step.refusal)));
  const Amount price = offer.step.costs.empty() ? Amount{} : offer.step.costs.front();
  popup(kAlertView,
        {.title = text("Hero_BuyTricks"),
         .content = text("Hero_BuyTricksSure", Value::map({{"num", offer.amount},
                                                           {"price", price.amount},
                                                           {"currency", text(price.id + "_Name")},
                                                           {"left", offer.most - offer.used}})),
         .sureBtn = true,
         .cancelBtn = true,
         .pays = true},
        [this, price](const AlertAnswer& answer) {
          if (answer.response != AlertResponse::kOK) return;
          // Checked only after the answer, since the player's goods may have changed while the
          // question was open. The price is captured by value, because buy has long returned by
          // then.
          if (get<BagSystem>().checkCostEnough(price.id, price.amount, Shortage::Source))
            get<HeroSystem>().requestBuySkillPoint();
        });
}

}  // namespace qel
