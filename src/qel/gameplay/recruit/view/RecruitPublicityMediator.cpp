/*
 * Lists what a pool can give, with its chances, sure rewards and guarantees. enterWithData matches
 * the pool's id against kPools: a known pool gets tabs and rules, and each tab leads to showPool;
 * another is shown alone. showPool empties and refills the same list for each pool.
 */
#include "qel/gameplay/recruit/view/RecruitPublicityMediator.h"

#include "common/Number.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "qel/gameplay/recruit/view/RecruitRuleWidget.h"

namespace qel {
namespace {

// The order is that of the tabs, and each entry is both part of a text key and the beginning of
// pool ids.
constexpr const char* kPools[] = {"HeroDiamond", "HeroGold", "Equip"};

}  // namespace

void RecruitPublicityMediator::enterWithData(const DrawRates& data) {
  TabBtnWidget::Data tabs{.selected = 0};
  for (const char* pool : kPools) {
    tabs.btnDatas.push_back(
        {.tabText = text(std::string("Recruit_") + pool), .picture = {}, .lock = {}, .redPointFunc = {}});
    // The size just after adding is the tab's number, counted from 1: "EquipTen" selects 3. If
    // nothing matches, 0 remains.
    if (data.poolId.starts_with(pool)) tabs.selected = static_cast<int>(tabs.btnDatas.size());
  }
  const bool usual = tabs.selected > 0;
  child("main.pools").setVisible(usual);
  child("main.rules").setVisible(usual);
  // The pool of an activity is shown alone, without tabs and rules.
  if (!usual) return showPool(data.poolId);
  // Tabs show the pool for one draw, even if the popup was opened for ten: "HeroGoldTen" selects
  // tab 2, which lists "HeroGoldOnce".
  tabs.onClickTab = [this](int tab) { showPool(std::string(kPools[tab - 1]) + "Once"); };
  bindWidget<RecruitRuleWidget>("main.rules", {"Recruit_Rule_1", "Recruit_Rule_2", "Recruit_Rule_3"});
  bindWidget<TabBtnWidget>("main.pools", std::move(tabs));
}

void RecruitPublicityMediator::showPool(const std::string& poolId) {
  auto& list = view().child<ScrollView>("main.list_view");
  list.content().removeChildren();
  const Recruit recruit(world());
  std::vector<Recruit::Chance> chances = recruit.chances(poolId);
  // Rewards that come with every draw.
  for (const Value& always : recruit.pool(poolId)["NormalReward"].items())
    chances.push_back({"ITEM", 0, always["code"].text(), always["amount"].integer(), 1});
  for (const Recruit::Chance& chance : chances) {
    Node& row = list.content().add(child("cell").clone());
    row.setVisible(true);
    // An item has its own name, another kind with a code has a text key, and an entry without a
    // code is named by rarity.
    const std::string what = chance.kind == "ITEM"  ? world().get<RewardSystem>().getName({.code = chance.code})
                             : !chance.code.empty() ? text(chance.code + "_Name")
                                                    : text("Rarity_" + std::to_string(chance.rarity));
    row.child<Label>("s1").setText(
        text("Probability_" + chance.kind, Value::map({{"num", chance.amount}, {"what", what}})));
    // Chances are fractions: 0.05 is written as 5%, and the 1 of the sure rewards as 100%.
    row.child<Label>("s2").setText(numberText(chance.chance * 100) + "%");
  }
  std::string promises;
  for (const Value& rule : recruit.pool(poolId)["Guarantee"].items())
    promises +=
        text("Probability_Promise",
             Value::map({{"num", rule["after"].integer() + 1}, {"what", text("Rarity_" + rule["rarity"].text())}})) +
        " ";
  setText("main.desc", promises.empty() ? text("Probability_UI1") : promises);
  // Back to the start, as the list may still be scrolled from the previous pool.
  list.scrollTo({});
}

}  // namespace qel
