/*
 * Lets the player feed exp items to a hero and shows the result before the server has confirmed
 * it. Both shelves work on the same `_feeding`, which tells the level and experience the hero will
 * have after what was given. A repeating call to followFeeding moves `_bar` towards that result,
 * and the bar, the level caption and the attributes are drawn from `_bar`, not from the hero.
 * Given items go out in one batch per kind, and each answer is handed back to `_feeding` before
 * the page is drawn again.
 */
#include "qel/gameplay/hero/view/StrengthenLevelMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TextFloatWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/hero/view/EatItemWidget.h"
#include "qel/gameplay/hero/view/HeroAttrWidget.h"
#include "qel/gameplay/hero/view/HeroStageWidget.h"
#include "qel/utils/Audio.h"

namespace qel {

using Kind = StrengCostExpItemType;

// The feeding is started before the shelves are bound, as both get a pointer to it. refreshView
// needs the shelves and `_attributes`, so it comes after them.
void StrengthenLevelMediator::setupView() {
  _feeding.start(heroId());
  _attributes = &bindWidget<HeroAttrWidget>("attributes");
  const auto itemGiven = [this](Node& tile, const std::string& itemId) { onItemGiven(tile, itemId); };
  const auto pressEnded = [this](std::int64_t exp) {
    screen().getTextFloatWidget().floatText(text("Hero_ExpGained", Value::map({{"num", GameStyle::amountText(exp)}})),
                                            "gold");
  };
  _normal = &bindWidget<EatItemWidget>("shelf", {&_feeding, Kind::kNormal, itemGiven, pressEnded});
  _special = &bindWidget<EatItemWidget>("special_shelf", {&_feeding, Kind::kSpecial, itemGiven, pressEnded});
  onTap("foot.btn_special", [this] {
    get<Audio>().play("Se_Click_Common_2");
    showItems(!_special->isVisible());
  });
  onTap("foot.btn_source", [this] { popup(kSourceView, {.id = _feeding.expItems().front().id, .hasWipeTip = true}); });
  mapEvent(EVT_SENDHEROUPSENDMESS_SUCC, &StrengthenLevelMediator::sendChangeLevelMessage);
  mapEvent(EVT_RESIGN_ACTIVE, &StrengthenLevelMediator::sendChangeLevelMessage);
  mapEvent(EVT_BUYEXPITEM_SUCC, &StrengthenLevelMediator::refreshByData);
  mapEvent(EVT_HEROLEVELUP_SUCC, &StrengthenLevelMediator::refreshByData);
  setClickEnv("strengthen.level.pos1", _normal->tile(1).child("item"));
  every(0, [this] { followFeeding(); });
  refreshView();
  notifyWaiting("enter_strengthen_level_view");
}

/// Shows the hero that is on the screen now. The exp items that were given to the hero before him are sent already.
void StrengthenLevelMediator::refreshView() {
  if (_feeding.heroId() != heroId()) {
    _feeding.start(heroId());
    _attributes->forget();
  }
  const HeroGrowth::ExpResult now = _feeding.afterFeeding();
  // The bar is set straight to the result, so that it doesn't travel there from the last hero's
  // level. showItems draws it through refreshByData, so it has to be right before that.
  _bar = {now.level, now.exp};
  showItems(false);
  showLevel(false);
}

/// Called when the server has changed the hero or the bag. The experience bar moves on from where it is.
void StrengthenLevelMediator::refreshByData() {
  _feeding.refresh();
  _normal->refresh();
  _special->refresh();
  const HeroSystem& heroes = get<HeroSystem>();
  setNews(heroes.hasRedPointByLevel(heroId()) || heroes.hasRedPointBySpStageInLevelView(heroId()));
  showBar();
}

void StrengthenLevelMediator::setNews(bool hasNews) {
  _normal->setNews(hasNews);
  _special->setNews(hasNews);
  // From this player level on, the button for the special shelf shows. Below it, the source button
  // can appear instead, when no normal items are left, so the two are never visible together.
  const bool special =
      get<DevelopSystem>().getPlayerLevel() >= world().config().constant("Hero_BuyExp_Level").integer();
  child("foot.btn_special").setVisible(special);
  child("foot.btn_special.news").setVisible(hasNews && !_special->isVisible() && _feeding.hasLeft(Kind::kSpecial));
  child("foot.btn_source").setVisible(!special && !_feeding.hasLeft(Kind::kNormal));
}

void StrengthenLevelMediator::showItems(bool special) {
  // Both shelves are released before the batches are taken and before one of them is hidden;
  // willBeLeft keeps the same order.
  _normal->release();
  _special->release();
  sendChangeLevelMessage();
  _normal->setVisible(!special);
  _special->setVisible(special);
  setText("foot.btn_special", text(special ? "Hero_NormalDrinks" : "StrenghtenSpecialLevelUp_Text"));
  refreshByData();
}

/// Shows a hint: why the next level can't come yet, what happens to the experience until then, or how to feed the hero.
void StrengthenLevelMediator::showHint() {
  // The first case that fits wins. On the normal shelf, below the highest level, a hero and player
  // at level 30 get "Hero_ExpEnds" with an empty pool and "Hero_ExpWaits" for level 31 with a pool
  // of 500.
  const HeroGrowth::ExpResult now = _feeding.afterFeeding();
  const bool isHighest = get<HeroSystem>().getNeedExpByLevel(now.level) == 0;
  const bool canRise = now.level < get<DevelopSystem>().getPlayerLevel();
  const char* hint = _special->isVisible() ? "Strenghten_Text167"
                     : isHighest           ? "StrengthenLevelMax_Text"
                     : now.pool == 0       ? canRise ? "Hero_HoldToPour" : "Hero_ExpEnds"
                     : canRise             ? "Hero_ExpFollows"
                                           : "Hero_ExpWaits";
  const Value above = world().config().constant("Hero_ExpSPItemLevel");
  setText("foot.hint", text(hint, Value::map({{"num", GameStyle::amountText(now.pool)},
                                              {"level", _special->isVisible() ? above : Value(now.level + 1)}})));
}

void StrengthenLevelMediator::willBeLeft() {
  _normal->release();
  _special->release();
  sendChangeLevelMessage();
}

void StrengthenLevelMediator::sendChangeLevelMessage() {
  send(Kind::kNormal);
  send(Kind::kSpecial);
}

void StrengthenLevelMediator::send(Kind kind) {
  // The batch carries its own hero id, and the callback keeps a copy of it, so the answer fits the
  // right hero even when the page shows another one by then. An empty batch sends nothing, so
  // callers needn't check first.
  const HeroFeeding::Batch batch = _feeding.takeBatch(kind);
  if (batch.items.empty()) return;
  get<HeroSystem>().useExpItems(batch.heroId, batch.items, kind, bind([this, batch] {
                                  _feeding.answered(batch);
                                  refreshByData();
                                }));
}

void StrengthenLevelMediator::onItemGiven(Node& tile, const std::string& itemId) {
  setNews(false);
  constexpr double kBetweenFlights = 0.12;
  const double now = client().clock().seconds();
  // Only the picture is skipped. Items given at 10.00, 10.05 and 10.13 seconds start two flights,
  // for the first and the third.
  if (now - _lastFlight < kBetweenFlights) return;
  _lastFlight = now;
  const Rect area = tile.worldBounds();
  screen().getHeroShowWidget().flyToHero(get<IconFactory>().createPic(itemId),
                                         {area.x + area.width / 2, area.y + area.height / 2});
}

void StrengthenLevelMediator::followFeeding() {
  // While this page is hidden, the screen may show another hero.
  if (!hero() || !view().shown()) return;
  const int before = _bar.level;
  // The experience needed is that of the level the bar shows now, not of the level it is heading
  // for. A resting bar draws nothing.
  const ExpBar::Step step = _bar.follow(_feeding.afterFeeding(), get<HeroSystem>().getNeedExpByLevel(_bar.level));
  if (step == ExpBar::Step::Rests) return;
  showBar();
  // The level falls when the server has refused an item.
  if (_bar.level != before) showLevel(step == ExpBar::Step::LevelUp);
}

void StrengthenLevelMediator::showBar() {
  // A need of 0 means the highest level, with a full bar and no division. Otherwise 150 of 600
  // gives 25 percent.
  const std::int64_t need = get<HeroSystem>().getNeedExpByLevel(_bar.level);
  view()
      .child<Bar>("level.bar")
      .setPercent(need > 0 ? 100.0f * static_cast<float>(_bar.exp) / static_cast<float>(need) : 100);
  setText("level.exp",
          need > 0 ? GameStyle::amountText(_bar.exp) + " / " + GameStyle::amountText(need) : text("Common_Max"));
  showHint();
}

void StrengthenLevelMediator::showLevel(bool hasRisen) {
  Hero* shown = hero();
  if (!shown) return;
  setText("level.caption", text("Hero_LevelNum", Value::map({{"level", _bar.level}})));
  // The numbers are worked out for the level in the bar, which may be ahead of the hero's own
  // until the server has answered. At the highest level there is no next set to compare with.
  const HeroNumbers now = HeroNumbers::with(*shown, Value::map({{"level", _bar.level}}));
  const HeroNumbers next = HeroNumbers::with(*shown, Value::map({{"level", _bar.level + 1}}));
  _attributes->show(now, get<HeroSystem>().getNeedExpByLevel(_bar.level) > 0 ? &next : nullptr);
  screen().previewViewByLevelUp(_bar.level, hasRisen);
}

}  // namespace qel
