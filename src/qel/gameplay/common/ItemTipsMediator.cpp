/*
 * Fills the popup from one reward: picture and texts first, then the number held, which is written
 * again after each player synchronization, then up to two buttons that lead elsewhere. Both
 * buttons go through one helper, which hides a button without a link and greys one whose target is
 * locked. EVT_SHOW_ITEMTIP is sent last, when everything is filled.
 */
#include "qel/gameplay/common/ItemTipsMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Events.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/reward/model/ItemSources.h"

namespace qel {
namespace {

/// Whether the bag holds such items. Some currencies, for example experience, are only counted elsewhere.
bool isKept(World& world, std::string_view id) {
  constexpr std::string_view kCounted[] = {CurrencyIdKind::kExp, CurrencyIdKind::kVipExp, CurrencyIdKind::kAMExp};
  // Some currencies have no row in "Item".
  return std::ranges::find(kCounted, id) == std::end(kCounted) && !world.config().row<"Item">(id).isNull();
}

}  // namespace

void ItemTipsMediator::enterWithData(const Reward& reward) {
  const RewardSystem& rewards = world().get<RewardSystem>();
  // With tips on, a tap on this icon would open another popup about the same reward.
  get<IconFactory>().show(view().child<Cell>("main.icon"), reward, {.showAmount = false, .tips = false});
  setText("main.name", rewards.getName(reward));
  const std::string what = rewards.getFunctionDesc(reward);
  setText("main.desc", what);
  child("main.desc").setVisible(!what.empty());
  child("main.held").setVisible(reward.type == RewardType::kItem && isKept(world(), reward.code));
  // Keeps its own copy of the code, because the event handler runs after this call, when `reward`
  // may be gone.
  const auto showHeld = [this, id = reward.code] {
    setText("main.held", text("Item_Held", Value::map({{"num", GameStyle::amountText(world().get<Bag>().count(id))}})));
  };
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [showHeld](const Value&) { showHeld(); });
  // The event only reports later changes, so the first number is written here.
  showHeld();

  const auto row = world().config().row<"Item">(reward.code);
  const std::string source = row["Link"].text(), use = row["SpentAt"].text();
  const bool sold = source.starts_with("view://ShopMainView") || source.starts_with("view://buy");
  // The buttons lead to the place where the item is spent, and to the place where the player gets more of it.
  showLinkButton("main.ways.btn_use", use, placeName(world(), use));
  showLinkButton("main.ways.btn_go", source, text(sold ? "Source_Buy" : "Bag_Source"));
  // When both buttons show, the one for spending stands out and this one turns plain.
  if (!use.empty()) view().child<Button>("main.ways.btn_go").setStyle(Button::Style::Plain);
  child("main.ways").setVisible(!source.empty() || !use.empty());
  dispatch(EVT_SHOW_ITEMTIP, reward);
}

void ItemTipsMediator::showLinkButton(const char* button, const std::string& link, const std::string& words) {
  child(button).setVisible(!link.empty());
  setText(button, words);
  const auto route = Route::fromLink(link);
  // A link without a route or a known view counts as not locked: the button stays bright and a tap
  // passes the link on.
  const ViewInfo* place = route ? client().views().find(route->view) : nullptr;
  const std::string locked = place ? client().views().whyLocked(*place) : "";
  view().child<Button>(button).setGray(!locked.empty());
  onTap(button, [this, link, locked] {
    if (!locked.empty()) return showTip(locked);
    close();
    openLink(link);
  });
}

}  // namespace qel
