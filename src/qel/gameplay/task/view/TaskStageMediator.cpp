/*
 * Shows the chapters as a strip of cells, and below it the picture, tasks and event points of the
 * selected one. Chapters count from 1, and _selected is the state that the drawing methods share.
 * setupView must build the strip before it selects a chapter, since select redraws all cells. The
 * refresh event redraws cells and card only; refreshView also replays the entrance of the cells
 * and later scrolls to the selection and offers a speech bubble. A locked chapter has changing
 * hints in place of its list.
 */
#include "qel/gameplay/task/view/TaskStageMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/common/ScrollArrows.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/stage/model/StagePointRow.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

namespace {
// Pixels by which a tap on an arrow scrolls the strip of chapters: four chapters.
constexpr float kArrowStep = 4 * 136;
// The smallest distance between the speech bubble and the card's left edge, in pixels.
constexpr float kEdge = 16;
}  // namespace

const BaseStageMap& TaskStageMediator::chapter(int index) const {
  return *world().get<Stages>().getStage("NORMAL")->getMapByIndex(index);
}

bool TaskStageMediator::isDone(int chapter) const {
  const auto tasks = _system.getStageTaskList(chapter);
  // Without the check for an empty list, all_of would be true for a chapter without tasks and mark
  // it as done.
  return !tasks.empty() &&
         std::ranges::all_of(tasks, [](const TaskModel* task) { return task->getStatus() == TaskStatus::kGet; });
}

void TaskStageMediator::setupView() {
  _list = &bindWidget<TaskListWidget>("card.list");
  mapEvent(EVT_TASK_REFRESHVIEW, &TaskStageMediator::updateView);
  buildStrip();
  onTap("card.locked", &TaskStageMediator::showHint);
  auto& strip = view().child<ScrollView>("card.strip");
  bindWidget<ScrollArrows>("card", {&strip, kArrowStep});
  // After scrolling, the speech bubble would point at another chapter.
  strip.keep(strip.scrolled().connect(bind([this] { child("card.says").setVisible(false); })));
  every(1, [this] {
    // The timer only looks whether the pause is over. Because showHint notes the time on each
    // call, a tap on the card also starts the pause anew.
    const double pause = world().config().constant("Task_BubbleChange_Time").number(5);
    if (child("card.locked").visible() && world().serverMillis() / 1000.0 - _hintTime > pause) showHint();
  });
  // The start chapter may lie beyond the strip, and select needs a chapter that has a cell.
  select(std::min(_system.getStartStage(), _count));
  refreshView();
}

void TaskStageMediator::refreshView() {
  updateView();
  _list->fadeIn();
  for (int index = 1; index <= _count; ++index) {
    Node& one = cell(index);
    // A refresh can come while the cells still grow, so the old action is stopped before the scale
    // goes back to 0. Each cell starts 0.03 seconds after the one before: the first at 0.03, the
    // tenth at 0.3.
    one.stopActions();
    one.setScale(0);
    one.run(sequence({delay(0.03f * static_cast<float>(index)), scaleTo(0.2f, Vec2{1, 1}).eased(Ease::outBack)}));
  }
  child("card.says").setVisible(false);
  showEventPoints();
  // The strip can only scroll to the selected chapter once the layout has set its length.
  after(0.5f, [this] {
    // Scrolling comes first, as showBubble measures where the cells are and gives up if its
    // chapter is out of sight.
    view().child<ScrollView>("card.strip").reveal(cell(_selected), false);
    showBubble();
  });
}

void TaskStageMediator::updateView() {
  for (int index = 1; index <= _count; ++index) refreshCell(index);
  showChapter();
}

/// Adds all chapters to the strip, up to the one after the player's present chapter.
void TaskStageMediator::buildStrip() {
  // In chapter 4 of 12 the strip has 5 cells, the last one as an outlook. In chapter 12 it has 12,
  // as there is no chapter 13 to look up.
  _count = std::min(_system.getCurStage() + 1, world().get<Stages>().getStage("NORMAL")->getMapCount());
  Node& strip = view().child<ScrollView>("card.strip").content();
  for (int index = 1; index <= _count; ++index) {
    Node& cell = strip.add(child("chapter").clone());
    cell.setName("chapter" + std::to_string(index)).setVisible(true);
    cell.child<Label>("number").setText(std::to_string(index));
    // The cell of a chapter shows the enemy of its last point.
    const Value& points = chapter(index).getConfig()["SubPoint"];
    const std::string last = points.at(points.size() - 1).text();
    Node& head = cell.child("head");
    head.add(makePortrait(world().config().row<StagePointRow>(last).pointHead, 60))
        .setPosition(head.size().width / 2, head.size().height / 2);
    onTap(cell, [this, index] { select(index); });
  }
}

