/*
 * Shows the combat value, the recommended entries as cards, and buttons that lead to the groups.
 * The buttons are set up once on entry, while refresh runs on entry and again on each return,
 * because the value and the recommendations may have changed meanwhile. It passes each visible
 * card to fillCard, which also replaces what a tap on it does.
 */
#include "qel/gameplay/strong/view/StrongMediator.h"

#include <algorithm>
#include <iterator>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/GameConfigs.h"
#include "qel/base/StatisticSystem.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"

namespace qel {

namespace {
constexpr int kCards = 3;
constexpr const char* kWayStatistics[] = {"strong_getstrong_click", "strong_gethero_click", "strong_getgold_click",
                                          "strong_getdiamond_click"};
// Indexed by the card's place, so it needs at least kCards names.
constexpr const char* kCardStatistics[] = {"strong_herolevelup_enter_click", "strong_skilllevelup_enter_click",
                                           "strong_arena_enter_click"};
}  // namespace

void StrongMediator::enterWithData() {
  showTopInfo(*this, text("BeStronger_Text1"));
  const std::vector<BeStrong> groups = get<StrongSystem>().getShowDefaultItems();
  // Stops at the shorter of the two lists, so that each button has both a group and a statistics
  // name.
  for (std::size_t i = 0; i < std::min(groups.size(), std::size(kWayStatistics)); ++i) {
    Node& way = child("scenery.ways.way" + std::to_string(i + 1));
    way.child<Sprite>("icon").setPicture(groups[i].getIcon());
    onTap(way, [this, i] {
      get<StatisticSystem>().send(kWayStatistics[i], "clickpoint");
      // The detail screen counts its tabs from 1, so the first button opens tab 1.
      push(kStrongDetailView, {.selectTab = static_cast<int>(i) + 1});
    });
  }
  child("btn_articles").setVisible(!world().get<GameConfigs>().has("closeGodGuide"));
  onTap("btn_articles", [this] { push(kGodGuideWebView); });
  refresh();
}

/// The hero strikes once, and the puck flies up to the first card.
void StrongMediator::didFinishLaunching() {
  Node& puck = child("scenery.puck");
  // The place from the layout is where the flight ends, so it must be read before the puck is
  // moved down.
  const Vec2 top = puck.position();
  puck.setPosition(top.x, 116);
  view().child<Figure>("scenery.hero").play("strike");
  puck.run(sequence({delay(0.35f), moveTo(0.4f, top).eased(Ease::outQuad)}));
}

void StrongMediator::resumeWithData(const Payload&) { refresh(); }

void StrongMediator::refresh() {
  setText("combat.number", GameStyle::amountText(static_cast<std::int64_t>(CombatSystem(world()).topHeroesCombat())));
  const std::vector<BeStrongItem> items = get<StrongSystem>().getShowRecommendItems();
  child("scenery.enough").setVisible(items.empty());
  for (int i = 0; i < kCards; ++i) {
    Node& card = child("scenery.tips.tip" + std::to_string(i + 1));
    // With two entries, the third card is hidden and not filled, which keeps the index below
    // within the list.
    card.setVisible(i < static_cast<int>(items.size()));
    if (card.visible()) fillCard(card, items[static_cast<std::size_t>(i)], i);
  }
}

void StrongMediator::fillCard(Node& card, const BeStrongItem& item, int place) {
  card.child<Sprite>("icon").setPicture(item.getIcon());
  card.child<Label>("name").setText(item.getName());
  card.child<Label>("desc").setText(item.getDesc());
  card.child("free").setVisible(item.getFreeDiamond());
  // Capped for display only: 130 percent appears as 100, while isAhead still judges by the full
  // value.
  const int percent = std::min(item.getEstPercent(), 100);
  card.child("progress").setVisible(item.isEstimated());
  card.child<Bar>("progress.bar").setPercent(static_cast<float>(percent));
  card.child<Label>("progress.percent").setText(std::to_string(percent) + "%");
  card.child<Button>("btn_go").setEnabled(!item.isAhead());
  // A gain below 1, such as 0.6, would be cut to 0 by the cast below, so the label is hidden.
  card.child("gain").setVisible(item.gain >= 1);
  card.child<Label>("gain.number").setText(GameStyle::changeText(static_cast<std::int64_t>(item.gain)));
  // Holds copies, because the item belongs to a list that ends with refresh.
  const auto go = [this, link = item.getLink(), extra = item.gotoParam, place, ahead = item.isAhead()] {
    // Disabling the button doesn't cover the card itself, which shares this handler, so the check
    // is repeated here.
    if (ahead) return;
    get<StatisticSystem>().send(kCardStatistics[place], "clickpoint");
    if (!link.empty()) openLink(link, extra);
  };
  onTap(card, go);
  onTap(card.child("btn_go"), go);
}

}  // namespace qel
