/*
 * Trades one bag item for another at a fixed rate, as many times as the slider says.
 * `_forUniversal` decides which pair of items exchange() returns, and drawing, limits, the lock
 * and the request all work from that pair. choose() switches the tab and sets the slider's limits
 * from the bag, then refresh() redraws the icons and the rate. onClickChange() sends the request
 * of the shown tab, and its callback closes the popup and shows the reward.
 */
#include "qel/gameplay/hero/view/AllPowerfulTabMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/CheckBox.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/CountSliderWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void AllPowerfulTabMediator::enterWithData(const AllPowerful& data) {
  _heroId = data.heroId;
  _forUniversal = _heroId.empty();
  // With something to exchange, the tip says that the maximum is reached. With nothing to
  // exchange, it tells the rate instead, so the player sees how many pieces are needed.
  const auto full = [this] { _count->choice().most > 0 ? showTip(text("Item_MaxNumber")) : showExchangeRate(); };
  // Bound before the handlers below, because choose() reads the slider's count first thing.
  _count =
      &bindWidget<CountSliderWidget>("main.amount", {.choice = {}, .changed = [this] { refresh(); }, .full = full});
  onTap("main.btn_change", &AllPowerfulTabMediator::onClickChange);
  // Choosing the shown tab again takes new limits from the bag. The player's count survives,
  // because choose() stores it under the same tab before reading it back.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { choose(_forUniversal ? 2 : 1); });
  for (const char* part : {"main.tabs", "main.keep"}) child(part).setVisible(!_forUniversal);
  // Without a hero id there is no hero row to look up, so the tabs and the check box stay unbound
  // and tab 2 is the only one.
  if (_forUniversal) return choose(2);
  auto& box = view().child<CheckBox>("main.keep");
  // `_forUniversal` is false here, so exchange().first is the universal piece for this hero's
  // rarity. The state is set before the handler is connected, so that opening the popup doesn't
  // send a lock request.
  box.setOn(world().get<PlayerSync>().part("develop.starUpLock").has(exchange().first.id));
  keep(box.changed().connect([this](bool keeps) { keepFromStarUps(keeps); }));
  const Value hero = Value::map({{"hero", get<HeroSystem>().getHeroName(_heroId).name}});
  bindWidget<TabBtnWidget>(
      "main.tabs",
      {.btnDatas =
           {{.tabText = text("Debris_ForHero", hero), .picture = {}, .lock = {}, .redPointFunc = {}, .btnDatas = {}},
            {.tabText = text("Debris_Universal"), .picture = {}, .lock = {}, .redPointFunc = {}, .btnDatas = {}}},
       .onClickTab = [this](int tab) {
         choose(tab);
         // The same button now makes another exchange, so a quick tap meant for the former tab
         // must not reach it.
         client().stage().protect(child("main.btn_change"));
       }});
}

std::pair<Amount, Amount> AllPowerfulTabMediator::exchange() const {
  if (_forUniversal) {
    // Place 0 of the rule is what the player pays, place 1 what comes back.
    const Value& rule = world().config().constant("Item_FAllExchange");
    const auto side = [&](std::size_t place) {
      return Amount{rule.at(place)["item"].text(), rule.at(place)["amount"].integer()};
    };
    return {side(0), side(1)};
  }
  // The id of the universal piece ends in the hero's rarity: rarity 3 trades one IM_FAll3 for one
  // piece of the hero.
  const HeroBaseRow& hero = world().config().row<HeroBaseRow>(_heroId);
  return {{"IM_FAll" + std::to_string(hero.rarity), 1}, {hero.itemId, 1}};
}

void AllPowerfulTabMediator::choose(int tab) {
  // Stored before the flag changes, or the count would go to the tab being opened.
  _chosenCounts[_forUniversal] = _count->count();
  _forUniversal = tab == 2;
  // keepFromStarUps() locks exchange().first, which is the hero's universal piece only while tab 1
  // is shown.
  child("main.keep").setVisible(!_forUniversal);
  const Amount& from = exchange().first;
  // Only whole exchanges count: 17 pieces at 5 each allow 3. The lower bound of 1 prevents a
  // division by zero if the config has an amount of 0.
  const std::int64_t most = get<BagSystem>().getItemCount(from.id) / std::max<std::int64_t>(from.amount, 1);
  // A tab without a stored count starts at 1. A stored 5 with a most of 3 becomes 3, and when
  // nothing can be exchanged, count, most and least are all 0.
  _count->setChoice({.count = std::min<std::int64_t>(most, std::max(_chosenCounts[_forUniversal], 1)),
                     .most = most,
                     .least = std::min<std::int64_t>(most, 1)});
  refresh();
}

void AllPowerfulTabMediator::refresh() {
  const auto [from, to] = exchange();
  const IconStyle style{.size = 104};
  child("main.btn_change").setGray(_count->count() == 0);
  get<IconFactory>().show(view().child<Cell>("main.change.from"), from.id, from.amount * _count->count(), style);
  get<IconFactory>().show(view().child<Cell>("main.change.to"), to.id, to.amount * _count->count(), style);
  const BagSystem& bag = get<BagSystem>();
  setText("main.each", text("Debris_Each", Value::map({{"num1", from.amount},
                                                       {"num2", to.amount},
                                                       {"held", GameStyle::amountText(bag.getItemCount(from.id))},
                                                       {"more", GameStyle::amountText(bag.getItemCount(to.id))}})));
}

/// Keeps star-ups from spending these universal pieces, or allows that again. The server wants the ids of all kept
/// items.
void AllPowerfulTabMediator::keepFromStarUps(bool keeps) {
  // The request replaces the whole list, so it starts from the synchronized marks. This item's id
  // is left out first and added again if wanted, so it can't appear twice.
  std::vector<std::string> kept;
  for (const auto& [id, mark] : world().get<PlayerSync>().part("develop.starUpLock").members())
    if (id != exchange().first.id) kept.emplace_back(id);
  if (keeps) kept.push_back(exchange().first.id);
  get<HeroSystem>().requestStarUpLock(kept);
}

void AllPowerfulTabMediator::showExchangeRate() {
  const auto [from, to] = exchange();
  showTip(text("Star_FragmentCompose_Tip", Value::map({{"num1", from.amount}, {"num2", to.amount}})));
}

void AllPowerfulTabMediator::onClickChange() {
  const auto [from, to] = exchange();
  const int count = _count->count();
  // The button is gray at 0 but still takes taps, and answers with the rate.
  if (count == 0) return showExchangeRate();
  // The reward is worked out now and captured by value, so later moves of the slider don't change
  // what the popup shows.
  const auto done = bind([this, reward = Reward{.code = to.id, .amount = to.amount * count}] {
    BagSystem& bag = get<BagSystem>();
    close();
    bag.popup(kGetRewardView, {.rewards = {reward}, .frameId = {}, .title = {}, .desc = {}});
  });
  // The first request takes the number of pieces to spend, the second the number of exchanges. At
  // 5 pieces each, a count of 3 sends 15 here, but 3 for a hero, whose rate is one to one.
  if (_forUniversal)
    get<BagSystem>().requestDebrisChangeSuperDebris(static_cast<int>(from.amount) * count, done);
  else
    get<BagSystem>().requestDebrisChange(to.id, count, done);
}

}  // namespace qel
