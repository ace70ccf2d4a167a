/*
 * Fills the screen after a lost fight and decides where the player goes next. enterWithData()
 * keeps the fight in _data, and later steps look the point up again by its id. There may be no
 * point, and then the retry button and the stamina line are hidden. The OK button, the tips, the
 * button for getting stronger and a tap beside the card all go through leave(), while a retry goes
 * straight to StageSystem.
 */
#include "qel/gameplay/stage/view/NewStageLoseMediator.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/GameConfigs.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/playerinfo/CombatCompareSystem.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/view/MapPictures.h"
#include "qel/gameplay/strong/api.h"
#include "qel/utils/Audio.h"

namespace qel {

// The share of health that is left, in percent with one decimal: 1234 of 10000 gives round(123.4)
// / 10 = 12.3. Without a total the enemy counts as unhurt. The result is never below 1, so the bar
// doesn't look quite empty after a defeat.
double leftPercent(double hp, double hpTotal) {
  if (hpTotal <= 0) return 100;
  const double percent = std::round(hp / hpTotal * 1000) / 10;
  return percent > 1 ? percent : percent > 0 ? 2 : 1;
}

namespace {

/// Gives a button the look of a main button, and changes the style of its labels to fit.
void makeMainButton(Button& button, std::initializer_list<std::pair<const char*, const char*>> labels) {
  // The style is set before the labels are, because their text styles are chosen for the button's
  // surface. Names that the button doesn't have are skipped, so different buttons can share one
  // list.
  button.setStyle(Button::Style::Main);
  for (const auto& [name, style] : labels)
    if (Node* label = button.find(name)) label->as<Label>().setStyle(Skin::text(style, button.surface()));
}

}  // namespace

/// A sentence that the enemy who has won says to the player; a general sentence when this enemy has none.
std::string NewStageLoseMediator::encouragement() const {
  // A text that comes with the fight takes precedence over the enemy's own lines and the general
  // ones.
  if (!_data.encourageText.empty()) return text(_data.encourageText);
  const BaseStagePoint* point = get<StageSystem>().getPointById(_data.pointId);
  const std::string model = point ? point->getConfig()["PointHead"].text() : "";
  const Value& lines = world().config().row<"HeroProfile">(model)["SpecialWord"];
  if (lines.size() > 0)
    return text("Stage_Lose_Says", Value::map({{"name", text(point->getConfig()["EnemyName"].text())},
                                               {"words", text(oneOf(world().random(), lines).view())}}));
  constexpr int kEncouragements = 3;
  // The number completes the text key, as in Stage_Comfort2, so kEncouragements has to match the
  // numbered texts that exist.
  return text("Stage_Comfort" + std::to_string(world().random().random(1, kEncouragements)));
}

void NewStageLoseMediator::enterWithData(const LostFight& data) {
  _data = data;
  get<Audio>().stopAll(AudioType::Music);
  get<Audio>().play("Mus_Battle_Lose");
  setText("main.card.comfort", encouragement());
  const std::string defeated = whoHasFallen(client());
  child("main.card.folded").setVisible(!defeated.empty());
  setText("main.card.folded", defeated);
  std::string rules;
  // The line break goes before each rule but the first, so two rules give "A\nB" and no rules
  // leave the string empty, which hides the label.
  for (const std::string& rule : data.spRule.text) rules += (rules.empty() ? "" : "\n") + text(rule);
  child("main.card.rules").setVisible(!rules.empty());
  setText("main.card.rules", rules);
  child("main.card.btn_rank").setVisible(data.rankCallback != nullptr);
  onTap("main.card.btn_rank", [this] { _data.rankCallback(); });
  // Comparing needs the id of a record, and the closeCombatCompare setting hides the button even
  // when there is one.
  const bool comparable = !data.combatCmpRid.empty() && !world().get<GameConfigs>().has("closeCombatCompare");
  child("main.card.combat_compare_btn").setVisible(comparable);
  onTap("main.card.combat_compare_btn",
        [this] { get<CombatCompareSystem>().requestCombatCmpData(_data.combatCmpType, _data.combatCmpRid); });
  // Without a count the label keeps the words it has in the view.
  if (data.enemyCount > 0) setText("main.card.left", text("Stage_Lose_Count", Value::map({{"num", data.enemyCount}})));
  const double left = leftPercent(data.hp, data.hpTotal);
  view().child<Bar>("main.card.bar").setPercent(static_cast<float>(left));
  setText("main.card.percent", numberText(left) + "%");
  onTap("main.card.btn_ok", [this] { leave(); });
  const BaseStagePoint* point = get<StageSystem>().getPointById(data.pointId);
  child("main.card.btn_again").setVisible(point != nullptr);
  if (point) setText("main.card.btn_again.cost", std::to_string(point->getCostEnergy()));
  // Other modes have no map to go back to.
  if (!point) setText("main.card.btn_ok.word", text("Stage_GoOn"));
  showStaminaBack();
  onTap("main.card.btn_again", [this] { get<StageSystem>().requestEnter(_data.pointId); });
  child("main.card.btn_strong").setVisible(SystemKeeper(world()).isUnlock("BeStronger_System").unlocked);
  onTap("main.card.btn_strong", [this] {
    leave();
    // StrongSystem opens its screen above the screen to which leave() leads.
    get<StrongSystem>().tryEnter();
  });
  // Must come after the visibility of btn_again is set, because without tips it decides which
  // button is made the main one.
  showTips();

  Node& card = child("main.card");
  // The card starts 60 units away and moves back by the same amount, so it comes to rest where the
  // layout put it.
  card.setPosition(card.position() + Vec2{0, 60});
  card.run(moveBy(0.32f, {0, -60}).eased(Ease::outBack));
}

/// Shows how much stamina the player gets back after a defeat.
void NewStageLoseMediator::showStaminaBack() {
  const BaseStagePoint* point = get<StageSystem>().getPointById(_data.pointId);
  // Without a point this is 0, so the line below that reads the point's cost is reached only when
  // there is a point.
  const std::int64_t back = point ? point->getConfig()["StaminaBack"].integer() : 0;
  child("main.card.pep").setVisible(back > 0);
  if (back > 0)
    setText("main.card.pep", text("Stage_Lose_Pep", Value::map({{"back", back}, {"cost", point->getCostEnergy()}})));
}

void NewStageLoseMediator::showTips() {
  std::vector<GrowthTip> tips;
  // If the fight doesn't ask for growth help, the list stays empty and the heading is hidden too,
  // but a main button is still chosen below.
  if (_data.growthHelps) tips = get<StageSystem>().getFailedShowFuncList(_data.pointId, _data.teamType);
  child("main.card.helps").setVisible(_data.growthHelps);
  setText("main.card.helps", text(tips.empty() ? "Stage_Lose_HowTo" : "Stage_Lose_Helps"));
  child("main.card.tips").setVisible(!tips.empty());
  for (const GrowthTip& tip : tips) {
    Node& button = child("main.card.tips").add(child("tip").clone());
    button.setVisible(true);
    button.child<Sprite>("icon").setPicture(Pictures::icon(tip.icon, 60));
    button.child<Label>("what").setText(text(tip.name, tip.nameParams));
    button.child("strength").setVisible(tip.gain > 0);
    button.child<Label>("strength.gain").setText(GameStyle::changeText(static_cast<std::int64_t>(tip.gain)));
    // The route is copied into the handler, because `tips` is gone by the time the player taps.
    onTap(button, [this, way = tip.way] { leave(way); });
  }
  if (tips.empty()) {
    // Without tips the main button is the one that begins the fight again.
    const char* next = child("main.card.btn_again").visible() ? "main.card.btn_again" : "main.card.btn_ok";
    // Returns here because the rest needs a first tip: front() of an empty list is undefined.
    return makeMainButton(view().child<Button>(next), {{"word", "heading 18"}, {"cost", "number small"}});
  }
  makeMainButton(child("main.card.tips").children().front()->as<Button>(),
                 {{"what", "heading 22 left"}, {"strength.gain", "number small good"}});
  pointAtFirstTip();
}

/// Shows beginners with an arrow that tips can be tapped.
void NewStageLoseMediator::pointAtFirstTip() {
  // The limit itself still counts as a beginner: with a constant of 10, level 10 sees the arrow
  // and level 11 doesn't.
  const bool beginner = get<DevelopSystem>().getPlayerLevel() <= world().config().constant("LoseGuideLevel").integer();
  if (!beginner || _data.pointId.empty()) return;
  Node& first = *child("main.card.tips").children().front();
  // The arrow is a child of the tip, so its position is relative to the tip. It takes no touches,
  // so that it can't keep a tap from the button.
  Node& hand = first.make<Sprite>(nextArrow());
  // The arrow points from the side, because the heading stands above the tip.
  hand.setTouchable(false).setPosition(-22, first.size().height / 2).setRotation(-90);
  // The two moves cancel out, so the arrow swings in place and doesn't drift however long it runs.
  hand.run(repeatForever(sequence({moveBy(0.5f, {-9, 0}).eased(Ease::sine), moveBy(0.5f, {9, 0}).eased(Ease::sine)})));
}

void NewStageLoseMediator::onTouchMaskLayer() { leave(); }

// The way out of the screen. An empty `way` means that the player just leaves; otherwise it is the
// route of the tip that was tapped.
void NewStageLoseMediator::leave(Route way) {
  notifyWaiting("battle_finish");
  // The callback and the point are fetched before close(), so that nothing after it reads _data.
  const std::function<void()> closed = _data.closed;
  const BaseStagePoint* point = get<StageSystem>().getPointById(_data.pointId);
  close();
  // The callback replaces the usual way out, but only if no tip was chosen. A tip's route wins,
  // and the callback is then not called.
  if (closed && way.view.empty()) return closed();
  // With a point the player returns to its map, and the tip's route travels along in the
  // parameters of that screen.
  if (point) {
    const std::string& map = point->getOwner().getId();
    return leaveBattle(client(), Route::to(kStageView, {.stageType = point->getType(),
                                                        .mapId = map,
                                                        .won = get<StageSystem>().takeWonMap(map),
                                                        .way = way}));
  }
  // Without a point there is no map to pass the route to, so a tip's route is opened directly.
  way.view.empty() ? leaveBattle(client()) : client().open(way);
}

}  // namespace qel
