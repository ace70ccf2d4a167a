#include "qel/gameplay/myth/view/MythAchieveMainMediator.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/condition/model/Conditionkeeper.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/TabController.h"

namespace qel {
namespace {

constexpr int kMaps = 3;
constexpr const char* kMoths[] = {"mothCream", "mothGold", "mothGreen", "mothRose", "mothBlue", "mothViolet"};

std::string countOf(const Value& value) { return std::to_string(static_cast<std::int64_t>(value.number())); }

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
    tabs.push_back(&node);
    const bool known = tab - 2 < static_cast<int>(all().getMapList().size());
    node.setVisible(known);
    if (!known) continue;
    if (tab > 1)
      setText("tabs.tab_" + std::to_string(tab), all().getMapList()[static_cast<std::size_t>(tab) - 2]->getName());
    redPoint(node, [this, tab] { return tab != _tab && _game.checkDpCanGetRewardByIndex(tab - 1); });
  }
  _tabs = &autoManageObject(std::make_unique<TabController>(client(), std::move(tabs), [this](int tab) {
    showTab(tab);
    return true;
  }));
  onTap("track.btn_claim", [this] {
    if (const int place = firstReady()) get<MythSystem>().requestTakeDpReward(map() ? map()->getId() : "", place);
  });
  mapEvent(EVT_MYTH_REFRESH_DP_VIEW, &MythAchieveMainMediator::refresh);
  mapEvent(EVT_MYTH_ACHIEVE_CHANGE_TAB, [this](int tab) { _tabs->selectTabByTag(tab); });
  _tabs->selectTabByTag(std::clamp(data.tabType, 1, static_cast<int>(all().getMapList().size()) + 1));
}

/// The closer look begins with what is next.
void MythAchieveMainMediator::showTab(int tab) {
  _tab = tab;
  _chosen = 1;
  if (map()) {
    const auto& tasks = map()->getTasksList();
    const auto next = std::find_if(tasks.begin(), tasks.end(), [](const auto& task) { return !task->isComplete(); });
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
    list.onTap("", [this](int row) { choose(row); });
    list.show(
        map()->getTasksList().size(),
        [this](Node& cell, int row) { fillTask(cell, *map()->getTasksList()[static_cast<std::size_t>(row) - 1]); },
        true);
    choose(_chosen);
  } else {
    showMaps();
    setText("main.deed.name", text("Myth_Finds_Next"));
    setText("main.deed.desc", text("Myth_Finds_NextDesc"));
    child("main.deed.worth").setVisible(false);
  }
  showTrack();
}

void MythAchieveMainMediator::showMaps() {
  for (int place = 1; place <= kMaps; ++place) {
    const std::string path = "main.maps.map_" + std::to_string(place);
    const bool known = place <= static_cast<int>(all().getMapList().size());
    child(path).setVisible(known);
    if (!known) continue;
    const MythMapDp& map = *all().getMapList()[static_cast<std::size_t>(place) - 1];
    const auto done = static_cast<int>(map.getCompleteDpTask().size()),
               count = static_cast<int>(map.getTasksList().size());
    setText(path + ".name", map.getName());
    view()
        .child<Bar>(path + ".slider_bar")
        .setPercent(100.0f * static_cast<float>(done) / static_cast<float>(std::max(count, 1)));
    setText(path + ".count", text("MYTH_KEY_COUNT", Value::map({{"cur", done}, {"max", count}})));
    const double rate = map.getTotalScore() > 0 ? floorFixed(100 * map.getScore() / map.getTotalScore()) : 0;
    setText(path + ".percent",
            text("Myth_Finds_Rate", Value::map({{"rate", text("MYTH_DP_COM_RATE", Value::map({{"rate", rate}}))}})));
    onTap(path, [this, tab = place + 1] { dispatch(EVT_MYTH_ACHIEVE_CHANGE_TAB, tab); });
  }
}

// --- the finds of one map

void MythAchieveMainMediator::fillTask(Node& cell, const MythDpTask& task) {
  const bool done = task.isComplete();
  cell.child("lens").setVisible(task.getIndex() == _chosen);
  cell.child<Cutout>("moth").setCutout(done ? kMoths[task.getIndex() % std::size(kMoths)] : "mothAwaited");
  cell.child("progress").setVisible(!done && task.getTargetValue().present());
  cell.child<Label>("progress.count")
      .setText(text("MYTH_KEY_COUNT",
                    Value::map({{"cur", countOf(task.getCurValue())}, {"max", countOf(task.getTargetValue())}})));
}

