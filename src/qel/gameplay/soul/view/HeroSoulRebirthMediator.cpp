/*
 * Offers a free and a paid way to reset one soul and shows side by side what each gives back.
 * `enterWithData` fills the lists and the price once, while `refresh` updates the free tries and
 * the gray buttons after each player sync. `start` checks the chosen way before it sends the
 * request, and the popup stays open until the success event brings the rewards.
 */
#include "qel/gameplay/soul/view/HeroSoulRebirthMediator.h"

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void HeroSoulRebirthMediator::enterWithData(const SoulRebirth& data) {
  _soulId = data.soulId;
  const HeroSoulItem* soul = get<HeroSoulSystem>().getSoulById(_soulId);
  // Without the soul there is nothing to show, so the popup closes once this method has returned.
  if (!soul) return after(0, [this] { close(); });
  setText("main.desc", text("SoulRebirth_Desc", Value::map({{"name", soul->getName()}, {"level", soul->getLevel()}})));
  // Captures by reference, so it may be called only within this method and not kept for a later
  // callback.
  const auto show = [&](const std::string& side, bool paid) {
    Rewards back;
    for (const Amount& one : soul->getCostsBack(paid)) back.push_back({.code = one.id, .amount = one.amount});
    get<IconFactory>().fill(child(side + ".rewards"), back, {.size = 66});
  };
  show("main.kinds.free", false);
  show("main.kinds.paid", true);
  // Needed by `refresh`, so it is read before that call. The label and the check in `start` use
  // the same price.
  _price = readFields<Amount>(world().config().row<"HeroReborn">(HeroRebornType::kHeroSoul)["entryShow"]);
  bindWidget<CostWidget>("main.kinds.paid.btn_paid.cost", {.id = _price.id, .amount = _price.amount});
  onTap("main.kinds.free.btn_free", [this] { start(false); });
  onTap("main.kinds.paid.btn_paid", [this] { start(true); });
  mapEvent<SoulChanged>(EVT_SOULREBIRTH_SUCC, [this](const SoulChanged& change) {
    // Shows the reward that came with the event, not the lists worked out above.
    popup(kGetRewardView, {.rewards = change.reward});
    close();
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroSoulRebirthMediator::refresh);
  refresh();
}

void HeroSoulRebirthMediator::refresh() {
  const int left = Reborn(world()).getTimes(HeroRebornType::kHeroSoul);
  setText("main.kinds.free.left", text("SoulRebirth_Left", Value::map({{"num", left}})));
  // Gray buttons can still be tapped and say why they are gray.
  child("main.kinds.free.btn_free").setGray(left == 0);
  child("main.kinds.paid.btn_paid").setGray(!world().get<Bag>().covers({_price}));
}

void HeroSoulRebirthMediator::start(bool paid) {
  // A gray button gets here too. The free way looks only at the tries left, the paid way only at
  // the price.
  if (!paid && Reborn(world()).getTimes(HeroRebornType::kHeroSoul) == 0) return showTip(text("HeroReborn_Tip01"));
  if (paid && !get<BagSystem>().checkCostEnough(_price.id, _price.amount, Shortage::Source)) return;
  get<HeroSoulSystem>().requestSoulRebirth(_soulId, paid);
}

}  // namespace qel
