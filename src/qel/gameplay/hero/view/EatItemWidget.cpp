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
constexpr int kPouring = 7104;
// Seconds of holding before more than one item is given.
constexpr float kUntilPouring = 0.3f;
}  // namespace

EatItemWidget::EatItemWidget(Client& client, Node& row, Data data) : BaseWidget(client, row), _data(std::move(data)) {
  const Node& pattern = row.child("drink");
  for (const HeroFeeding::ExpItem& drink : _data.feeding->expItems()) {
    if (drink.kind != _data.kind) continue;
    Node& tile = row.add(pattern.clone());
    tile.setVisible(true).setName(drink.id);
    keep(tile.child("item").touched().connect([this, &tile](Node&, const Touch& touch) { onTouch(tile, touch); }));
    _tiles.push_back(&tile);
  }
  refresh();
}

void EatItemWidget::refresh() {
  for (Node* tile : _tiles) {
    const HeroFeeding::ExpItem& drink = _data.feeding->expItem(tile->name());
    Cell& cell = tile->child<Cell>("item");
    get<IconFactory>().show(cell, drink.id, drink.left, {.tips = false, .size = cell.size().width});
    cell.setCount(drink.left > 0 ? GameStyle::amountText(drink.left) : "");
    cell.setGray(drink.left <= 0);
    cell.setRedPoint(_hasNews && drink.left > 0);
    tile->child("empty").setVisible(drink.left <= 0);
    tile->child<Label>("exp").setText(
        text("StrengthenExpTitle_Text", Value::map({{"exp", GameStyle::amountText(drink.exp)}})));
  }
}

void EatItemWidget::setNews(bool hasNews) {
  if (_hasNews == hasNews) return;
  _hasNews = hasNews;
  refresh();
}

void EatItemWidget::onTouch(Node& tile, const Touch& touch) {
  if (touch.phase == Touch::Phase::Began) begin(tile);
  if (_pressed != &tile) return;
  if (touch.phase == Touch::Phase::Canceled || !tile.hits(tile.fromWorld(touch.at))) return release();
  if (touch.phase != Touch::Phase::Ended) return;
  release();
  if (_verdict == Verdict::MayBuy) {
    // Who holds an item down wants to give it to the hero, not to buy more.
    if (client().clock().seconds() - _since > kUntilPouring) return showTip(text("Hero_CupEmpty"));
    return popup(kBuyEatItemView, {_itemId, _data.feeding->heroId()});
  }
  // Shown only now, because tips go when a touch ends.
  if (_verdict == Verdict::TooYoung)
    return showTip(text("Strenghten_Text170",
                        Value::map({{"level", world().config().constant("Hero_BuyExp")[_itemId]["Level"]}})));
  if (_verdict == Verdict::MayDrink) {
    drinkOne();
    // That was the last of these items. Taps that follow quickly must not open the popup for buying.
    if (judge(_itemId) != Verdict::MayDrink) client().stage().protect(tile);
  }
  if (_exp > 0) _data.pressed(_exp);
}

void EatItemWidget::begin(Node& tile) {
  stop();
  get<HeroSystem>().closeRedPointBySpStageInLevelView(_data.feeding->heroId());
  _pressed = &tile;
  _since = client().clock().seconds();
  _itemId = tile.name();
  _count = 0;
  _exp = 0;
  _verdict = judge(_itemId);
  if (_verdict == Verdict::MayDrink) view().run(callAfter(kUntilPouring, [this] { pour(); }).tagWith(kPouring));
}

EatItemWidget::Verdict EatItemWidget::judge(const std::string& itemId) const {
  if (_data.feeding->expItem(itemId).left > 0) return Verdict::MayDrink;
  const Value& offer = world().config().constant("Hero_BuyExp")[itemId];
  return get<DevelopSystem>().getPlayerLevel() >= offer["Level"].integer() ? Verdict::MayBuy : Verdict::TooYoung;
}

void EatItemWidget::pour() {
  if (drinkOne()) pourOn();
}

/// Gives the next batch after an interval that depends on how many items were given. When a batch reaches a threshold
/// of FeedPace, the rest of it waits for the new interval.
void EatItemWidget::pourOn() {
  const int level = _data.feeding->fed().level;
  const auto row = world().config().row<"ExpConsume">(_itemId);
  const auto wait = static_cast<float>(FeedPace(row, level).interval(_count));
  view().run(callAfter(wait, [this, row, level] {
               const FeedPace pace(row, level);
               for (int left = pace.batch(_count); left > 0; --left) {
                 if (!drinkOne()) return;
                 if (pace.isThreshold(_count)) break;
               }
               pourOn();
             }).tagWith(kPouring));
}

bool EatItemWidget::drinkOne() {
  const HeroFeeding::Refusal refused = _data.feeding->feed(_itemId);
  if (refused != HeroFeeding::Refusal::None) {
    stop();
    explain(refused);
    return false;
  }
  ++_count;
  _exp += _data.feeding->expItem(_itemId).exp;
  refresh();
  get<Audio>().play("Se_Effect_Use");
  Node& cell = _pressed ? _pressed->child("item") : view().child(_itemId + ".item");
  cell.setScale(0.9f);
  cell.run(scaleTo(0.14f, 1).eased(Ease::outBack));
  _data.drunk(cell, _itemId);
  return true;
}

void EatItemWidget::stop() { view().stopActionsByTag(kPouring); }

void EatItemWidget::release() {
  stop();
  _pressed = nullptr;
}

void EatItemWidget::explain(HeroFeeding::Refusal refusal) {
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
