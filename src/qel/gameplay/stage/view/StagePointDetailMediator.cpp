/*
 * Fills the popup for one point in two stages. enterWithData() finds the point and sets up what is
 * drawn once: title, description, scenery and button handlers. refresh() then draws what can
 * change, such as rewards, stars, odds and sweep buttons, from a new PointSummary; it runs at the
 * end of entering, at each player synchronization and when the popup resumes. The buttons pass
 * their work to StageSystem or open the team view. `_point` and `_target` are shared by all of
 * this, so they must be set before anything else runs.
 */
#include "qel/gameplay/stage/view/StagePointDetailMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ResourceDoubleWidget.h"
#include "qel/gameplay/stage/controller/PointSummary.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/view/SweepButton.h"
#include "qel/gameplay/team/api.h"

namespace qel {

namespace {

constexpr std::size_t kMostEnemies = 4;
constexpr float kHeadSize = 58, kLargestFigure = 0.62f;

}  // namespace

void StagePointDetailMediator::enterWithData(const OpenPoint& data) {
  _point = get<StageSystem>().getPointById(data.pointId);
  // Without a point for the id, the popup closes through after(0) instead of from inside this
  // method. Returning here also keeps the event below unmapped, so no synchronization calls
  // refresh() with a null `_point`.
  if (!_point) return after(0, [this] { close(); });
  // A caller that names no item to sweep for gets the point's main item. This reads `_point`, so
  // it has to stay below the null check.
  _target = data.wipeTarget.id.empty() ? WipeTarget{.id = _point->getMainItemId()} : data.wipeTarget;
  // Map 3, point 7 gives "3-7", then two spaces and the point's name.
  setText("main.title", std::to_string(_point->getOwner().getIndex()) + "-" + std::to_string(_point->getIndex()) +
                            "  " + _point->getName());
  setText("main.desc", _point->getDesc());
  showScene();
  onTap("main.btn_fight", [this] { get<StageSystem>().requestEnter(_point->getId()); });
  onTap("main.btn_wipe", [this] { wipe(1); });
  // The number of sweeps is asked for at the tap and not kept from the last refresh().
  onTap("main.btn_wipe_many", [this] { wipe(get<StageSystem>().getBigSweep(*_point)); });
  onTap("main.btn_team", [this] {
    // Every type other than elite opens tab 1.
    const int tab = _point->getType() == StageType::kElite ? 2 : 1;
    push(kTeamEmbattleMainView, {.tabType = tab});
  });
  // The rewards of a first victory are never doubled.
  if (_point->isPass())
    bindWidget<ResourceDoubleWidget>("main.double", {.environment = _point->getType()});
  else
    child("main.double").setVisible(false);
  setClickEnv("stagePoint.fight_btn", "main.btn_fight");
  // Mapped after showScene(), which adds a backdrop and a figure without removing old ones and so
  // must not be part of refresh().
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &StagePointDetailMediator::refresh);
  refresh();
}

/// Shows the scenery of the fight with the main enemy.
void StagePointDetailMediator::showScene() {
  const std::string place = world().config().row<"Background">(_point->getBackground())["BackgroundPic"].text();
  Node& frame = child("main.scene");
  Node& scene = frame.make<Backdrop>(place, Backdrop::View::Dialogue);
  const float middle = frame.size().width / 2;
  scene.setSize(frame.size()).setPosition(middle, frame.size().height / 2);
  constexpr float kFloor = 4;
  // The figure gets the frame's height less a margin of 4 at the floor and 4 at the top: a frame
  // 200 high leaves 192.
  Figure& opponent = frame.add(fittingFigure(_point->getHeadId(), frame.size().height - 2 * kFloor, kLargestFigure));
  opponent.setPosition(middle, kFloor);
  opponent.play("stand", true);
}

