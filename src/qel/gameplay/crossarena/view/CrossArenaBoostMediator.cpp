/*
 * Fills the popup in which the player pays diamonds to cheer for somebody. The number of cheers
 * left decides everything: with some left, the price and the gold come from the arena model and
 * the button is shown; with none, only a text says so. A tap checks the diamonds first, then sends
 * the request, and the popup closes through the callback of that request.
 */
#include "qel/gameplay/crossarena/view/CrossArenaBoostMediator.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/crossarena/controller/CrossArenaSystem.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

void CrossArenaBoostMediator::enterWithData(const CrossArenaBoost& data) {
  auto& stage = get<CrossArenaSystem>();
  const CrossArena& arena = stage.getCrossArena();
  get<IconFactory>().showPlayer(child("head"), data.headImg, data.headFrame);
  const auto& popularity = stage.getData().popularity;
  const auto cheers = popularity.find(data.rid);
  const bool left = arena.getBoostTimes() > 0;
  // getBoost is only valid while cheers are left, so otherwise an empty Boost with zeros stands
  // in.
  const CrossArena::Boost boost = left ? arena.getBoost() : CrossArena::Boost{};
  setText("words",
          text("CrossArena_UI_Text_104",
               Value::map({{"name", data.nickName}, {"num", cheers == popularity.end() ? 0 : cheers->second}})));
  setText("back", left ? text("CrossArena_UI_Text_105",
                              Value::map({{"num1", world().config().constant("CrossArena_BoostCount")},
                                          {"num2", GameStyle::amountText(boost.gold)}}))
                       : text("CrossArena_NoBoosts"));
  child("btn_ok").setVisible(left);
  CostWidget::show(client(), child("btn_ok.cost"), {.id = std::string(CurrencyIdKind::kDiamond), .amount = boost.cost});
  // The role id and the price are copied, because the handler runs after this call has ended and
  // data may be gone by then.
  onTap("btn_ok", [this, &stage, rid = data.rid, cost = boost.cost] {
    if (!get<BagSystem>().checkCostEnough(std::string(CurrencyIdKind::kDiamond), cost, Shortage::Source)) return;
    stage.requestBoost(rid, bind([this] { close(); }));
  });
}

}  // namespace qel