void MythAchieveMainMediator::choose(int place) {
  _chosen = place;
  view().child<TableView>("main.list").reload();
  const MythDpTask& task = *map()->getTasksList()[static_cast<std::size_t>(place) - 1];
  setText("main.deed.name", task.getTaskName());
  setText("main.deed.desc", world().get<Conditionkeeper>().getConditionDesc(task.getCondition().at(0)));
  child("main.deed.worth").setVisible(true);
  setText("main.deed.worth.count", text("MYTH_KEY_COUNT", Value::map({{"cur", countOf(task.getCurValue())},
                                                                      {"max", countOf(task.getTargetValue())}})));
  child("main.deed.worth.count").setVisible(task.getTargetValue().present());
  setText("main.deed.worth.score", text("Myth_Sweep_Dp_Score_Text", Value::map({{"num", task.getScore()}})));
}

// --- prizes

/// Each prize has a stretch of the bar, which is full when its points are there.
void MythAchieveMainMediator::showTrack() {
  const Value& rewards = track().getRewardList();
  const double score = track().getScore(), total = map() ? map()->getTotalScore() : all().getTotalScore();
  setText("track.points.dp_num", std::to_string(static_cast<std::int64_t>(score)));
  setText("track.points.dp_all", text("Myth_Finds_Of", Value::map({{"num", total}})));
  auto& prizes = view().child<ScrollView>("track.prizes");
  prizes.content().removeChildren();
  const Node* next = nullptr;
  double before = 0;
  for (int place = 1; place <= static_cast<int>(rewards.size()); ++place) {
    const Value& prize =
        world().config().getRecordById("MythDPReward", rewards.at(static_cast<std::size_t>(place) - 1).view());
    const double needed = prize["ScoreCondition"].number();
    Node& share = prizes.content().add(child("share").clone());
    share.child<Bar>("progress_bar")
        .setPercent(static_cast<float>(100 * std::clamp((score - before) / std::max(needed - before, 1.0), 0.0, 1.0)));
    before = needed;
    Node& box = share.child("box");
    const bool taken = MythGame::getRewardState(place, track().getTakenRewards()),
               big = prize["BigIcon"].integer() != 0;
    if (!taken && !next) next = &share;
    box.child<Sprite>("picture").setPicture(Pictures::icon(big ? "chestGold" : "gift", 50));
    box.child<Label>("needed").setText(countOf(prize["ScoreCondition"]));
    box.setOpacity(taken ? 110 : 255);
    redPoint(box, [this, place] { return _game.canTake(track(), place); });
    onTap(box, [this, place] { openBox(place); });
  }
  if (next) prizes.reveal(*next, false);
  view().child<Button>("track.btn_claim").setEnabled(firstReady() > 0);
}

void MythAchieveMainMediator::openBox(int place) {
  const Value& prize = world().config().getRecordById(
      "MythDPReward", track().getRewardList().at(static_cast<std::size_t>(place) - 1).view());
  const bool taken = MythGame::getRewardState(place, track().getTakenRewards());
  const bool skill = prize["Type"].view() == "SKILL";
  popup(kRewardBoxView,
        {.title = text("Myth_Finds"),
         .desc = skill ? text("Skill_MothMap") : text("Myth_Finds_Box", Value::map({{"num", prize["ScoreCondition"]}})),
         .rewards = skill ? Rewards() : RewardSystem(world()).getContent(prize["Value"].view()),
         .state = taken                           ? RewardBox::State::kReceived
                  : _game.canTake(track(), place) ? RewardBox::State::kReady
                                                  : RewardBox::State::kClosed},
        [this, place](const RewardBoxAnswer& answer) {
          if (answer.claim) get<MythSystem>().requestTakeDpReward(map() ? map()->getId() : "", place);
        });
}

/// The first prize that waits, or 0.
int MythAchieveMainMediator::firstReady() const {
  for (int place = 1; place <= static_cast<int>(track().getRewardList().size()); ++place)
    if (_game.canTake(track(), place)) return place;
  return 0;
}

}  // namespace qel
