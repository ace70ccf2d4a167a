/*
 * Shows one hero's page of the collection: a figure that speaks in a bubble, and three tabs with
 * foods, secrets and stories. enterWithData() stores the hero's id, builds the fixed parts and
 * binds the events; refresh() then rebuilds the list of the open tab from the hero's collection
 * state. Taps send requests or open popups and don't change the list themselves. The new state
 * appears when the player's data has been synchronized.
 */
#include "qel/gameplay/collection/view/CharacterFavorMediator.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

void CharacterFavorMediator::enterWithData(const CharacterFavor& data) {
  _heroId = data.heroId;
  // Everything below needs the hero's state. Closing waits for a later turn, so the view isn't
  // dismissed in the middle of being entered.
  if (!get<CollectionSystem>().getCollection().getHeroState(_heroId)) return after(0, [this] { dismiss(); });
  showTopInfo(*this, text(_heroId + "_Name"), {CurrencyIdKind::kForage, CurrencyIdKind::kGold});
  _figure = &child("stage").make<Figure>(_heroId, 1.7f);
  _figure->setPosition(child("stage").size().width / 2, 0);
  onTap("stage", [this] { say(hero().getConfig()["Hello"]); });
  onTap("btn_gift", [this] { get<CollectionSystem>().requestBirthdayGift(_heroId); });
  onTap("btn_kitchen", [this] { popup(kCollectionFoodExchangeView); });
  // The tabs differ only in text, picture and the question behind their red point, which is passed
  // as a pointer to a member function. It is asked anew at each call, for the hero in `_heroId`.
  const auto tab = [this](const char* name, const char* icon, bool (CollectionSystem::*news)(std::string_view) const) {
    return TabItem{.tabText = text(name), .picture = icon, .redPointFunc = [this, news] {
                     return (get<CollectionSystem>().*news)(_heroId);
                   }};
  };
  bindWidget<TabBtnWidget>(
      "tabs", {.btnDatas = {tab("Collect_Favour_Treats", "IR_Forage", &CollectionSystem::isHeroPhaseCanUnlock),
                            tab("Collect_Favour_Secrets", "letter", &CollectionSystem::isHeroCanGetSecretReward),
                            tab("Collect_Favour_Stories", "book", &CollectionSystem::isHeroStoryCanUnlock)},
               .onClickTab =
                   [this](int open) {
                     // The position of the tab is cast straight to the enum, so the order of
                     // `btnDatas` must match the order of `Tab`.
                     _tab = static_cast<Tab>(open);
                     refresh();
                   },
               .selected = data.tabType});
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &CharacterFavorMediator::refresh);
  // Only the celebration happens here; the list is rebuilt by the synchronization event above.
  mapEvent<HeroChanged>(EVT_COLLECT_UNLOCKFAVOR_SUCC, [this](const auto&) { onFoodMade(); });
  say(hero().getConfig()["Hello"]);
}

void CharacterFavorMediator::say(const Value& lines) {
  // The random number counts from 1, so with three lines a 3 picks index 2.
  const int line = world().random().random(static_cast<int>(lines.size()));
  setText("bubble.text", text(lines.at(static_cast<std::size_t>(line - 1)).view()));
  Node& bubble = child("bubble");
  // A bubble from an earlier line may still be running; its fade and hide would otherwise cut the
  // new line short. One line takes 4 seconds in all: 0.2, 3.5 and 0.3.
  bubble.stopActions();
  bubble.setVisible(true).setOpacity(0);
  bubble.run(sequence({fadeIn(0.2f), delay(3.5f), fadeOut(0.3f), hide()}));
}

void CharacterFavorMediator::onFoodMade() {
  _figure->play("win");
  say(hero().getConfig()["Thank"]);
  // At the hero's feet, because in its usual place the number would hide a treat.
  const Rect hero = child("stage").worldBounds();
  // Null when there is no change to show. The stage's bounds are in world coordinates and are
  // converted to those of this view before placing.
  if (const CombatChangeWidget* change = get<DevelopSystem>().checkCombatChange(*this))
    placeAt(change->view(), view().fromWorld({hero.center().x, hero.y}));
}

