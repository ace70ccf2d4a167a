/*
 * Shows the bag as tabs, a grid of items and a detail panel with the actions for the chosen item.
 * The screen's state is the tab, the ids in the grid, the chosen id and whether its buttons may be
 * shown. showTab starts afresh with the first item, choose follows a tap, and refresh fits the
 * state to a changed bag; all three then redraw from it. Entries are looked up by id each time,
 * because a synchronization can remove them. Actions either send a request through BagSystem or
 * open another view, and the results come back as events.
 */
#include "qel/gameplay/bag/view/BagMediator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Note.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/StatisticSystem.h"
#include "qel/base/TapSound.h"
#include "qel/base/ViewRegistry.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/bag/controller/BagChoice.h"
#include "qel/gameplay/bag/controller/ItemActions.h"
#include "qel/gameplay/bag/view/EnergyGain.h"
#include "qel/gameplay/common/CountChoice.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/hero/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

// The picture on a tab and the name under which a tap on it is counted.
struct BagTab {
  const char* icon;
  const char* statistic;
};
// The order matters: a tab's position, from 1, is also its BagItemShowType and the number in its
// text key. The third row is shown with "bag_UI3" and lists the items of type 3.
constexpr BagTab kTabs[] = {{"bag", "bag_all_click"},
                            {"wardrobe", "bag_equip_click"},
                            {"IM_QualityUp", "bag_material_click"},
                            {"fragment", "bag_piece_click"},
                            {"potion", "bag_consumable_click"}};

constexpr std::string_view kClock = "${HH}:${MM}:${SS}";

/// The link to the popup that combines the pieces of a soul.
constexpr std::string_view kCombineSoulLink = "view://HeroSoulDebrisCompareTipView&viewType=popup";

}  // namespace

