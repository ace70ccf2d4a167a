/*
 * Fills the popup for one box slot with the possible contents, a countdown and a button that opens
 * the box. One function redraws everything that depends on the time left, first directly and then
 * once a second. Opening closes the popup and sends one of two claims, depending on whether the
 * box is ready at the moment of the tap. Leaving the box asks for confirmation first.
 */
#include "qel/gameplay/adventure/view/AdventureBoxMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Button.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/adventure/controller/AdventureSystem.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

using namespace protocol::adventure;

void AdventureBoxMediator::enterWithData(const OpenAdventureBox& data) {
  const AdventureStage& stage = get<AdventureSystem>().stage();
  const auto boxes = stage.getOpenBoxMap();
  const auto found = std::ranges::find_if(boxes, [&](const auto& box) { return box.slot == data.slot; });
  // A slot that isn't found counts as quality 0 with end time 0, so it shows as ready at once. A
  // slot that is found uses at least the config of quality 1.
  const int quality = found == boxes.end() ? 0 : std::max(found->quality, 1);
  const std::int64_t end = found == boxes.end() ? 0 : found->endTime;
  const auto config = stage.getBoxConfig(quality);
  get<IconFactory>().fill(child("main.rewards"), world().get<RewardSystem>().getContent(config["Reward"].text()),
                          {.size = 84});
  // Each call reads the clock anew. With an end 90 seconds ahead the result is 90; from the end
  // time on it stays 0 and doesn't become negative.
  const auto secondsLeft = [this, end] { return std::max<std::int64_t>(end - world().get<TimeUtil>().now(), 0); };
  const std::int64_t price = config["Price"].integer();
  auto& cost = bindWidget<CostWidget>("main.btn_open.cost", {});
  // The timer calls this after the method has returned, so the price and the end time are copied.
  // Only the cost widget is held by reference, and it has to live as long as the timer runs.
  const auto tick = [=, this, &cost] {
    const auto left = static_cast<double>(secondsLeft());
    cost.setCost({.id = std::string(CurrencyIdKind::kDiamond), .amount = left > 0 ? price : 0});
    cost.view().setVisible(left > 0);
    setText("main.btn_open.what", text(left > 0 ? "Adventure_OpenNow" : "Adventure_Open"));
    // Until the time has come this isn't the main button, because it costs something and waiting is free.
    view().child<Button>("main.btn_open").setStyle(left > 0 ? Button::Style::Plain : Button::Style::Main);
    setText("main.time", left > 0 ? text("Adventure_BoxTime",
                                         Value::map({{"time", TimeUtil::formatTime("${HH}:${MM}:${SS}", left)}}))
                                  : text("Adventure_BoxReady"));
  };
  tick();
  every(1, tick);
  const BoxSlot place{data.slot};
  onTap("main.btn_open", [=, this] {
    // Decided at the tap and not taken from the last tick, so a box that got ready in between is
    // claimed without the check for diamonds.
    const bool ready = secondsLeft() == 0;
    if (!ready && !get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, price, Shortage::Source)) return;
    close();
    get<AdventureSystem>().claim(ready ? kObtainAdBoxReward : kUnlockAdBoxReward, place);
  });
  onTap("main.btn_leave", [=, this] {
    popup(kAlertView,
          {.content = text("Adventure_LeaveSure"),
           .okText = text("Adventure_LeaveBox"),
           .sureBtn = true,
           .cancelBtn = true},
          [=, this](const AlertAnswer& answer) {
            if (answer.response != AlertResponse::kOK) return;
            close();
            get<Service>().ask(kCloseAdBoxReward, place);
          });
  });
}

}  // namespace qel
