/*
 * Shows an arena's rewards in two tabs, one for score and one for places, and lets the player
 * claim them singly or all at once. `_entries` holds the list of the open tab, and rows of the
 * table count from 1, so row 1 is entry 0. showTab and refresh read the list anew from the Arena
 * rules before they update the table, the head and the tutorial targets. Claims go out as requests
 * whose callbacks run refresh, so nothing is marked as taken in advance.
 */
#include "qel/gameplay/arena/view/ArenaAwardMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "story/widgets/WeakGuideWidget.h"

namespace qel {

void ArenaAwardMediator::enterWithData(const OfArena& data) {
  _type = data.type;
  showTopInfo(*this, text("Arena_Prizes"), {CurrencyIdKind::kArena, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  setClickEnv("arena.award_back_btn", "btn_back");
  const auto waits = [this](ArenaRewardType type) { return arena().getArena().hasRedPointByType(type); };
  const int early = world().config().constant("Arena_Reward_Level").asInt(40);
  // Outside the tutorial, a waiting score reward opens the score tab, even if one for a place
  // waits too. With nothing waiting, the level decides: at a limit of 40, level 30 opens the
  // places and level 45 the score.
  const bool byRank =
      // The Arena's tutorial ends at the rewards for places.
      get<StoryDirector>().getGuideAgent().isGuiding() ||
      (!waits(ArenaRewardType::kScore) && (waits(ArenaRewardType::kRank) || world().get<Player>().getLevel() < early));
  onTap("main.head.btn_all", [this] {
    if (!arena().getArena().hasRedPointByType(_tab)) return showTip(text("TASK_NOTFINISH"));
    // refresh has to come before the scrolling, because rowToSee looks for the next reward in
    // `_entries`.
    arena().requestGetAllRewards(_tab, bind([this] {
                                   refresh();
                                   view().child<TableView>("main.list").showRow(rowToSee());
                                 }));
  });
  view().child<TableView>("main.list").onTap("btn_get", [this](int row) { onClickGetReward(row); });
  // The tabs must stay in the order of ArenaRewardType, because showTab casts the tab's number, 1
  // or 2, straight to that type.
  bindWidget<TabBtnWidget>(
      "tab_panel",
      {.btnDatas = {{text("Arena_Reward_Score_Tab"), "ticket", {}, [waits] { return waits(ArenaRewardType::kScore); }},
                    {text("Arean_Text24"), "ranking", {}, [waits] { return waits(ArenaRewardType::kRank); }}},
       .onClickTab = [this](int tab) { showTab(tab); },
       .selected = byRank ? 2 : 1,
       .ignoreRedSelectState = true});
  // The score counts for one day, so a reset can change the rewards while the popup is open.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { refresh(); });
  mapEvent(EVT_ARENA_REFRESHARENABYERROR, [this](const None&) { dismiss(); });
  mapEvent(EVT_ARENA_GETDATACLOSEVIEW, [this](const None&) { dismiss(); });
  notifyWaiting("enter_arena_reward_view");
}

/// Shows the player once how to claim a reward, when he has earned one.
void ArenaAwardMediator::didFinishLaunching() {
  const int row = rowToSee();
  Node* next = view().child<TableView>("main.list").cell(row);
  // rowToSee gives 1 even for an empty list, so the missing cell has to be ruled out before
  // `_entries` is indexed. The row may also be one that isn't earned yet, which gets no hint.
  if (!next || _entries[static_cast<std::size_t>(row - 1)].status != ArenaRewardStatus::kFinishNotGet) return;
  WeakGuideWidget::showOnce(client(), "arena_reward1", view(), next->child("btn_get"),
                            {.text = text("NewbieGuide_Text_174"), .guideAnimOffset = {5, 0}, .textOffset = {0, 366}});
}

// The tab and its entries are set first, because fillCell, rowToSee, showHead and setTargets all
// read them.
void ArenaAwardMediator::showTab(int tab) {
  _tab = static_cast<ArenaRewardType>(tab);
  _entries = arena().getArena().getArenaRewardList(_tab);
  auto& list = view().child<TableView>("main.list");
  list.show(_entries.size(), [this](Node& cell, int row) { fillCell(cell, row); });
  list.showRow(rowToSee(), false);
  showHead();
  setTargets();
}

/// Targets for the Arena's tutorial. Cells further down exist only once the screen has its final size.
void ArenaAwardMediator::setTargets() {
  auto& list = view().child<TableView>("main.list");
  if (Node* first = list.cell(1)) setClickEnv("arena.receive_btn", first->child("btn_get"));
  // The tutorial shows the next reward that isn't earned yet.
  const auto next =
      std::ranges::find_if(_entries, [](const auto& entry) { return entry.status == ArenaRewardStatus::kUnfinish; });
  if (next == _entries.end()) return;
  if (Node* cell = list.cell(static_cast<int>(next - _entries.begin()) + 1))
    setClickEnv("arena.reward_icon", cell->child("rewards"), [] {});
}

// Prefers the first reward that can be claimed, then the first that isn't earned yet. For claimed,
// ready, unearned it gives 2; when all are claimed, or the list is empty, it gives 1.
int ArenaAwardMediator::rowToSee() const {
  for (const ArenaRewardStatus wanted : {ArenaRewardStatus::kFinishNotGet, ArenaRewardStatus::kUnfinish}) {
    const auto found = std::ranges::find_if(_entries, [&](const auto& entry) { return entry.status == wanted; });
    if (found != _entries.end()) return static_cast<int>(found - _entries.begin()) + 1;
  }
  return 1;
}

// Updates the open tab in place after a claim or a reset. It doesn't call showRow, so a caller
// that wants to move on to the next reward does that afterwards.
void ArenaAwardMediator::refresh() {
  _entries = arena().getArena().getArenaRewardList(_tab);
  view().child<TableView>("main.list").reload(_entries.size());
  showHead();
  setTargets();
  refreshRedPoints();
}

void ArenaAwardMediator::showHead() {
  const Arena& rules = arena().getArena();
  const bool byScore = _tab == ArenaRewardType::kScore;
  // 0 means that the player hasn't fought in this season; the value and the hint then get texts of
  // their own instead of a place.
  const int best = rules.getCurHighestRank();
  setText("main.head.caption", text(byScore ? "Arena_ScoreToday" : "Arena_BestRank"));
  setText("main.head.value", byScore ? GameStyle::amountText(rules.getCurScore())
                             : best  ? std::to_string(best)
                                     : text("Common_None"));
  setText("main.head.hint", byScore ? text("Arena_ScoreRule", Value::map({{"win", rules.getFightScore(true)},
                                                                          {"lose", rules.getFightScore(false)}}))
                                    : text(best ? "Arena_RankRule" : "Arena_RankFirst"));
  Node& income = child("main.head.income");
  // The head is filled again on each change of tab and each refresh, so the old icons must go
  // first or they would pile up. On the score tab the row stays empty.
  income.removeChildren();
  if (!byScore) get<IconFactory>().fill(income, rules.getTotalIncome(), {.size = 64});
  const auto level = world().config().constant("Arena_OneKeyCollection_Level").integer(50);
  // Below this level the button is hidden, and rewards are claimed one by one in the list.
  child("main.head.btn_all").setVisible(world().get<Player>().getLevel() >= level);
  showKeyPoints(byScore);
  child("main.head.btn_all").setGray(!rules.hasRedPointByType(_tab));
}

/// Shows for each special score how much of its item can be earned until there, and how much score is missing.
void ArenaAwardMediator::showKeyPoints(bool byScore) {
  Node& row = child("main.head.keys");
  row.removeChildren();
  const int score = arena().getArena().getCurScore();
  for (const Value& point : arena().getArena().getKeyPoints().items()) {
    const int goal = point["Num"].asInt(), missing = goal - score;
    if (!byScore || missing <= 0) continue;
    // Smaller scores on the way give the item, too.
    std::int64_t waits = 0;
    // With a score of 120 and a goal of 200, the entries for 150 and 200 count and the one for 100
    // doesn't, even if it is still unclaimed; 80 points are missing. The amounts include the
    // player's effects, which getRewards adds.
    for (const ArenaRewardEntry& entry : _entries)
      if (entry.goal > score && entry.goal <= goal)
        for (const Reward& reward : arena().getArena().getRewards(entry))
          if (reward.code == point["item"].view()) waits += reward.amount;
    Node& key = row.add(child("key").clone());
    key.setVisible(true);
    key.child<Sprite>("icon").setPicture(get<IconFactory>().createPic(point["item"].view()));
    key.child<Label>("missing").setText(
        text("Arena_Reward_Next_Score_Text",
             Value::map({{"num", GameStyle::amountText(waits)}, {"score", missing}, {"goal", goal}})));
    // Looks for the goal at the time of the tap instead of keeping a row, because `_entries` may
    // have been replaced since. Without an entry for exactly this goal, the list stays where it
    // is.
    onTap(key, [this, goal] {
      for (std::size_t i = 0; i < _entries.size(); ++i)
        if (_entries[i].goal == goal) view().child<TableView>("main.list").showRow(static_cast<int>(i) + 1);
    });
  }
}

// Sets each part anew, including gray and visibility, because a cell may be filled again after its
// reward's status has changed. The button and the state text exclude each other: a reward that is
// ready shows only the button.
void ArenaAwardMediator::fillCell(Node& cell, int row) {
  const ArenaRewardEntry& entry = _entries[static_cast<std::size_t>(row - 1)];
  const bool ready = entry.status == ArenaRewardStatus::kFinishNotGet;
  cell.child<Label>("what").setText(text(entry.type == ArenaRewardType::kScore ? "Arena_Score" : "Arena_Rank"));
  cell.child<Label>("goal").setText(GameStyle::amountText(entry.goal));
  Node& rewards = cell.child("rewards");
  rewards.removeChildren();
  get<IconFactory>().fill(rewards, arena().getArena().getRewards(entry), {.size = 96});
  rewards.setGray(entry.status == ArenaRewardStatus::kGet);
  cell.child("btn_get").setVisible(ready);
  cell.child("state").setVisible(!ready);
  cell.child<Label>("state").setText(text(entry.status == ArenaRewardStatus::kGet ? "Arena_Taken" : "Arena_NotYet"));
}

void ArenaAwardMediator::onClickGetReward(int row) {
  // Takes a copy, because refresh replaces `_entries` and a reference into it would then dangle.
  const ArenaRewardEntry entry = _entries[static_cast<std::size_t>(row - 1)];
  // Sends no request for a reward that is claimed or unearned; the player gets a tip instead.
  if (entry.status != ArenaRewardStatus::kFinishNotGet) return showTip(text("TASK_NOTFINISH"));
  arena().requestGetReward(entry, bind([this] { refresh(); }));
}

}  // namespace qel
