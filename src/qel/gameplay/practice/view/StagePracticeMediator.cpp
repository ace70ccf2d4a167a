/*
 * Runs the practice screen around two pointers, _map and _point, which nearly all its methods
 * read. enterWithData sets both before anything is drawn; afterwards choose changes the lesson and
 * openMap the map. The lesson must belong to the map, because the loops that look for its index
 * have no end check. A player sync redraws the steps and the details. play asks to enter the
 * lesson or claims a waiting reward, and after a reward selectNext moves the player on.
 */
#include "qel/gameplay/practice/view/StagePracticeMediator.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/WayBack.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/practice/model/StagePracticeHero.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/reward/model/RewardRow.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

namespace {

// How many steps the layout has. A map can have no more lessons than that.
constexpr int kSteps = 8;
// The position of the figure, from the step on which it stands.
constexpr Vec2 kBeside{2, 0};

// The code counts steps from 0, the layout from 1: step 0 is "floor.point1".
std::string nodeOf(std::size_t step) { return "floor.point" + std::to_string(step + 1); }

}  // namespace

void StagePracticeMediator::enterWithData(const OpenPractice& data) {
  const QelSceneMediator& scene = client().scene();
  // Only the stage view is remembered as the way back; any other view leads home. Without a view
  // there, the route stays as it was.
  if (const auto* below = scene.getViewAtIndex(scene.getViewStackSize() - 1))
    _system.setBackRoute(below->getViewName() == kStageView.name ? Route::to(kStageView) : Route::to(kHomeView));
  const StagePractices& practices = _system.practices();
  _point = practices.getPointById(data.pointId);
  // An unknown id falls back to the lesson where the player goes on. That is null while all are
  // locked, so the last resort is the first lesson of the first map, which must exist.
  if (!_point) _point = practices.next();
  if (!_point) _point = practices.maps().front().points.front().get();
  // _map has to point into the vector of StagePractices itself, because neighbourMap computes an
  // index from its address.
  for (const StagePractices::Map& map : practices.maps())
    if (map.id == _point->getMapId()) _map = &map;
  for (std::size_t i = 0; i < kSteps; ++i)
    onTap(nodeOf(i), [this, i] {
      // Every step of the layout gets a handler once, and the check runs at the tap, because _map
      // can change. On a map with five lessons, steps 6 to 8 do nothing.
      if (i < _map->points.size()) choose(*_map->points[i], true);
    });
  onTap("btn_back", [this] { onBack(); });
  onTap("lesson.btn_play", [this] { play(); });
  onTap("lesson.btn_help", [this] { popup(kStagePracticeHelpTipView, {_point->getId()}); });
  for (const int step : {-1, 1})
    onTap(step < 0 ? "btn_prev" : "btn_next", [this, step] {
      // refreshSteps hides the button when there is no neighbour to show, so a tap implies that
      // the pointer isn't null.
      const StagePractices::Map& map = *neighbourMap(step);
      if (const auto open = _system.practices().isUnlock(map); !open) return showTip(open.tip);
      openMap(map);
    });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &StagePracticeMediator::refresh);
  setClickEnv("practice.play_btn", "lesson.btn_play");
  _system.checkHasNewOpen();
  // choose ends with refreshLesson, so only the steps need drawing here.
  refreshSteps();
  choose(*_point, false);
}

void StagePracticeMediator::onBack() { goBack(*this, _system.backRoute()); }

void StagePracticeMediator::refresh() {
  refreshSteps();
  refreshLesson();
}

const StagePractices::Map* StagePracticeMediator::neighbourMap(int step) const {
  const auto& maps = _system.practices().maps();
  // The index is signed so that a step before the first map gives -1 and not a huge number. With
  // three maps and the last one open, step 1 gives 3, and the result is null.
  const std::ptrdiff_t index = _map - maps.data() + step;
  if (index < 0 || index >= static_cast<std::ptrdiff_t>(maps.size())) return nullptr;
  const StagePractices::Map& map = maps[static_cast<std::size_t>(index)];
  return _system.practices().canShow(map) ? &map : nullptr;
}

void StagePracticeMediator::openMap(const StagePractices::Map& map) {
  // _map must change before choose, which searches the present map for the lesson and would run
  // past the end of the old one.
  _map = &map;
  refreshSteps();
  choose(_system.practices().next(map), false);
}

