/*
 * Turns touches on a row of item tiles into items fed to a hero. beginPress() decides what the
 * press means and resets its totals; for items in stock it also starts a timer, after which
 * giveWhileHeld() and giveNextBatch() schedule one batch after another. Each item passes through
 * giveOne(), which asks HeroFeeding and stops the chain when it refuses. The timed actions share
 * one tag, so stop() ends them together, and `_heldTile` tells onTouch() which tile's touch still
 * counts.
 */
#include "qel/gameplay/hero/view/EatItemWidget.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Stage.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/controller/FeedPace.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {
// Tag of the actions that run while an item is held.
constexpr int kHoldTag = 7104;
// Seconds of holding before more than one item is given.
constexpr float kHoldDelay = 0.3f;
}  // namespace

EatItemWidget::EatItemWidget(Client& client, Node& row, Data data) : BaseWidget(client, row), _data(std::move(data)) {
  const Node& pattern = row.child("drink");
  for (const HeroFeeding::ExpItem& item : _data.feeding->expItems()) {
    if (item.kind != _data.kind) continue;
    Node& tile = row.add(pattern.clone());
    // The name is the item's id: refresh(), beginPress() and giveOne() find item and tile through
    // it.
    tile.setVisible(true).setName(item.id);
    keep(tile.child("item").touched().connect([this, &tile](Node&, const Touch& touch) { onTouch(tile, touch); }));
    _tiles.push_back(&tile);
  }
  refresh();
}

void EatItemWidget::refresh() {
  for (Node* tile : _tiles) {
    const HeroFeeding::ExpItem& item = _data.feeding->expItem(tile->name());
    Cell& cell = tile->child<Cell>("item");
    get<IconFactory>().show(cell, item.id, item.left, {.tips = false, .size = cell.size().width});
    cell.setCount(item.left > 0 ? GameStyle::amountText(item.left) : "");
    cell.setGray(item.left <= 0);
    cell.setRedPoint(_hasRedPoints && item.left > 0);
    tile->child("empty").setVisible(item.left <= 0);
    tile->child<Label>("exp").setText(
        text("StrengthenExpTitle_Text", Value::map({{"exp", GameStyle::amountText(item.exp)}})));
  }
}

void EatItemWidget::setNews(bool hasNews) {
  if (_hasRedPoints == hasNews) return;
  _hasRedPoints = hasNews;
  refresh();
}

void EatItemWidget::onTouch(Node& tile, const Touch& touch) {
  if (touch.phase == Touch::Phase::Began) beginPress(tile);
  // Events are dropped once release() has cleared the held tile, or when a second finger has begun
  // a press on another tile.
  if (_heldTile != &tile) return;
  // Sliding off the tile ends the press for good. Coming back doesn't resume it, because that
  // takes a new Began.
  if (touch.phase == Touch::Phase::Canceled || !tile.hits(tile.fromWorld(touch.at))) return release();
  if (touch.phase != Touch::Phase::Ended) return;
  release();
  if (_tap == Tap::Buy) {
    // A player who holds an item down wants to give it to the hero, not to buy more.
    if (client().clock().seconds() - _pressTime > kHoldDelay) return showTip(text("Hero_CupEmpty"));
    return popup(kBuyEatItemView, {_itemId, _data.feeding->heroId()});
  }
  // Shown only now, because tips go when a touch ends.
  if (_tap == Tap::LevelTooLow)
    return showTip(text("Strenghten_Text170",
                        Value::map({{"level", world().config().constant("Hero_BuyExp")[_itemId]["Level"]}})));
  if (_tap == Tap::Give) {
    giveOne();
    // The player has no more of this item. Taps that follow quickly must not open the popup for buying.
    if (tapOn(_itemId) != Tap::Give) client().stage().protect(tile);
  }
  // Nothing is reported for a press that gave no item.
  if (_exp > 0) _data.pressEnded(_exp);
}

void EatItemWidget::beginPress(Node& tile) {
  // A chain from an earlier press may still be running, and it would go on with the new `_itemId`.
  stop();
  get<HeroSystem>().closeRedPointBySpStageInLevelView(_data.feeding->heroId());
  _heldTile = &tile;
  _pressTime = client().clock().seconds();
  _itemId = tile.name();
  _count = 0;
  _exp = 0;
  // Fixed for the whole press: if the last item is used up while the player holds the tile,
  // letting go doesn't open the popup for buying.
  _tap = tapOn(_itemId);
  if (_tap == Tap::Give) view().run(callAfter(kHoldDelay, [this] { giveWhileHeld(); }).tagWith(kHoldTag));
}

