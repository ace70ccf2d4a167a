/*
 * Shows a fixed row of places for packs, where a pack can be opened again and the day finished.
 * enterWithData() builds the places and connects the buttons; refresh() then reads the state from
 * the model anew and hands each place to fill(). So refresh() may run again at any time, but not
 * before the places exist. A reopened pack calls it in the middle of its own movement, a finished
 * day through an event.
 */
#include "qel/gameplay/club/view/ClubTolvekRecordMediator.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/FreeLayer.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void ClubTolvekRecordMediator::enterWithData() {
  const int places = _system.getTolvek().getPackNumber();
  for (int index = 1; index <= places; ++index) {
    Node& pack = freeLayerOf(child("main.packs")).add(child("pack").clone());
    pack.setVisible(true).setName("pack" + std::to_string(index)).setAnchor({0.5f, 0.5f});
    // Spreads the places evenly around the middle, 148 apart: five places stand at -296, -148, 0,
    // 148 and 296, four at -222, -74, 74 and 222.
    pack.setPosition(148 * (static_cast<float>(index) - static_cast<float>(places + 1) / 2), 0);
    onTap(pack.child("btn_again"), [this, index] {
      _system.tryReopenPack(
          index, bind([this, index](const TolvekPack&) {
            // The pack moves up out of sight, is refreshed there, and comes back with its new gems.
            Node& pack = child("main.packs.pack" + std::to_string(index));
            // The two moves cancel out, so the pack ends where it started; a new distance must go
            // into both. As a step between them, refresh() runs only when the move up has ended.
            pack.run(sequence({moveBy(0.2f, {0, 420}), call([this] { refresh(); }), moveBy(0.3f, {0, -420})}));
          }));
    });
  }
  onTap("main.btn_finish", [this] { _system.tryFinish(); });
  // When a pack is opened again, its animation refreshes it while it is out of sight.
  mapEvent(EVT_CLUB_TOLVEK_REWARD_CHANGE, [this](const None&) {
    if (_system.getTolvek().getManualFinish()) refresh();
  });
  refresh();
}

void ClubTolvekRecordMediator::refresh() {
  const ClubTolvek& tolvek = _system.getTolvek();
  const std::vector<TolvekPack> packs = tolvek.getRecordList();
  std::size_t best = 0;
  // The comparison is strict, so among equal scores the earliest pack stays the best: scores 4, 7,
  // 7 give index 1.
  for (std::size_t i = 1; i < packs.size(); ++i)
    if (tolvek.getScore({packs[i]}) > tolvek.getScore({packs[best]})) best = i;
  // Goes over the places, not the packs: with two packs, the places from 3 on get an empty
  // TolvekPack, for which fill() hides the reward cards and the button. With no packs best is
  // still 0, so the empty() test keeps the mark off the first place.
  for (int index = 1; index <= tolvek.getPackNumber(); ++index) {
    const auto place = static_cast<std::size_t>(index) - 1;
    fill(child("main.packs.pack" + std::to_string(index)), place < packs.size() ? packs[place] : TolvekPack(),
         place == best && !packs.empty());
  }
  Node& sum = child("main.reward_panel");
  sum.removeChildren();
  get<IconFactory>().fill(sum, tolvek.getTotalRewards(), {.size = 66});
  child("main.btn_finish").setVisible(!packs.empty() && !tolvek.getManualFinish());
  const int free = tolvek.getFreeReopenCount();
  setText("main.pop_bg.text", text(tolvek.getManualFinish() ? "TolVek_Finished"
                                   : packs.empty()          ? "EightPieceBubble_6"
                                   : free > 0               ? "TolVek_FreeLeft"
                                                            : "TolVek_Saying",
                                   Value::map({{"num", free}})));
}

void ClubTolvekRecordMediator::fill(Node& place, const TolvekPack& pack, bool best) {
  const ClubTolvek& tolvek = _system.getTolvek();
  std::vector<int> gems = pack.gemsQualityList;
  // Sorting through reverse iterators puts the highest quality first: 2, 5, 3 becomes 5, 3, 2. It
  // works on a copy, so the pack itself keeps its order.
  std::sort(gems.rbegin(), gems.rend());
  for (std::size_t i = 0; i < 5; ++i) {
    Node& gem = place.child("gem" + std::to_string(i + 1));
    gem.setVisible(i < gems.size());
    if (i < gems.size()) gem.as<Sprite>().setPicture(Pictures::icon(tolvek.getGemItem(gems[i]), 46));
  }
  const bool open = !gems.empty();
  place.child("best").setVisible(best);
  place.child("reward").setVisible(open && !best);
  place.child("rewardBest").setVisible(open && best);
  // Both cards are emptied and filled although at most one is visible, so neither keeps old
  // rewards when the best pack changes.
  for (const char* card : {"reward", "rewardBest"}) {
    Node& things = place.child(card);
    things.removeChildren();
    for (const Reward& reward : open ? tolvek.getRewards(pack) : Rewards()) {
      Node& thing = things.add(child("thing").clone());
      thing.setVisible(true);
      thing.child<Sprite>("picture").setPicture(get<IconFactory>().createPic(reward.code));
      thing.child<Label>("number").setStyle(Skin::text("number small", things.as<Panel>().surface()));
      thing.child<Label>("number").setText(GameStyle::amountText(reward.amount));
    }
  }
  const bool free = tolvek.getFreeReopenCount() > 0;
  auto& again = place.child<Button>("btn_again");
  again.setVisible(open && tolvek.getLeaveDiamondReopenCount() > 0);
  again.child("free").setVisible(free);
  again.child("cost").setVisible(!free);
  CostWidget::show(client(), again.child("cost"),
                   {.id = std::string(CurrencyIdKind::kDiamond),
                    .amount = tolvek.getDiamondReopenCost(),
                    .hasOwnConfirmation = true});
}

}  // namespace qel