void StagePracticeMediator::refreshSteps() {
  for (const int step : {-1, 1}) {
    const StagePractices::Map* map = neighbourMap(step);
    Node& button = child(step < 0 ? "btn_prev" : "btn_next");
    button.setVisible(map != nullptr);
    button.child("news").setVisible(map && map->firstWithReward());
  }
  setText("heading.head.title", text(world().config().row<"StagePracticeMap">(_map->id)["MapName"].view()));
  // This looks through all maps, so at most one step in the whole practice has the light, and a
  // map may show none.
  const StagePracticePoint* firstUnpassed = _system.practices().firstUnpassed();
  int passed = 0;
  for (std::size_t i = 0; i < kSteps; ++i) {
    Node& step = child(nodeOf(i));
    const bool used = i < _map->points.size();
    step.setVisible(used);
    // A way has the index of the step it leads to: "floor.way1" ends at "floor.point2", and the
    // first step has none.
    if (i > 0) child("floor.way" + std::to_string(i)).setVisible(used);
    if (!used) continue;
    const StagePracticePoint& point = *_map->points[i];
    if (i > 0) child("floor.way" + std::to_string(i)).setOpacity(point.isLock() ? 90 : 255);
    passed += point.getPassed();
    step.child("done").setVisible(point.getPassed());
    step.child("now").setVisible(!point.isLock() && !point.getPassed());
    step.child("far").setVisible(point.isLock());
    step.child("light").setVisible(&point == firstUnpassed);
    step.child("boss").setVisible(!point.isTeach());
    step.child("redpoint").setVisible(point.hasRedPoint());
    Node& stars = step.child("done.stars");
    const auto conditions = point.getStarCondDescs();
    // The layout has three star icons; with two conditions the third is hidden.
    for (std::size_t star = 0; star < 3; ++star) {
      Node& icon = stars.child("star" + std::to_string(star + 1));
      icon.setVisible(star < conditions.size());
      if (star < conditions.size()) icon.setGray(!conditions[star].pass).setOpacity(conditions[star].pass ? 255 : 110);
    }
  }
  setText("heading.head.subtitle", std::to_string(passed) + "/" + std::to_string(_map->points.size()));
}

/// Selects a lesson, and moves the figure to its step; with `jumps` the figure jumps there. After a tap on a locked
/// lesson a tip says what is missing.
void StagePracticeMediator::choose(StagePracticePoint& point, bool jumps) {
  std::size_t index = 0;
  while (_map->points[index].get() != &point) ++index;
  Node& step = child(nodeOf(index));
  // Only a tap is refused. Without `jumps` a locked lesson is accepted, since a map whose lessons
  // are all locked still needs one selected.
  if (point.isLock() && jumps) {
    // Quick taps don't pile up: a step that is still moving isn't rocked again.
    if (!step.hasActions()) step.run(rock(3, 4));
    return showTip(whyLocked(point));
  }
  _point = &point;
  // The figure is exchanged before its position is read. A new one takes over the old one's place,
  // so the jump starts where the player last saw it.
  Figure& figure = figureFor(point);
  const Vec2 to = step.position() + kBeside;
  // Ends a jump that is still under way, which would otherwise pull against the new position.
  figure.stopActions();
  if (jumps) {
    // The point halfway, raised by 110, serves as both control points. From (100, 50) to (300, 50)
    // it is (200, 160), and the arc itself peaks at three quarters of that rise, 82.5 above the
    // steps.
    const Vec2 middle = (figure.position() + to) * 0.5f + Vec2{0, 110};
    figure.play("run");
    figure.run(bezierTo(0.4f, middle, middle, to).eased(Ease::outQuad));
  } else {
    figure.setPosition(to);
  }
  refreshLesson();
  // The best time is shown only for passed lessons, so only they ask for it. The answer redraws
  // whatever _point is by then, even if another lesson has been selected.
  if (point.getPassed()) _system.requestBest(point.getId(), bind([this] { refreshLesson(); }));
}

Figure& StagePracticeMediator::figureFor(const StagePracticePoint& point) {
  auto& present = view().child<Figure>("floor.learner");
  // A figure is built just to learn its id; if the present one has the same id, the new one is
  // dropped and the present one goes on undisturbed.
  auto next = std::make_unique<Figure>(point.getConfig()["RoleModel"]["role"].view());
  if (next->id() == present.id()) return present;
  next->setPose("ready");
  // The place is copied before the old figure is removed, and the name is what the next lookup of
  // "floor.learner" depends on.
  next->setPosition(present.position()).setName("learner").setTouchable(false);
  present.remove();
  return child("floor").add(std::move(next));
}

std::string StagePracticeMediator::whyLocked(const StagePracticePoint& point) const {
  // The lesson's own conditions come first; only when they are met is an earlier lesson named.
  const auto reached = SystemKeeper(world()).isConditionReached(point.getConfig()["UnlockCondition"]);
  if (!reached) return reached.tip;
  // Walks back to the earliest lesson that blocks the way. If A is passed and B, C and D are not,
  // asking about D goes to C, then B, and stops there because A is passed. The chain of "PrePoint"
  // must not form a ring, or the walk wouldn't end.
  const StagePracticePoint* next = &point;
  const auto before = [this](const StagePracticePoint& of) {
    return _system.practices().getPointById(of.getConfig()["PrePoint"].view());
  };
  while (before(*next) && !before(*next)->getPassed()) next = before(*next);
  return text("Practice_First", Value::map({{"name", next->getName()}}));
}