void BagMediator::enterWithData(const ShowBag& data) {
  TopInfoWidget& top =
      showTopInfo(*this, text("Bag_title"), {CurrencyIdKind::kPower, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  Note<TapSound>::on(top.getBtnBack()).value = {"Se_Click_Bag_Close"};
  // The table counts rows from 1 and the vector from 0, so row 3 is _entries[2].
  view().child<TableView>("list").onTap("", [this](int row) {
    const std::string& tapped = _entries[static_cast<std::size_t>(row - 1)];
    // Only the sound is left out for the item that is already chosen. choose still has to run,
    // because such a tap brings back the buttons of an item that the screen chose itself.
    if (tapped != _chosen) get<Audio>().play("Se_Click_Common_Selected");
    choose(tapped);
  });
  onTap("sellbtn", &BagMediator::onClickSell);
  onTap("usebtn", &BagMediator::onClickUse);
  PriceGuard::cover(client(), view().child<Button>("usebtn"));
  // A tap on the disabled button tells why the item can't be used, unless the button's text already does.
  keep(view().child<Button>("usebtn").refused().connect([this] {
    if (const BagEntry* entry = chosen(); entry && missingRecharge(world(), *entry->item) == 0) onClickUse();
  }));
  onTap("composebtn", &BagMediator::onClickCompose);
  onTap("soulchangebtn", &BagMediator::onClickDissolve);
  onTap("compositeuniversalbtn", &BagMediator::onClickConvert);
  onTap("comefrombtn", &BagMediator::onClickSource);
  // Reads _chosen at each check, so the red point follows the selection.
  redPoint("usebtn", [this] { return _bag.isItemHasRedPoint(_chosen); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &BagMediator::refresh);
  mapEvent(EVT_BAGUSEITEM_SUCC, &BagMediator::onUsed);
  mapEvent(EVT_BAGSOULCHANGE_SUCC, &BagMediator::onUsed);
  // The wait for an item runs down without any event, so the button is brought up to date every
  // second.
  every(1, [this] { refreshUseButton(); });

  std::vector<TabItem> tabs;
  for (const BagTab& tab : kTabs) {
    // Taken before the tab is added: an empty list gives number 1.
    const int number = static_cast<int>(tabs.size()) + 1;
    tabs.push_back({.tabText = text("bag_UI" + std::to_string(number)),
                    .picture = tab.icon,
                    .lock = {},
                    .redPointFunc = [this, number] { return hasRedPointIn(static_cast<BagItemShowType>(number)); }});
  }
  // A showType outside the tabs goes to the nearest one: 0 opens tab 1, and 9 opens tab 5.
  bindWidget<TabBtnWidget>("tab_panel", {.btnDatas = std::move(tabs),
                                         .onClickTab = [this](int tab) { showTab(tab); },
                                         .selected = std::clamp(data.showType, 1, static_cast<int>(std::size(kTabs)))});
}

void BagMediator::didFinishLaunching() {
  Movements::slideIn(child("grid"), {0, -60});
  Movements::slideIn(child("detail"), {60, 0}, 0.06f);
  notifyWaiting("enter_bag_view");
}

// The result itself isn't needed; the bag may have changed while another view was in front.
void BagMediator::resumeWithData(const Payload&) { refresh(); }

bool BagMediator::hasRedPointIn(BagItemShowType tab) const {
  // The tab with all items has no red point, because the tab of the item's own kind has one.
  if (tab == BagItemShowType::kAll) return false;
  // Asks the bag instead of using _entries, which holds only the ids of the open tab.
  const std::vector<std::string> ids = _bag.getAllEntryIds(tab);
  return std::ranges::any_of(ids, [this](const std::string& id) { return _bag.isItemHasRedPoint(id); });
}

void BagMediator::showTab(int tab) {
  // Tabs count from 1, so tab 1 is kTabs[0].
  get<StatisticSystem>().send(kTabs[tab - 1].statistic, "clickpoint");
  _tab = static_cast<BagItemShowType>(tab);
  _entries = _bag.getAllEntryIds(_tab);
  // In an empty tab nothing is chosen, and showDetail then hides the panel.
  _chosen = _entries.empty() ? "" : _entries.front();
  _showsButtons = true;
  showGrid(false);
  showDetail();
  refreshRedPoints();
}

// Keeps the choice if it can. If the choice changes, the buttons are hidden, except when nothing
// was chosen before: then no tap can have been meant for another item. An unchanged choice leaves
// _showsButtons as it is.
void BagMediator::refresh() {
  // The old list is kept, because the replacement is worked out from the lists before and after
  // the change.
  const std::vector<std::string> before = std::exchange(_entries, _bag.getAllEntryIds(_tab));
  // The arguments are evaluated before the exchange, so chosenAfterChange still gets the old
  // choice.
  const std::string last = std::exchange(_chosen, chosenAfterChange(before, _entries, _chosen));
  // Another item has taken the place of a used up one. It has to be tapped first, so that a quick tap doesn't sell or
  // use the wrong item.
  if (_chosen != last) _showsButtons = last.empty();
  showGrid(true);
  showDetail();
}

// refresh keeps the scroll position, so the grid doesn't jump under the player's finger; a new tab
// doesn't keep it. The words for an empty list depend on the tab: tab 2 takes "Talk_bag_2".
void BagMediator::showGrid(bool keepPlace) {
  child("empty").setVisible(_entries.empty());
  setText("empty.tipimg.words", text("Talk_bag_" + std::to_string(static_cast<int>(_tab))));
  view().child<TableView>("list").show(
      _entries.size(), [this](Node& cell, int row) { fillCell(cell, _entries[static_cast<std::size_t>(row - 1)]); },
      keepPlace);
}

void BagMediator::fillCell(Node& node, const std::string& entryId) {
  auto& cell = node.as<Cell>();
  cell.setName(entryId);
  get<IconFactory>().show(cell, entryId, _bag.getItemCount(entryId), {.tips = false});
  // The mark comes from _chosen alone, so set _chosen before the cells are filled.
  cell.setChosen(entryId == _chosen);
  cell.setRedPoint(_bag.isItemHasRedPoint(entryId));
}

void BagMediator::choose(const std::string& entryId) {
  _chosen = entryId;
  _showsButtons = true;
  // Fills the cells again, which moves the mark from the old item to the new one.
  view().child<TableView>("list").reload();
  showDetail();
  refreshRedPoints();
}

void BagMediator::showDetail() {
  const BagEntry* entry = chosen();
  child("detail").setVisible(entry != nullptr);
  // The code below needs an entry, so the hidden panel keeps its old content.
  if (!entry) return;
  const Reward reward{.code = _chosen};
  const RewardSystem& rewards = world().get<RewardSystem>();
  view().child<Sprite>("detail.picture.icon").setPicture(Pictures::icon(rewards.getPicture(reward), 116));
  setText("detail.namelabel", rewards.getName(reward));
  GameStyle::setQualityText(label("detail.namelabel"), entry->item->getQuality());
  setText("detail.numlabel1", "\u00D7" + GameStyle::amountText(entry->count));
  setText("detail.texts.function", rewards.getFunctionDesc(reward));
  const std::string about = entry->item->getDesc();
  setText("detail.texts.desc", about);
  child("detail.texts.line").setVisible(!about.empty());
  child("detail.texts.desc").setVisible(!about.empty());
  // The previous item's text may have been scrolled down; the new one starts at the top.
  view().child<ScrollView>("detail.texts").scrollTo({});
  showButtons(*entry);
}

void BagMediator::showButtons(const BagEntry& entry) {
  const ItemActions actions = ItemActions::of(ItemFacts::of(world(), entry));
  const std::int64_t price = entry.item->getSellNumber();
  // The price and the tip exclude each other: a price of 0 shows the tip.
  child("detail.sellpanel").setVisible(price > 0);
  setText("detail.sellpanel.price", GameStyle::amountText(price));
  child("detail.tiplabel").setVisible(price <= 0);
  // An item without actions has no row of buttons, so the texts get its space.
  const bool any = actions.sell || actions.dissolve || actions.convert || actions.compose || actions.use;
  // With an action, either the buttons or the request to pick the item is visible, never both. A
  // source alone doesn't count as an action here, so such an item shows neither.
  child("detail.buttons").setVisible(any && _showsButtons);
  child("detail.pick").setVisible(any && !_showsButtons);
  child("sellbtn").setVisible(actions.sell);
  child("soulchangebtn").setVisible(actions.dissolve);
  child("compositeuniversalbtn").setVisible(actions.convert);
  child("composebtn").setVisible(actions.compose);
  child("usebtn").setVisible(actions.use);
  child("comefrombtn").setVisible(actions.source);
  refreshUseButton();
}

// Runs every second as well as after each change of the detail panel, so it has to cope with
// nothing being chosen.
void BagMediator::refreshUseButton() {
  const BagEntry* entry = chosen();
  if (!entry) return;
  // Rounded up, so that 0.2 seconds left still count as 1 and the button stays disabled until the
  // wait is over.
  const double wait = std::ceil(world().get<Bag>().secondsToUse(_chosen));
  const std::int64_t recharge = missingRecharge(world(), *entry->item);
  view().child<Button>("usebtn").setEnabled(recharge == 0 && wait <= 0 && _bag.whyNotUsable(*entry->item).empty());
  // A missing recharge comes before the wait, and the wait before the usual word. An item that
  // lacks 30 of recharge and also has to wait shows the 30.
  setText("usebtn", recharge > 0 ? text("IB_Sorvel_UI1", Value::map({{"num", recharge}}))
                    : wait > 0
                        ? TimeUtil::formatTime(kClock, wait)
                        : text(entry->item->getType() == ItemType::kHeroSoulN ? "SoulTampleUI_20" : "Common_Use"));
}

/// Asks even for a single item, because everything that can be sold is also useful.
void BagMediator::onClickSell() {
  if (chosen()) popup(kBagBatchUseSellView, {UseMany::Kind::kForSell, _chosen});
}

// The order of the checks decides what happens. Reasons against the use come first, then the wait,
// then a link to the place where the item is used. Only after these does the type pick a popup,
// and what is left is used at once.
void BagMediator::onClickUse() {
  const BagEntry* entry = chosen();
  if (!entry) return;
  const Item& item = *entry->item;
  if (const std::string why = _bag.whyNotUsable(item); !why.empty()) return showTip(text(why));
  if (const double wait = std::ceil(world().get<Bag>().secondsToUse(_chosen)); wait > 0)
    return showTip(text("ItemCD_Tips", Value::map({{"time", TimeUtil::formatTime(kClock, wait)}})));
  if (const std::string place = placeOfUse(world(), *entry); !place.empty()) {
    openLink(place);
    return;
  }
  const std::string type = item.getType();
  if (type == ItemType::kBoxSelect || type == ItemType::kBoxSelectOpen) return popup(kBoxSelectTipView, {_chosen});
  if (type == ItemType::kHeroSoulN) {
    // While this config entry exists, the popup for essences stays closed and a tip is shown
    // instead.
    if (world().get<GameConfigs>().has("closeHeroSoulEssence")) return showTip(text("SoulTampleTips_7"));
    return popup(kBagHeroSoulResolveView, {UseMany::Kind::kEssence, _chosen});
  }
  // With a threshold of 5, four items use one at once, while five open the popup for choosing a
  // count.
  if (item.canBatchUse() && entry->count >= _bag.getItemBatchUseCount().from)
    return popup(kBagBatchUseSellView, {UseMany::Kind::kForUse, _chosen});
  _bag.tryUseOneItem(_chosen, 1);
}

// There are three ways: soul pieces open a linked popup, hero pieces send a request right away,
// and everything else goes to the popup for combining several.
void BagMediator::onClickCompose() {
  const BagEntry* entry = chosen();
  if (!entry) return;
  const std::string type = entry->item->getType();
  if (type == ItemType::kHeroSoulPiece) {
    openLink(kCombineSoulLink, Value::map({{"id", _chosen}}));
    return;
  }
  if (type != ItemType::kHeroPiece) return popup(kItemBatchCombineView, {_chosen});
  // Copied now, because the entry may be gone from the bag when the callback runs.
  const std::string hero = entry->item->getTargetId()["hero"].text();
  _bag.requestComposeHero(_chosen, bind([this, hero] {
                            push(kRecruitShowHeroView, {.heroData = {.type = RewardType::kHero, .code = hero}});
                          }));
}

void BagMediator::onClickDissolve() {
  const BagEntry* entry = chosen();
  if (!entry) return;
  // The limit is applied before the count is narrowed to int.
  const auto count = static_cast<int>(std::min(entry->count, CountChoice::kMost));
  const Value words = Value::map({{"soulname", entry->item->getName()}, {"num", count}});
  popup(kAlertView,
        {.title = text("Hero_Soul_UI82"),
         .content = text("Hero_Soul_UI83", words),
         .sureBtn = true,
         .cancelBtn = true,
         .notMaskClose = true},
        [this, id = _chosen, count](const AlertAnswer& answer) {
          // Uses the id and count that the question named, even if the selection or the bag has
          // changed since then.
          if (answer.response == AlertResponse::kOK) _bag.requestDecombineSoulItem(id, count);
        });
}

void BagMediator::onClickConvert() { popup(kDebrisUniversalView, {}); }

void BagMediator::onClickSource() {
  const BagEntry* entry = chosen();
  if (!entry) return;
  // Worked out again from the current bag, since the source view needs the amount and the flag
  // from it.
  const ItemActions actions = ItemActions::of(ItemFacts::of(world(), *entry));
  popup(kSourceView, {.id = _chosen, .needNum = actions.needNum, .hasWipeTip = true, .frombag = actions.fromBag});
}

void BagMediator::onUsed(const BagChanged& used) {
  // There may be no popup at all, so the pointer is checked before its name.
  const QelPopupViewMediator* above = client().scene().popups().top();
  // The popup that sells energy shows the gain itself.
  if (above && above->getViewName() == kBuyEnergyView.name) return;
  if (used.rewards.empty()) {
    if (!used.tip.empty()) showTip(used.tip);
    return;
  }
  // The first reward decides how the result is shown: stamina plays its gain with that reward's
  // amount, and any other opens the popup with the whole list.
  const Reward& first = used.rewards.front();
  if (first.code == CurrencyIdKind::kPower) return playEnergyGain(*this, view(), first.amount);
  popup(kGetRewardView, {.rewards = used.rewards});
}

}  // namespace qel
