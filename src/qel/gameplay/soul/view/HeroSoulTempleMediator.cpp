/*
 * Runs the screen where the player gives up souls, pieces and items for a new soul. A choice in
 * the list leads to `showSoul`, which loads the places of the recipe and empties the earlier
 * choices. The selection popup fills `_chosen` for one place, and `refresh` draws the stage from
 * `_places` and `_chosen`. The button turns both into a request, whose callback plays the
 * animation and then shows the new soul.
 */
#include "qel/gameplay/soul/view/HeroSoulTempleMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/gameplay/soul/api.h"
#include "qel/gameplay/soul/controller/SoulOffer.h"
#include "qel/gameplay/soul/view/HeroSoulTempleBagWidget.h"
#include "qel/utils/Audio.h"

namespace qel {

void HeroSoulTempleMediator::enterWithData() {
  // The widget picks its first soul in its constructor without calling back, so `showSoul` is
  // called by hand at the end of this method.
  _bag = &bindWidget<HeroSoulTempleBagWidget>("list", {[this] { showSoul(); }});
  bindWidget<TopInfoWidget>("purse", {.currencyInfo = {std::string(CurrencyIdKind::kGold)}});
  onTap("btn_back", [this] { dismiss(); });
  onTap("stage.btn_info", [this] { popup(kHeroSoulUpTipView, {.soulId = _bag->getSelectSoulId(), .isTemple = true}); });
  onTap("stage.costnode.comparebtn", &HeroSoulTempleMediator::onClickCompare);
  setClickEnv("scroll.touch_panel", "list");
  setClickEnv("icon.touch_panel", "stage.btn_info");
  setClickEnv("costnode.comparebtn", "stage.costnode.comparebtn");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroSoulTempleMediator::refresh);
  showSoul();
}

void HeroSoulTempleMediator::showSoul() {
  // Recipes share keys such as "Item1", so old choices would count for the new soul if they
  // stayed.
  _chosen.clear();
  _places = templePlaces(world(), _bag->getSelectSoulId());
  Node& row = child("stage.slots");
  row.removeChildren();
  // The key becomes the slot's name, by which `refresh` finds it. The tap keeps an index into
  // `_places`, which holds because places and slots are replaced together.
  for (std::size_t i = 0; i < _places.size(); ++i)
    onTap(row.add(child("slot").clone()).setVisible(true).setName(_places[i].key),
          [this, i] { onClickPlace(_places[i]); });
  refresh();
}

// Items are counted in the bag, everything else by what the player has chosen. A place without a
// choice has 0; `find` is used because `[]` would insert an entry, which a const method can't do.
std::int64_t HeroSoulTempleMediator::held(const TemplePlace& place) const {
  if (place.isItem) return get<BagSystem>().getItemCount(place.itemId);
  const auto chosen = _chosen.find(place.key);
  return chosen == _chosen.end() ? 0 : static_cast<std::int64_t>(chosen->second.size());
}

// What other places have taken is handed over as used, so one soul can't fill two places. The
// place's own choices are left out of that list and so remain candidates.
TempleUnits HeroSoulTempleMediator::candidates(const TemplePlace& place) const {
  TempleUnits elsewhere;
  for (const auto& [key, chosen] : _chosen)
    if (key != place.key) elsewhere.insert(elsewhere.end(), chosen.begin(), chosen.end());
  return get<HeroSoulSystem>().unitsLeftFor(place.field, elsewhere);
}

/// Whether one of the chosen souls was raised, since all that was spent on it will be lost.
bool HeroSoulTempleMediator::hasRaisedOne() const {
  // An id without an owned soul gives null and is passed over. The result only changes the hint;
  // it doesn't stop the player.
  for (const auto& [key, units] : _chosen)
    for (const auto& unit : units)
      if (const HeroSoulItem* soul = get<HeroSoulSystem>().getSoulById(unit.id); soul && soul->getLevel() > 1)
        return true;
  return false;
}