void StagePointDetailMediator::refresh() {
  const PointSummary summary = PointSummary::of(world(), *_point);
  Node& enemies = child("main.enemies");
  // refresh() runs many times on the same nodes, so the old portraits must go before new ones are
  // added. The stars below are cleared for the same reason.
  enemies.removeChildren();
  // Shows the first four enemies at most; the first portrait has size 58 and the others 50.
  for (std::size_t i = 0; i < summary.enemies.size() && i < kMostEnemies; ++i) {
    Node& portrait = enemies.add(makePortrait(summary.enemies[i].model, i == 0 ? kHeadSize : kHeadSize - 8));
    // The name is copied into the handler because `summary` is gone by the time of a tap.
    onTap(portrait, [this, name = summary.enemies[i].name] { showTip(name); });
  }
  const bool isElite = _point->getType() == StageType::kElite;
  // The first victory is tested before the type, so an elite point with first rewards gets the
  // title for first rewards, too.
  setText("main.rewards_title", text(summary.firstTime ? "Stage_FirstRewards"
                                     : isElite         ? "Stage_GalaRewards"
                                                       : "Stage_Rewards"));
  // kRoom icons fit in full size; more of them are drawn smaller.
  constexpr float kSize = 72, kRoom = 4.4f;
  // Four icons keep size 72, since 4.4 / 4 is above 1. Six get 72 * 4.4 / 6 = 52.8. The inner max
  // avoids a division by zero when there are no rewards.
  const float size = kSize * std::min(1.0f, kRoom / std::max(1.0f, static_cast<float>(summary.rewards.size())));
  get<IconFactory>().fill(child("main.rewards"), summary.rewards, {.size = size});

  Node& stars = child("main.stars");
  stars.removeChildren();
  for (const PointSummary::Star& star : summary.stars) {
    // Each entry is a copy of the layout's "star" node and is made visible itself, whatever the
    // state of that node.
    Node& entry = stars.add(child("star").clone());
    entry.setVisible(true);
    entry.child("icon").setGray(!star.earned).setOpacity(star.earned ? 255 : 120);
    entry.child<Label>("text").setText(star.text);
  }
  showEnds(label("main.ends"), summary);
  const std::string needed = GameStyle::amountText(static_cast<std::int64_t>(summary.neededCombat));
  setText("main.strength.needed", text("Stage_Needs", Value::map({{"num", needed}})));
  setText("main.strength.own",
          text(summary.odds() == PointSummary::Odds::Weak   ? "Stage_TeamWeak"
               : summary.odds() == PointSummary::Odds::Even ? "Stage_TeamEven"
                                                            : "Stage_TeamStrong",
               Value::map({{"num", GameStyle::amountText(static_cast<std::int64_t>(summary.ownCombat))}})));
  setOddsText(label("main.strength.own"), summary.odds());

  const bool sweeps = _point->canWipeOnce();
  const int times = get<StageSystem>().getBigSweep(*_point);
  const bool almost = _point->isPass() && _point->getStarCount() < _point->getTotalStarCount();
  // Meant for a point that is passed with stars still to earn, such as 2 of 3, and can't be swept
  // yet. A point that isn't passed, or a hidden one, doesn't show it.
  child("main.needs").setVisible(!sweeps && almost && !_point->isHide());
  child("main.btn_wipe").setVisible(sweeps);
  // With a count of 1 this button would do the same as the single sweep, so it is hidden.
  child("main.btn_wipe_many").setVisible(sweeps && times > 1);
  showSweep(client(), child("main.btn_wipe"), *_point, 1);
  showSweep(client(), child("main.btn_wipe_many"), *_point, times);
  setText("main.btn_fight.cost", std::to_string(_point->getCostEnergy()));
  refreshTries();
}

// The cast gives null for a point that isn't elite; then the tries are hidden and the fight button
// keeps its colour.
void StagePointDetailMediator::refreshTries() {
  const auto* elite = dynamic_cast<const EliteStagePoint*>(_point);
  child("main.tries").setVisible(elite != nullptr);
  // The grey button can still be tapped: it offers more tries.
  child("main.btn_fight").setGray(elite && elite->getChallengeTimes() <= 0);
  if (elite) setText("main.tries", text("Stage_Tries", Value::map({{"num", elite->getChallengeTimes()}})));
}

// Both sweep buttons come through here, so they share the target chosen in enterWithData().
void StagePointDetailMediator::wipe(int times) { get<StageSystem>().requestWipe(_point->getId(), times, _target); }

}  // namespace qel
