/*
 * Shows a pack as it was when the popup opened and sells it once per tap. enterWithData() copies
 * the pack into _pack and builds the whole view from it; nothing updates the view later, so
 * onClickedBuyBtn() has to check the time again itself.
 */
#include "qel/gameplay/shop/view/ShopTimeLimitBuyMediator.h"

#include <algorithm>

#include "engine/LayoutRules.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ScrollArrows.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

namespace {
// Pixels: the width of a reward with its gap, and of the visible part of the list.
constexpr float kReward = 140, kPage = 4 * kReward;
}  // namespace

void ShopTimeLimitBuyMediator::enterWithData(const ShopBuy& data) {
  const auto pack = _system.getShops().goodsAt(data.shopId, data.positionId);
  // The pack may have left its position by now; then there is nothing to show.
  if (!pack) return close();
  _pack = *pack;
  setText("main.title", _pack.name);
  child("main.picture").setVisible(!_pack.animation.empty());
  if (!_pack.animation.empty()) view().child<Sprite>("main.picture").setPicture(_pack.animation);
  const Rewards rewards = world().get<RewardSystem>().getContent(_pack.rewardId);
  auto& list = view().child<ScrollView>("main.goods.list");
  for (const Reward& reward : rewards) {
    Node& entry = list.content().add(child("reward").clone());
    entry.setVisible(true);
    entry.child("icon").add(get<IconFactory>().createRewardIcon(reward, {.size = 84}));
    entry.child<Label>("name").setText(world().get<RewardSystem>().getName(reward));
    GameStyle::setQualityText(entry.child<Label>("name"), world().get<RewardSystem>().getQuality(reward));
  }
  // Changes a copy, so that the rules object the list has now stays untouched until the new one
  // replaces it.
  auto rules = std::make_shared<LayoutRules>(*list.layoutRules());
  // 16 pixels are taken off behind the last reward. 3 rewards give 140 * 3 - 16 = 404, and the
  // list shrinks to that. 5 would give 684, so the list stays at 560 and scrolls.
  const float width = kReward * static_cast<float>(rewards.size()) - 16;
  // A list with few rewards is narrower, so that they stand in the middle.
  rules->width = {std::min(kPage, width), false};
  list.setLayoutRules(std::move(rules));
  // The arrows get the same kPage that limits the width above, which is 4 rewards.
  bindWidget<ScrollArrows>("main.goods", {&list, kPage});
  setText("main.times", text("Shop_Bought", Value::map({{"num", _system.getTimeLimitShopBuyTimes(_pack.positionId)},
                                                        {"most", _pack.buyTimes}})));
  bindWidget<CostWidget>("main.btn_buy.cost", {.id = _pack.costType, .amount = _pack.costPrice});
  child("main.btn_buy").setVisible(_pack.stock > 0);
  child("main.soldout").setVisible(_pack.stock == 0);
  onTap("main.btn_buy", &ShopTimeLimitBuyMediator::onClickedBuyBtn);
}

void ShopTimeLimitBuyMediator::onClickedBuyBtn() {
  // The sale can end while the popup is open. This comes before the cost check, so that the player
  // isn't told to get more currency for a pack that is over.
  if (_pack.endTime <= _system.getCurSystemTime()) {
    showTip(text("GrowthFund_Text_12"));
    return close();
  }
  const Shortage feedback = _pack.costType == CurrencyIdKind::kDiamond ? Shortage::Source : Shortage::Tip;
  // A pack is bought one at a time. The popup closes even when the player can't pay.
  if (get<BagSystem>().checkCostEnough(_pack.costType, _pack.costPrice, feedback)) _system.requestBuy(_pack, 1);
  close();
}

}  // namespace qel