// Keeps of each place's choices only those that are still among its candidates, for a sync may
// have taken some away. Places are handled in order, so a later one sees the shortened choices of
// those before it.
void HeroSoulTempleMediator::deselectMissing() {
  for (const TemplePlace& place : _places) {
    if (place.isItem) continue;
    TempleUnits free = candidates(place), left;
    for (const auto& unit : _chosen[place.key]) {
      const auto same = std::ranges::find(free, unit.id, &HeroSoulSystem::TempleUnit::id);
      if (same == free.end()) continue;
      left.push_back(unit);
      // Each match uses up one free unit. If the same id was chosen three times and is now free
      // twice, two of the three stay.
      free.erase(same);
    }
    _chosen[place.key] = std::move(left);
  }
}

void HeroSoulTempleMediator::refresh() {
  // Comes first, because the counts, the hint and the gray button below all rely on the choices.
  deselectMissing();
  const std::string& id = _bag->getSelectSoulId();
  const HeroSoulLibRow& soul = world().config().row<HeroSoulLibRow>(id);
  const bool owned = get<HeroSoulSystem>().getSoulById(id) != nullptr;
  child("stage").setVisible(!id.empty());
  setText("stage.ribbon.name", HeroSoulItem::getName(world(), id));
  int full = 0;
  for (const TemplePlace& place : _places) {
    showPlace(child("stage.slots." + place.key), place);
    if (held(place) >= place.needed) ++full;
  }
  auto& shadow = view().child<Cutout>("stage.soul");
  shadow.setCutout(soulShade(world(), id));
  // At least 1, so that a recipe without places doesn't divide by zero.
  const int pieces = std::max(static_cast<int>(_places.size()), 1);
  // The shadow grows clearer with each full place, from 60 with none to 190 with all. Two of four
  // give 60 + 130 * 2 / 4 = 125, and an owned soul gets 255.
  shadow.setOpacity(owned ? 255 : 60 + 130.0f * static_cast<float>(full) / static_cast<float>(pieces));
  child("stage.costnode.offer").setVisible(!owned);
  child("stage.costnode.comparebtn").setVisible(!owned);
  setText("stage.costnode.hint", text(owned            ? "SoulTemple_Yours"
                                      : hasRaisedOne() ? "SoulTemple_Raised"
                                                       : "SoulTemple_Hint"));
  const Amounts price = soul.price();
  Node& offer = child("stage.costnode.offer");
  offer.removeChildren();
  for (const Amount& cost : price)
    CostWidget::show(client(), offer.add(child("price").clone()).setVisible(true),
                     {.id = cost.id, .amount = cost.amount});
  // Gray buttons can still be tapped and say what is missing.
  auto& light = view().child<Button>("stage.costnode.comparebtn");
  // `price` doesn't include the items of the recipe. They are covered by `full`, since `held`
  // reads them from the bag.
  light.setGray(!world().get<Bag>().covers(price) || full < static_cast<int>(_places.size()));
  PriceGuard::cover(client(), light).setPrice(price);
  // The marks for ready and owned souls in the list may have changed with the same sync.
  _bag->refreshView();
}

void HeroSoulTempleMediator::showPlace(Node& slot, const TemplePlace& place) {
  const bool owned = get<HeroSoulSystem>().getSoulById(_bag->getSelectSoulId()) != nullptr;
  // For an owned soul each place counts as full, though nothing is chosen.
  const std::int64_t have = owned ? place.needed : held(place);
  const bool enough = have >= place.needed;
  Cell& cell = slot.child<Cell>("item");
  showTemplePlace(cell, get<IconFactory>(), place);
  cell.setTouchable(false);
  cell.setChosen(enough && !owned);
  // Some places take any soul with a certain number of stars. They get a red point only when the player has more such
  // souls than the place needs.
  const std::int64_t few = place.field["type"].view() == "SoulStar" ? place.needed : have;
  // With 3 needed and 1 chosen, a "SoulStar" place wants at least 4 candidates, any other at least
  // 2, that is, one more than is chosen. The whole soul must also be ready to be made.
  cell.setRedPoint(!place.isItem && !enough && static_cast<std::int64_t>(candidates(place).size()) > few &&
                   get<HeroSoulSystem>().canSoulTempleCompare(_bag->getSelectSoulId()));
  slot.child<Panel>("count").setLook(enough ? "lit flat" : "plum flat");
  Label& count = slot.child<Label>("count.number");
  count.setStyle(Skin::text(enough ? "number small" : "number small bad", enough ? Surface::Lit : Surface::Night));
  const std::string needed = GameStyle::amountText(place.needed);
  // An owned soul shows just the amount, such as "×3", and any other what is there against it,
  // such as "1/3".
  count.setText(owned ? "×" + needed : GameStyle::amountText(have) + "/" + needed);
  slot.child<Label>("plate.title").setText(place.name);
}

