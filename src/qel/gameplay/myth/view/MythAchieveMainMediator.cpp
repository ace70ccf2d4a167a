/*
 * Shows the achievements tab by tab, with a list, the details of one achievement and a track of
 * rewards. Choosing a tab leads to showTab, which sets _tab and _chosen and then calls refresh; a
 * tap on a map's summary takes the same way through an event. refresh draws one map's list or the
 * summaries of all maps, then the track. map() depends on _tab, so _tab has to be set before
 * anything is drawn.
 */
#include "qel/gameplay/myth/view/MythAchieveMainMediator.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/condition/model/Conditionkeeper.h"
#include "qel/gameplay/myth/view/MythFaces.h"
#include "qel/gameplay/myth/view/ProgressBarWidget.h"
#include "qel/utils/TabController.h"

namespace qel {
namespace {

constexpr int kMaps = 3;
constexpr const char* kMoths[] = {"mothCream", "mothGold", "mothGreen", "mothRose", "mothBlue", "mothViolet"};

std::string countOf(const Value& value) { return std::to_string(value.integer()); }

}  // namespace

void MythAchieveMainMediator::enterWithData(const MythAchieve& data) {
  showTopInfo(*this, text("Myth_Finds"));
  Figure& nevra = child("main.nevra").make<Figure>("H044", 1.3f);
  nevra.setTouchable(false);
  nevra.setScale(Vec2{-1, 1});
  nevra.play("stand", true);

  std::vector<Node*> tabs;
  for (int tab = 1; tab <= kMaps + 1; ++tab) {
    Node& node = child("tabs.tab_" + std::to_string(tab));
    // Hidden tabs go into the list too, so that the places in it keep matching the tab numbers.
    tabs.push_back(&node);
    // With two maps entered, tab 3 gives 1 < 2 and is shown, while tab 4 gives 2 < 2 and is
    // hidden. Tab 1 gives -1, which passes only because the size is cast to a signed number.
    const bool known = tab - 2 < static_cast<int>(all().getMapList().size());
    node.setVisible(known);
    if (!known) continue;
    if (tab > 1)
      setText("tabs.tab_" + std::to_string(tab), all().getMapList()[static_cast<std::size_t>(tab) - 2]->getName());
    // The open tab shows no red point, so showTab has to refresh the points whenever _tab changes.
    redPoint(node, [this, tab] { return tab != _tab && _game.checkDpCanGetRewardByIndex(tab - 1); });
  }
  _tabs = &autoManageObject(std::make_unique<TabController>(client(), std::move(tabs), [this](int tab) {
    showTab(tab);
    return true;
  }));
  _rewardBar = &bindWidget<ProgressBarWidget>("track.prizes");
  view().child<TableView>("main.list").onTap("", [this](int row) { choose(row); });
  onTap("track.btn_claim", [this] { _rewardBar->claimFirstReady(); });
  onTap("track.img_box", &MythAchieveMainMediator::openRewards);
  mapEvent(EVT_MYTH_REFRESH_DP_VIEW, &MythAchieveMainMediator::refresh);
  mapEvent(EVT_MYTH_ACHIEVE_CHANGE_TAB, [this](int tab) { _tabs->selectTabByTag(tab); });
  // Has to come after the setup above, because showTab draws with _rewardBar. With two maps
  // entered, a tabType of 0 opens tab 1 and one of 9 opens tab 3.
  _tabs->selectTabByTag(std::clamp(data.tabType, 1, static_cast<int>(all().getMapList().size()) + 1));
}

/// First shows the details of the next achievement that isn't complete.
void MythAchieveMainMediator::showTab(int tab) {
  _tab = tab;
  _chosen = 1;
  if (map()) {
    const auto& tasks = map()->getTasksList();
    const auto next = std::ranges::find_if(tasks, [](const auto& task) { return !task->isComplete(); });
    // choose takes this index as a place in the same list, so the tasks' indexes have to count
    // from 1 in list order. If all are complete, the first one stays chosen.
    if (next != tasks.end()) _chosen = (*next)->getIndex();
  }
  refresh();
  refreshRedPoints();
}

void MythAchieveMainMediator::refresh() {
  child("main.list").setVisible(map() != nullptr);
  child("main.maps").setVisible(!map());
  if (map()) {
    auto& list = view().child<TableView>("main.list");
    // The list may still scroll when another tab is open, so its cells must not ask map().
    const auto& tasks = map()->getTasksList();
    list.show(
        tasks.size(),
        [this, &tasks](Node& cell, int row) { fillTask(cell, *tasks[static_cast<std::size_t>(row) - 1]); }, true);
    // Draws the details again as well, since the counts may have changed while the same
    // achievement stays chosen.
    choose(_chosen);
  } else {
    showMaps();
    setText("main.deed.name", text("Myth_Finds_Next"));
    setText("main.deed.desc", text("Myth_Finds_NextDesc"));
    child("main.deed.worth").setVisible(false);
  }
  showProgress();
}

void MythAchieveMainMediator::showMaps() {
  // Maps that the player has never entered come last.
  std::vector<std::string> unseen;
  for (const MythMap& map : _game.getMapList())
    if (!all().getMapById(map.getId())) unseen.push_back(map.getTitle());
  const auto seen = static_cast<int>(all().getMapList().size());
  for (int place = 1; place <= kMaps; ++place) {
    const std::string path = "main.maps.map_" + std::to_string(place);
    const bool known = place <= seen;
    // Both states are set each time, because the same nodes are drawn again after the player has
    // entered another map.
    for (const char* part : {".slider_bar", ".count", ".percent"}) child(path + part).setVisible(known);
    child(path + ".closed").setVisible(!known);
    GameStyle::setClosed(child(path + ".moth"), !known);
    if (!known) {
      // With one map entered, place 2 takes unseen[0] and place 3 takes unseen[1].
      setText(path + ".name", unseen[static_cast<std::size_t>(place - seen) - 1]);
      onTap(path, [this] { showTip(text("Myth_Finds_Closed")); });
      continue;
    }
    const MythMapDp& map = *all().getMapList()[static_cast<std::size_t>(place) - 1];
    const auto done = static_cast<int>(map.getCompleteDpTask().size()),
               count = static_cast<int>(map.getTasksList().size());
    setText(path + ".name", map.getName());
    // A map without tasks counts as having one, which avoids a division by zero. 3 of 12 done
    // gives 25.
    view()
        .child<Bar>(path + ".slider_bar")
        .setPercent(100.0f * static_cast<float>(done) / static_cast<float>(std::max(count, 1)));
    setText(path + ".count", text("MYTH_KEY_COUNT", Value::map({{"cur", done}, {"max", count}})));
    setText(path + ".percent",
            text("Myth_Finds_Rate", Value::map({{"rate", rateText(map.getScore(), map.getTotalScore())}})));
    // Tab 1 is for all maps, so the map at place 1 has tab 2.
    onTap(path, [this, tab = place + 1] { dispatch(EVT_MYTH_ACHIEVE_CHANGE_TAB, tab); });
  }
}

// --- the achievements of one map

void MythAchieveMainMediator::fillTask(Node& cell, const MythDpTask& task) {
  const bool done = task.isComplete();
  cell.child("lens").setVisible(task.getIndex() == _chosen);
  // The index picks the moth, so a completed achievement keeps its colour on every drawing: index
  // 7 gives 7 % 6 = 1, "mothGold".
  cell.child<Cutout>("moth").setCutout(done ? kMoths[task.getIndex() % std::size(kMoths)] : "mothAwaited");
  cell.child("progress").setVisible(!done && task.getTargetValue().present());
  cell.child<Label>("progress.count")
      .setText(text("MYTH_KEY_COUNT",
                    Value::map({{"cur", countOf(task.getCurValue())}, {"max", countOf(task.getTargetValue())}})));
}

// `place` counts from 1. This needs the tab of a single map, because map() is null on tab 1.
void MythAchieveMainMediator::choose(int place) {
  _chosen = place;
  // Moves the lens: fillTask compares each index with _chosen, which therefore has to be set
  // before the cells are drawn again.
  view().child<TableView>("main.list").reload();
  const MythDpTask& task = *map()->getTasksList()[static_cast<std::size_t>(place) - 1];
  setText("main.deed.name", task.getTaskName());
  // Only the first condition is described, even if the task has several.
  setText("main.deed.desc", world().get<Conditionkeeper>().getConditionDesc(task.getCondition().at(0)));
  // refresh hides this part on the tab of all maps, so it has to be shown again here.
  child("main.deed.worth").setVisible(true);
  setText("main.deed.worth.count", text("MYTH_KEY_COUNT", Value::map({{"cur", countOf(task.getCurValue())},
                                                                      {"max", countOf(task.getTargetValue())}})));
  child("main.deed.worth.count").setVisible(task.getTargetValue().present());
  setText("main.deed.worth.score", text("Myth_Sweep_Dp_Score_Text", Value::map({{"num", task.getScore()}})));
}

// --- rewards

void MythAchieveMainMediator::showProgress() {
  const double total = map() ? map()->getTotalScore() : all().getTotalScore();
  // The bar has to be updated first. The score and the first reward that is ready are read from it
  // below and would otherwise belong to the tab that was open before.
  _rewardBar->updateView(map() ? map()->getId() : "");
  const double score = _rewardBar->progress().getScore();
  setText("track.points.dp_num", std::to_string(static_cast<std::int64_t>(score)));
  setText("track.points.dp_all", text("Myth_Finds_Of", Value::map({{"num", total}, {"rate", rateText(score, total)}})));
  view().child<Button>("track.btn_claim").setEnabled(_rewardBar->firstReady() > 0);
}

std::string MythAchieveMainMediator::rateText(double score, double total) const {
  // A total of 0 gives a rate of 0 instead of a division by zero. 5 of 8 is 62.5 and becomes 62.
  return text("MYTH_DP_COM_RATE", Value::map({{"rate", total > 0 ? floorFixed(100 * score / total) : 0}}));
}

void MythAchieveMainMediator::openRewards() {
  // getShowModel() returns a copy, so the name outlives the temporary MythMap.
  const std::string model = map() ? MythMap(world(), map()->getId()).getShowModel() : "Model_H029";
  popup(kMythDpRewardView, {.title = map() ? map()->getName() : text("MYTH_ALL_ACHIEVE_REWARD"),
                            .showModel = model,
                            .mapId = map() ? map()->getId() : ""});
}

}  // namespace qel