void CharacterFavorMediator::refresh() {
  child("btn_gift").setVisible(hero().canGetBirthdayGift());
  auto& scroll = view().child<ScrollView>("list");
  // The rows are made from scratch each time; without this, every synchronization would append a
  // second set.
  scroll.content().removeChildren();
  if (_tab == Tab::kFoods)
    showFoods(scroll.content());
  else
    showTexts(scroll.content(), _tab == Tab::kSecrets);
}

void CharacterFavorMediator::showFoods(Node& list) {
  for (int phase = 1; phase <= hero().getMaxPhase(); ++phase) {
    const Value& config = hero().getConfig()["Phase"].at(static_cast<std::size_t>(phase - 1));
    // Rows are clones of a template node in the layout. Each gets its own name, such as "phase2",
    // to tell it from its siblings.
    Node& row = list.add(child("phase").clone());
    row.setVisible(true).setName("phase" + std::to_string(phase));
    const bool open = phase <= hero().getCurPhase();
    const std::string gives = SkillPrototype::getEffectDescByEffectId(world(), config["attr"].view(), 1);
    row.child<Label>("gives").setText(text("Collect_PhaseGives", Value::map({{"desc", gives}})));
    // An open phase needs no hint. For a closed one the quality is divided by 10 to form the text
    // key: 40 gives "Quality_4".
    row.child<Label>("at").setText(
        open ? ""
             : text("Collect_PhaseAt",
                    Value::map({{"quality", text("Quality_" + std::to_string(config["quality"].integer() / 10))}})));
    row.child("done").setVisible(hero().isPhaseDone(phase));
    for (const Value& id : config["id"].items()) {
      const std::string food = id.text();
      Node& foodNode = row.child("foods").add(child("food").clone());
      foodNode.setVisible(true).setName(food);
      const CollectLockType status = hero().getPhaseStatusById(food);
      const auto dish = world().config().row<"CollectPhase">(food);
      Cell& cell = foodNode.child<Cell>("dish");
      cell.setIcon(dish["PhaseImg"].view());
      // A made food takes the phase number as its quality, so one of phase 3 is shown with quality
      // 3; the others get 0.
      cell.setQuality(status == CollectLockType::kUnlock ? phase : 0);
      cell.setLocked(status == CollectLockType::kLock);
      // Stricter than the status: the food must be ready to make and its price covered by the bag.
      cell.setRedPoint(hero().foodStep(food).possible(world().get<Bag>()));
      foodNode.child<Label>("title").setText(text(dish["ItemName"].view()));
      // `food` and `status` are copied, as the tap comes long after the loop has ended. The copied
      // status stays current because refresh() replaces the row. Foods already made open the popup
      // too.
      onTap(foodNode, [this, food, status] {
        if (status == CollectLockType::kLock) return showTip(text("Collect_TreatLocked"));
        popup(kFoodMakePopView, {_heroId, food});
      });
    }
  }
}

/// Lists the hero's secrets or stories. Locked ones say what unlocks them.
void CharacterFavorMediator::showTexts(Node& list, bool secrets) {
  // Counts from 1, so the number in a secret's hint is also the phase that unlocks it.
  int number = 0;
  for (const Value& id : (secrets ? hero().getConfig()["Secret"] : hero().getConfig()["Story"]).items()) {
    const std::string words = id.text();
    ++number;
    const CollectLockType status = secrets ? hero().getSecretStatus(words) : hero().getStoryStatus(words);
    Node& row = list.add(child("words").clone());
    row.setVisible(true).setName(words);
    const std::string hint = secrets ? text("Collect_SecretAt", Value::map({{"num", number}}))
                                     : text("Collect_StoryAt", Value::map({{"star", hero().getStoryStar(words)}}));
    // An entry that is ready but not yet claimed still shows its hint, with the button in place of
    // the lock. Its words appear once it is unlocked.
    row.child<Label>("text").setText(status == CollectLockType::kUnlock ? text(words) : hint);
    row.child("lock").setVisible(status == CollectLockType::kLock);
    row.child("btn_listen").setVisible(status == CollectLockType::kCanUnlock);
    onTap(row.child("btn_listen"), [this, words, secrets] {
      if (secrets) return get<CollectionSystem>().requestSecretReward(_heroId, words);
      get<CollectionSystem>().requestUnlockStory(_heroId, words);
    });
  }
}

}  // namespace qel