EatItemWidget::Tap EatItemWidget::tapOn(const std::string& itemId) const {
  // Stock comes first, so the player's level matters only for an item that has run out. With a
  // required level of 10, a player at 10 can buy, and one at 9 is told the level.
  if (_data.feeding->expItem(itemId).left > 0) return Tap::Give;
  const Value& offer = world().config().constant("Hero_BuyExp")[itemId];
  return get<DevelopSystem>().getPlayerLevel() >= offer["Level"].integer() ? Tap::Buy : Tap::LevelTooLow;
}

void EatItemWidget::giveWhileHeld() {
  if (giveOne()) giveNextBatch();
}

/// Gives the next batch after an interval that depends on how many items were given. When a batch reaches a threshold
/// of FeedPace, the rest of it waits for the new interval.
void EatItemWidget::giveNextBatch() {
  // Read anew for each batch, because the items given so far may have raised the hero's level.
  const int level = _data.feeding->afterFeeding().level;
  const auto row = world().config().row<"ExpConsume">(_itemId);
  const auto wait = static_cast<float>(FeedPace(row, level).interval(_count));
  view().run(callAfter(wait, [this, row, level] {
               const FeedPace pace(row, level);
               // The batch size is taken once, at the start. With a batch of 5, 8 items given and
               // a threshold at 10, two items are given, and the other three wait for the interval
               // that belongs to 10.
               for (int left = pace.batch(_count); left > 0; --left) {
                 // giveOne() has already stopped the chain, and scheduling another batch here
                 // would start it again.
                 if (!giveOne()) return;
                 if (pace.isThreshold(_count)) break;
               }
               giveNextBatch();
             }).tagWith(kHoldTag));
}

bool EatItemWidget::giveOne() {
  // Feeding comes first, because the totals, the tile and the callback must only reflect items
  // that the hero has accepted.
  const HeroFeeding::Refusal refused = _data.feeding->feed(_itemId);
  if (refused != HeroFeeding::Refusal::None) {
    // Without this, a held item would be refused again at the next interval.
    stop();
    explain(refused);
    return false;
  }
  ++_count;
  _exp += _data.feeding->expItem(_itemId).exp;
  refresh();
  get<Audio>().play("Se_Effect_Use");
  // When the finger lifts, release() has cleared `_heldTile` before this runs, so the tile is
  // found by the item's id.
  Node& cell = _heldTile ? _heldTile->child("item") : view().child(_itemId + ".item");
  // The scales are absolute, so quick repeats start from 0.9 each time instead of shrinking the
  // cell further.
  cell.setScale(0.9f);
  cell.run(scaleTo(0.14f, 1).eased(Ease::outBack));
  // The callback gets the `item` cell inside the tile, after stock and totals are up to date.
  _data.itemGiven(cell, _itemId);
  return true;
}

void EatItemWidget::stop() { view().stopActionsByTag(kHoldTag); }

void EatItemWidget::release() {
  stop();
  // From here on, onTouch() ignores the rest of this touch.
  _heldTile = nullptr;
}

void EatItemWidget::explain(HeroFeeding::Refusal refusal) {
  // Changes only the text for Limit: it applies to a row of normal items once the player has
  // reached the configured level.
  const bool moreWithSpecial =
      _data.kind == StrengCostExpItemType::kNormal &&
      get<DevelopSystem>().getPlayerLevel() >= world().config().constant("Hero_BuyExp_Level").integer();
  switch (refusal) {
    case HeroFeeding::Refusal::NothingLeft:
      return showTip(text("Strenghten_Text168"));
    case HeroFeeding::Refusal::TopLevel:
      return showTip(text("StrengthenLevelMax_Text"));
    case HeroFeeding::Refusal::Limit:
      return showTip(text(moreWithSpecial ? "Strenghten_Text171" : "Strenghten_Text8"));
    case HeroFeeding::Refusal::None:
      return;
  }
}

}  // namespace qel