/// Shows a speech bubble with a hint for a while, at the first open chapter that has unfinished tasks.
void TaskStageMediator::showBubble() {
  // The search ends at the first locked chapter, even if a later one were open.
  for (int index = 1; index <= _count && chapter(index).isUnlock(); ++index) {
    const auto tasks = _system.getStageTaskList(index);
    const auto withHint =
        std::ranges::find_if(tasks, [](const TaskModel* task) { return !task->getHomeBubbleTips().empty(); });
    const bool hasUnfinished =
        std::ranges::any_of(tasks, [](const TaskModel* task) { return task->getStatus() == TaskStatus::kUnfinish; });
    // A chapter needs both an unfinished task and a text for the bubble, or else the next one is
    // tried.
    if (!hasUnfinished || withHint == tasks.end()) continue;
    const Node& strip = child("card.strip");
    const Rect chapter = cell(index).worldBounds();
    // Measured from the strip's left edge, so 0 up to the strip's width is the visible part. In a
    // strip 680 wide, a cell with its middle at 700 gets no bubble, and no other chapter is tried.
    const float middle = strip.fromWorld({chapter.x + chapter.width / 2, chapter.y}).x;
    // The chapter is scrolled out of sight.
    if (middle < 0 || middle > strip.size().width) return;
    Node& bubble = child("card.says");
    setText("card.says.text", (*withHint)->getHomeBubbleTips());
    // The layout runs after the new text is set and before the bubble's width is read, because the
    // position depends on that width.
    qel::adjustLayout(view());
    const float half = bubble.size().width / 2, left = strip.bounds().x;
    // The bubble is centred on the chapter unless it would come too near the edge. With the strip
    // at 20, the middle at 50 and a bubble 200 wide, the centre moves from 70 to 116, which leaves
    // 16 pixels free.
    bubble.setPosition(std::max(left + middle, half + kEdge), bubble.position().y);
    bubble.setVisible(true).setOpacity(0);
    bubble.stopActions();
    const auto pause = static_cast<float>(world().config().constant("StageTask_Tip_Time").number(5));
    bubble.run(sequence({fadeTo(0.2f, 255), delay(pause), fadeTo(0.3f, 0)}));
    return;
  }
}

/// Shows the event points of the selected chapter.
void TaskStageMediator::showEventPoints() {
  Node& layer = child("finds");
  // Event points listen as long as the widget that they are bound to exists, so the old one is disposed of.
  if (_eventPoints) dispose(*_eventPoints);
  layer.removeChildren();
  _eventPoints = &bindWidget<BaseWidget>(layer);
  const auto ids = readFields<std::vector<std::string>>(chapter(_selected).getConfig()["Eggs"]);
  get<EventPointsSystem>().createEventPointToView(ids, *_eventPoints, layer);
}

void TaskStageMediator::refreshCell(int index) {
  Node& node = cell(index);
  const bool open = static_cast<bool>(chapter(index).isUnlock());
  const auto tasks = _system.getStageTaskList(index);
  const bool chosen = index == _selected;
  node.child<Panel>("paper").setLook(chosen ? "lit flat" : "plum flat");
  node.child<Label>("number").setStyle(
      Skin::text(chosen ? "number 36" : "number 36 gold", chosen ? Surface::Lit : Surface::Night));
  node.child("head").setGray(!open);
  node.child("lock").setVisible(!open);
  node.child("done").setVisible(open && isDone(index));
  // Looking at the first task is enough only as long as the list begins with the rewards to claim.
  node.child("redpoint").setVisible(open && !tasks.empty() && tasks.front()->getStatus() == TaskStatus::kFinishNotGet);
}

void TaskStageMediator::select(int index) {
  // A tap on the chapter that is already shown must not rebuild the picture or fade the list in
  // again.
  if (index == _selected) return;
  _selected = index;
  Node& picture = child("card.picture.scene");
  picture.removeChildren();
  // The scene is the background of the chapter's first point, while the head in the strip comes
  // from its last.
  const StagePointRow& first = world().config().row<StagePointRow>(chapter(index).getConfig()["SubPoint"].at(0).view());
  const std::string scene = world().config().row<"Background">(first.background)["BackgroundPic"].text();
  Node& place = picture.make<Backdrop>(scene, Backdrop::View::Dialogue);
  place.setSize(picture.size());
  place.setPosition(picture.size().width / 2, picture.size().height / 2);
  updateView();
  showEventPoints();
  _list->fadeIn();
}

void TaskStageMediator::showChapter() {
  const BaseStageMap& map = chapter(_selected);
  // The result is more than yes or no: for a locked chapter it carries the tip that stands in for
  // the description.
  const auto open = map.isUnlock();
  setText("card.picture.number", text("Task_Chapter", Value::map({{"num", _selected}})));
  setText("card.picture.name", map.getName());
  setText("card.picture.desc", open ? map.getDesc() : open.tip);
  child("card.list").setVisible(static_cast<bool>(open));
  child("card.locked").setVisible(!open);
  std::vector<TaskRow> rows;
  if (open)
    for (const TaskModel* task : _system.getStageTaskList(_selected)) rows.push_back(_system.row(*task));
  _list->show(rows);
  // A time of 0 means that no hint was shown yet. Later redraws leave the bubble alone, so a
  // refresh doesn't restart its fade; the timer and taps bring the next hint.
  if (!open && _hintTime == 0) showHint();
}

void TaskStageMediator::showHint() {
  _hintTime = world().serverMillis() / 1000.0;
  Node& bubble = child("card.locked.bubble");
  if (const Value& hints = chapter(_selected).getConfig()["UnlockBubble"]; !hints.empty()) {
    // The drawn number is taken to count from 1, so with three hints a 3 picks index 2. A chapter
    // without hints skips this and keeps the bubble's present text.
    const int hint = world().random().random(static_cast<int>(hints.size()));
    setText("card.locked.bubble.text", text(hints.at(static_cast<std::size_t>(hint - 1)).view()));
  }
  bubble.stopActions();
  bubble.setOpacity(0);
  bubble.run(fadeTo(0.3f, 255));
}

}  // namespace qel