void HeroSoulTempleMediator::onClickPlace(const TemplePlace& place) {
  if (get<HeroSoulSystem>().getSoulById(_bag->getSelectSoulId())) return;
  if (place.isItem) return popup(kSourceView, {.id = place.itemId, .needNum = place.needed, .hasWipeTip = true});
  // The list also shows souls that heroes wear, so that nobody looks for them in vain.
  TempleUnits shown = candidates(place);
  // These go into the shown list alone, so the counts that other methods take from `candidates`
  // stay the same.
  for (const auto& unit : get<HeroSoulSystem>().templeCandidates(place.field))
    if (const HeroSoulItem* soul = get<HeroSoulSystem>().getSoulById(unit.id); soul && soul->getUseCount() > 0)
      shown.push_back(unit);
  // The key is copied, since `place` refers into `_places`, which `showSoul` may replace before
  // the answer comes. A cancelled popup leaves the choice alone.
  popup(kHeroSoulTempleSelectTipView, {_chosen[place.key], std::move(shown), place.needed, place.shownSoul},
        [this, key = place.key](const TempleChosen& answer) {
          if (answer.confirmed) _chosen[key] = answer.selectList;
          refresh();
        });
}

// Sends the request only after two checks. The first place with too few chosen souls or pieces
// ends it with a tip; items and price are gathered and checked together afterwards.
void HeroSoulTempleMediator::onClickCompare() {
  Amounts costs;
  std::map<std::string, std::vector<std::string>> given;
  for (const TemplePlace& place : _places) {
    if (place.isItem) {
      // Items join the costs and are not named in `given`, which holds only what the player chose,
      // under the key of its place.
      costs.push_back({place.itemId, place.needed});
      continue;
    }
    if (held(place) < place.needed) {
      get<Audio>().play("Se_Ty_Error");
      return showTip(text("SoulTampleUI_21"));
    }
    for (const auto& unit : _chosen[place.key]) given[place.key].push_back(unit.id);
  }
  // A copy, because the player may choose another soul before the answer arrives and the animation
  // ends.
  const std::string soul = _bag->getSelectSoulId();
  for (const Amount& price : world().config().row<HeroSoulLibRow>(soul).price()) costs.push_back(price);
  if (!get<BagSystem>().checkCostEnough(costs, Shortage::Source)) return;
  get<HeroSoulSystem>().requestHeroSoulCompare(
      soul, given, bind([this, soul] { runCompareAnim([this, soul] { popup(kGetHeroSoulShowTipView, {soul}); }); }));
}

/// The chosen pieces vanish, the stage shakes, and the shadow of the new soul grows.
void HeroSoulTempleMediator::runCompareAnim(std::function<void()> done) {
  get<Audio>().play("Se_Effect_Unlock");
  // Each slot narrows to nothing in 0.2 seconds, stays away for 0.6 and returns in 0.2, one second
  // in all.
  for (const auto& slot : child("stage.slots").children())
    slot->run(sequence({scaleTo(0.2f, Vec2{0, 1}).eased(Ease::inQuad), delay(0.6f), scaleTo(0.2f, Vec2{1, 1})}));
  // The delay lets the slots vanish before the shaking begins.
  child("stage").run(sequence({delay(0.3f), rock(10, 8)}));
  // Three steps of 0.3 seconds each, so `done` runs after 0.9 seconds. It hangs on this sequence
  // alone and doesn't wait for the slots.
  child("stage.soul")
      .run(sequence({scaleTo(0.3f, 1.12f).eased(Ease::outBack), delay(0.3f), scaleTo(0.3f, 1),
                     call(bind([done = std::move(done)] { done(); }))}));
}

}  // namespace qel