void StagePracticeMediator::refreshLesson() {
  std::size_t index = 0;
  while (_map->points[index].get() != _point) ++index;
  setText("lesson.number", std::to_string(index + 1));
  setText("lesson.name", _point->getName());
  const StagePracticePlayerInfo& best = _point->getPlayerInfo();
  const bool known = _point->getPassed() && best.hasInfo();
  // The time is cut to tenths of a second: 12 345 ms becomes 123, then 12.3.
  setText("lesson.desc",
          known ? text("Practice_Best", Value::map({{"name", best.getName()},
                                                    {"time", numberText(floorFixed(best.getTime() / 100) / 10)}}))
                : _point->getStageDesc());
  const auto unpassed = std::ranges::find_if(_map->points, [](const auto& point) { return !point->getPassed(); });
  // Looks at the map's first unpassed lesson, not at the one after the selection. With 1 and 2
  // passed and 3 locked, both 1 and 2 show what 3 still needs.
  const bool closed = _point->getPassed() && unpassed != _map->points.end() && (*unpassed)->isLock();
  child("lesson.next").setVisible(closed);
  if (closed) setText("lesson.next", text("Practice_Next", Value::map({{"what", whyLocked(**unpassed)}})));

  Node& heroes = child("lesson.heroes");
  // The portraits are built anew on each refresh, so the old ones must go first.
  heroes.removeChildren();
  for (const auto& [place, id] : _point->getTeam().getWaves().front()) {
    const auto hero = StagePracticeHero(world(), id).getConfig();
    heroes.add(makePortrait(hero["BattleModel"].text(), 46)).setTouchable(false);
  }

  // The reward for passing comes before the one for stars. If both can be claimed, this one is
  // shown first, and `full` turns true only after it has been taken.
  const bool first = _point->getFirstPassState() == SPracticeRewardState::kCanGet;
  const bool full = !first && _point->getFullStarReward() == SPracticeRewardState::kCanGet;
  const std::string reward = (full ? _point->getConfig()["StarReward"] : _point->getConfig()["PassReward"]).text();
  Node& rewards = child("lesson.rewards");
  get<IconFactory>().fill(rewards, world().config().row<RewardRow>(reward).content.read(), {.size = 68});
  // The state of the first reward decides, except while the star reward is on show, which is still
  // to be claimed.
  const bool taken = StagePracticePoint::showHasGetRewardState(_point->getFirstPassState()) && !full;
  rewards.setGray(taken).setOpacity(taken ? 120 : 255);
  // A passed lesson can be played again, but its button doesn't look like the main one.
  const bool again = _point->getPassed() && !first && !full;
  auto& button = view().child<Button>("lesson.btn_play");
  button.setText(text(first || full ? "Practice_Take" : again ? "Battle_Again" : "Practice_Play"));
  button.setStyle(again ? Button::Style::Quiet : Button::Style::Main);
}

void StagePracticeMediator::play() {
  // A locked lesson can be the selected one when its whole map is locked.
  if (_point->isLock()) return showTip(whyLocked(*_point));
  // The same order of rewards as in refreshLesson, so that the button does what its text says.
  const bool first = _point->getFirstPassState() == SPracticeRewardState::kCanGet;
  const bool full = !first && _point->getFullStarReward() == SPracticeRewardState::kCanGet;
  if (!first && !full) return _system.requestEnter(_point->getId());
  // `full` tells the request which of the two rewards is meant. Moving on is left to the popup's
  // callback, so the selection doesn't change as soon as the answer comes.
  _system.requestReward(_point->getId(), full, bind([this](const Rewards& rewards) {
                          popup(kGetRewardView, {.rewards = rewards}, [this](const auto&) { selectNext(); });
                        }));
}

/// Selects the next lesson, or opens the next map when all lessons of this one are passed.
void StagePracticeMediator::selectNext() {
  StagePracticePoint& next = _system.practices().next(*_map);
  // Getting the same lesson back means that this map offers no other to go on with. What follows
  // then depends on why: a locked lesson gets a tip, a finished map leads to the next one if that
  // is shown and unlocked.
  if (&next != _point) return choose(next, true);
  const auto unpassed = std::ranges::find_if(_map->points, [](const auto& point) { return !point->getPassed(); });
  const StagePractices::Map* map = neighbourMap(1);
  if (unpassed != _map->points.end() && (*unpassed)->isLock())
    showTip(whyLocked(**unpassed));
  else if (unpassed == _map->points.end() && map && _system.practices().isUnlock(*map))
    openMap(*map);
}

}  // namespace qel
