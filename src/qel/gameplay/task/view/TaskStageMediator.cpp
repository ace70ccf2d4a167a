#include "qel/gameplay/task/view/TaskStageMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Place.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

const BaseStageMap& TaskStageMediator::chapter(int index) const {
  return *world().get<Stages>().getStage("NORMAL")->getMapByIndex(index);
}

bool TaskStageMediator::isDone(int chapter) const {
  const auto tasks = _system.getStageTaskList(chapter);
  return !tasks.empty() && std::all_of(tasks.begin(), tasks.end(),
                                       [](const TaskModel* task) { return task->getStatus() == TaskStatus::kGet; });
}

void TaskStageMediator::setupView() {
  _list = &bindWidget<TaskListWidget>("card.list");
  mapEvent(EVT_TASK_REFRESHVIEW, &TaskStageMediator::updateView);
  buildStrip();
  onTap("card.locked", &TaskStageMediator::showHint);
  every(1, [this] {
    const double pause = world().config().constant("Task_BubbleChange_Time").number(5);
    if (child("card.locked").visible() && world().serverMillis() / 1000.0 - _hintTime > pause) showHint();
  });
  select(std::min(_system.getStartStage(), _count));
  refreshView();
}

void TaskStageMediator::refreshView() {
  updateView();
  _list->comeIn();
  view().child<ScrollView>("card.strip").reveal(cell(_selected), false);
}

void TaskStageMediator::updateView() {
  for (int index = 1; index <= _count; ++index) refreshCell(index);
  showChapter();
}

/// Up to the chapter after the one that the player has reached.
void TaskStageMediator::buildStrip() {
  _count = std::min(_system.getCurStage() + 1, world().get<Stages>().getStage("NORMAL")->getMapCount());
  Node& strip = view().child<ScrollView>("card.strip").content();
  for (int index = 1; index <= _count; ++index) {
    Node& cell = strip.add(child("chapter").clone());
    cell.setName("chapter" + std::to_string(index)).setVisible(true);
    cell.child<Label>("number").setText(std::to_string(index));
    onTap(cell, [this, index] { select(index); });
  }
}

void TaskStageMediator::refreshCell(int index) {
  Node& node = cell(index);
  const bool open = static_cast<bool>(chapter(index).isUnlock());
  const auto tasks = _system.getStageTaskList(index);
  const bool chosen = index == _selected;
  node.child<Panel>("paper").setLook(chosen ? "lit flat" : "plum flat");
  node.child<Label>("number").setStyle(
      Skin::text(chosen ? "number 36" : "number 36 gold", chosen ? Surface::Lit : Surface::Night));
  node.child("number").setVisible(open);
  node.child("lock").setVisible(!open);
  node.child("done").setVisible(open && isDone(index));
  node.child("redpoint").setVisible(!tasks.empty() && tasks.front()->getStatus() == TaskStatus::kFinishNotGet);
}

void TaskStageMediator::select(int index) {
  if (index == _selected) return;
  _selected = index;
  Node& picture = child("card.picture.scene");
  picture.removeChildren();
  const Value& first =
      world().config().getRecordById("StagePoint", chapter(index).getConfig()["SubPoint"].at(0).view());
  const std::string scene =
      world().config().getDataByNameIdAndKey("Background", first["Background"].view(), "BackgroundPic").text();
  Node& place = picture.add(std::make_unique<Place>(scene, Place::View::Dialogue));
  place.setSize(picture.size());
  place.setPosition(picture.size().width / 2, picture.size().height / 2);
  updateView();
  _list->comeIn();
}

void TaskStageMediator::showChapter() {
  const BaseStageMap& map = chapter(_selected);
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
  if (!open && _hintTime == 0) showHint();
}

void TaskStageMediator::showHint() {
  constexpr int kHints = 3;
  _hintTime = world().serverMillis() / 1000.0;
  Node& bubble = child("card.locked.bubble");
  setText("card.locked.bubble.text", text("Task_LockedHint_" + std::to_string(world().random().random(1, kHints))));
  bubble.stopActions();
  bubble.setOpacity(0);
  bubble.run(fadeTo(0.3f, 255));
}

}  // namespace qel
