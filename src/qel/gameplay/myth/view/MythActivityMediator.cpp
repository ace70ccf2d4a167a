/*
 * Shows a Moth Week on four tabs: the clubs as jars on shelves, the club's tasks, the player's own
 * tasks and the rules. Choosing a tab sets _tab, draws what is already known with refresh, and
 * then asks the server for newer data with reload, which draws nothing itself. On the clubs' tab,
 * a tap on a jar stores the club in _chosen and _club; the first keeps the choice when the shelves
 * are drawn again, the second is what showPlayers opens.
 */
#include "qel/gameplay/myth/view/MythActivityMediator.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/myth/view/MythFaces.h"
#include "qel/gameplay/myth/view/MythPlayerRankMediator.h"
#include "qel/utils/TabController.h"

namespace qel {

void MythActivityMediator::enterWithData(const OpenActivity& data) {
  // Nothing may be set up if this fails, since the next line already uses activity() without a
  // check.
  if (!begin(data)) return;
  showTopInfo(*this, activity()->getTitle());
  constexpr const char* kNames[] = {"MythRank_UI_Name", "MythRankClubTask_name", "MythRankPlayerTask_name",
                                    "MythRankDesc_name"};
  std::vector<Node*> tabs;
  for (int tab = kClubs; tab <= kRules; ++tab) {
    const std::string path = "tabs.tab_" + std::to_string(tab);
    // The names have to stay in the order of the tabs, because a tab finds its name by its number
    // less one.
    setText(path, text(kNames[tab - 1]));
    tabs.push_back(&child(path));
    redPoint(path, [this, tab] {
      // The activity is looked up on each call rather than captured, since it may have changed or
      // gone by then. Without a child activity the tab has no red point.
      const BaseActivity* part =
          activity() ? activity()->getSubActivityById(activity()->getActIdByIndex(static_cast<std::size_t>(tab) - 1))
                     : nullptr;
      return part && part->hasRedPoint();
    });
  }
  for (int rule = 1; rule <= 3; ++rule)
    setText("main.rules.rule_" + std::to_string(rule), text("MythRank_Rule_" + std::to_string(rule)));
  onTap("main.shelves.own.btn_who", &MythActivityMediator::showPlayers);
  // One tap claims one task, the first in sorted order that is ready. The others stay ready for
  // further taps.
  onTap("main.btn_get", [this] {
    if (const MythTaskActivity* open = tasks())
      for (const ActivityTask* task : open->getSortActivityList())
        if (task->getStatus() == ActivityTaskStatus::kFinishNotGet) return claim(task->getId());
  });
  _tabs = &autoManageObject(std::make_unique<TabController>(client(), std::move(tabs), [this](int tab) {
    // refresh, reload and the list's visibility all go by _tab, so it has to be set first.
    _tab = tab;
    refresh();
    if (child("main.list").visible()) {
      // The layout has to be adjusted first, because placing the rows again would stop their animation.
      adjustLayoutAround(view());
      view().child<TableView>("main.list").raiseRows();
    }
    // Comes after the drawing, so that the tab shows known data while the request is under way.
    reload();
    refreshRedPoints();
    return true;
  }));
  for (const Event<>& news : {EVT_ACTIVITY_RESET, EVT_CLUBAGREEENTER_SUCC})
    mapEvent(news, [this](const None&) { reload(); });
  constexpr float kMinute = 60;
  // Keeps the standings from growing stale while the view stays open. On the rules' tab the timer
  // sends nothing.
  askEvery(kMinute, [this] { reload(); });
  // Runs the callback above, so the first tab is filled before slideIn moves the parts.
  _tabs->selectTabByTag(kClubs);
  slideIn();
}

/// Lets the hero, the remaining time and the tabs appear one after another.
void MythActivityMediator::slideIn() {
  slideAndFadeIn(child("main.hero"), {-40, 0}, 0.25f, 0.12f);
  slideAndFadeIn(child("remaintime"), {300, 0}, 0.25f, 0.2f);
  slideAndFadeIn(child("main.bubble"), {0, -20}, 0.5f, 0.16f);
  // The third argument grows with the tab, from 0.54 for the first to 0.66 for the fourth, which
  // staggers them.
  for (int tab = kClubs; tab <= kRules; ++tab)
    slideAndFadeIn(child("tabs.tab_" + std::to_string(tab)), {0, -30}, 0.5f + 0.04f * static_cast<float>(tab), 0.12f);
}

void MythActivityMediator::reload() {
  // The rules are plain texts set in enterWithData, so their tab has nothing to ask for.
  if (activity() && _tab != kRules) _system.requestChildActivityById(_id, part(), {});
}

void MythActivityMediator::refresh() {
  child("main.rules").setVisible(_tab == kRules);
  // A player who has left a club can still claim the rewards of the club's tasks.
  const bool waits = _tab == kClubTasks && tasks() && tasks()->hasRewardToGet();
  // Without a club, a reward that still waits keeps `alone` false and the list visible. Once it is
  // claimed, `waits` turns false, and the notice in "main.none" takes the list's place.
  const bool alone = _tab == kClubTasks && !waits && !get<ClubSystem>().getHasJoinClub();
  const bool shown = _tab == kPlayerTasks || (_tab == kClubTasks && !alone);
  child("main.board").setVisible(shown || alone);
  child("main.none").setVisible(alone);
  child("main.list").setVisible(shown);
  child("main.btn_get").setVisible(shown);
  child("main.shelves").setVisible(_tab == kClubs);
  if (shown) showTasks();
  if (_tab == kClubs) showClubs();
}

/// Draws a jar for each club: the best clubs have the largest ones, and the player's own is lit. Places without a club
/// have covered jars.
void MythActivityMediator::showClubs() {
  // Places 1 to 3 go on the first shelf, 4 to 10 on the second and the rest into the table.
  // kMiddle is thus where the second shelf ends, not how many jars it holds.
  constexpr std::size_t kLarge = 3, kMiddle = 10, kSmall = 7;
  // The jars are cloned anew on each drawing and would pile up if the old ones stayed.
  for (const char* shelf : {"main.shelves.shelf_1", "main.shelves.shelf_2"}) child(shelf).removeChildren();
  showRewards();
  // The cast gives null if there is no such activity. The list of clubs is then empty, and all
  // jars are covered.
  const auto* all = dynamic_cast<const MythClubRankActivity*>(activity()->getSubActivityById(part()));
  const Value clubs = all ? all->getClubs() : Value::list(), own = all ? all->getOwn() : Value::map();
  const std::int64_t ownRank = own["rank"].integer();
  for (std::size_t place = 0; place < kMiddle; ++place) {
    const bool large = place < kLarge;
    Node& jar =
        child(large ? "main.shelves.shelf_1" : "main.shelves.shelf_2").add(child(large ? "club" : "clubSmall").clone());
    fillJar(jar, clubs.at(place), ownRank);
    if (!large || place >= clubs.size()) continue;
    const bool ours = clubs.at(place)["rank"].integer() == ownRank;
    jar.child<Label>("label.name").setStyle(Skin::text("small", ours ? Surface::Lit : Surface::Night));
    jar.child<Label>("label.name").setText(clubs.at(place)["name"].text());
  }
  auto& others = view().child<TableView>("main.shelves.shelf_3");
  // Has to be read before show fills the table. Only the first filling scrolls to the player's own
  // club, so later updates don't pull the list away from where he has scrolled.
  const bool first = others.rows() == 0;
  // The table has at least 17 - 10 = 7 rows: 5 clubs leave all 7 covered, and 30 clubs give 20
  // rows. The maximum also keeps the unsigned subtraction from wrapping around when there are
  // fewer than 10 clubs.
  others.show(
      std::max(clubs.size(), kMiddle + kSmall) - kMiddle,
      [this, clubs, ownRank](Node& jar, int row) {
        // Row 1 is index 10, the eleventh club.
        fillJar(jar, clubs.at(kMiddle + static_cast<std::size_t>(row) - 1), ownRank);
      },
      true);
  // Rank 14 is row 4. Ranks up to 10 give 0 or less and need no scrolling, because their jars are
  // on the upper shelves.
  const int row = static_cast<int>(ownRank) - static_cast<int>(kMiddle);
  if (first && row > 0 && row <= static_cast<int>(others.rows())) others.showRow(row, false);
  const auto jars = clubs.items();
  // Finds the tapped club by its id, so that its new score is shown even if its rank has changed.
  // If it is no longer listed, the player's own club is shown.
  const auto chosen = std::ranges::find_if(jars, [this](const Value& club) { return club["id"].view() == _chosen; });
  showClub(chosen == jars.end() ? own : *chosen);
}

/// An empty `club` leaves the jar covered.
void MythActivityMediator::fillJar(Node& jar, const Value& club, std::int64_t ownRank) {
  for (const char* part : {"label", "light"}) jar.child(part).setVisible(!club.empty());
  jar.setTouchable(!club.empty());
  if (club.empty()) {
    jar.child<Cutout>("jar").setCutout("mothJarCovered");
    return;
  }
  const std::int64_t rank = club["rank"].integer();
  const bool ours = rank == ownRank;
  // The order of the cases matters. The player's own club gets "mothJarMany" on rank 2 but
  // "mothJarOwn" on rank 5, where another club gets "mothJarSome". On the first two ranks only the
  // light and the label's look mark it as his.
  jar.child<Cutout>("jar").setCutout(rank == 1   ? "mothJarFull"
                                     : rank == 2 ? "mothJarMany"
                                     : ours      ? "mothJarOwn"
                                     : rank <= 6 ? "mothJarSome"
                                                 : "mothJarFew");
  jar.child("light").setVisible(ours || rank == 1);
  jar.child<Panel>("label").setLook(ours ? "lit flat" : "night flat");
  jar.child<Label>("label.rank").setStyle(Skin::text("number small", ours ? Surface::Lit : Surface::Night));
  jar.child<Label>("label.rank").setText(std::to_string(rank));
  onTap(jar, [this, club] {
    // Remembered for showClubs, which would otherwise go back to the player's own club at the next
    // drawing.
    _chosen = club["id"].text();
    showClub(club);
  });
}

void MythActivityMediator::showClub(const Value& club) {
  _club = club;
  const bool known = !club.empty();
  for (const char* part : {"rank", "moths", "score", "btn_who"})
    child(std::string("main.shelves.own.") + part).setVisible(known);
  // An empty club means that there is no entry for the player's own: either his club isn't in the
  // ranking or he has no club, and the text tells which.
  setText(
      "main.shelves.own.club",
      known ? club["name"].text() : text(get<ClubSystem>().getHasJoinClub() ? "MythRank_NoCatch" : "MythRank_NoClub"));
  setText("main.shelves.own.rank", club["rank"].text());
  setText("main.shelves.own.score", GameStyle::amountText(club["score"].integer()));
}

void MythActivityMediator::showPlayers() {
  // btn_who is hidden while the shown club is empty, so _club has its id and name here.
  popup(kMythPlayerRankView, {.activityId = _id, .clubId = _club["id"].text(), .clubName = _club["name"].text()});
}

void MythActivityMediator::showRewards() {
  const auto& row = world().config().row<ActivityRow>(part());
  std::int64_t before = 0;
  int shelf = 1;
  // Each step covers the ranks after the step before it, so the steps have to ascend. Steps 1, 3,
  // 10 and 20 give cards for 1, 2 to 3, 4 to 10 and 11 to 20. The first two share prizes_1, and
  // the others go to prizes_2 and prizes_3.
  for (const Value& step : row.activityConfig["ranks"].items()) {
    const std::int64_t rank = step["rank"].integer(), first = before + 1;
    const std::string place = "main.shelves.prizes_" + std::to_string(rank <= 3 ? 1 : shelf + 1);
    if (rank > 3) ++shelf;
    // The card for rank 3 joins one that is already in prizes_1, so clearing here would remove
    // that one.
    if (rank != 3) child(place).removeChildren();
    before = rank;
    Node& card = child(place).add(child("prize").clone());
    card.child<Label>("places").setText(
        text(first == rank ? "MythRank_Place" : "MythRank_Places", Value::map({{"from", first}, {"to", rank}})));
    Node& rewards = card.child("rewards");
    for (const Reward& reward : world().get<RewardSystem>().getContent(step["reward"].view())) {
      Node& one = rewards.add(child("reward_row").clone());
      one.child<Sprite>("icon").setPicture(Pictures::icon(world().get<RewardSystem>().getPicture(reward), 24));
      one.child<Label>("num").setText(GameStyle::amountText(reward.amount));
    }
  }
}

void MythActivityMediator::showTasks() {
  const MythTaskActivity* open = tasks();
  // Without a task activity the list is empty, which empties the table and disables the button
  // below.
  const auto all = open ? open->getSortActivityList() : std::vector<const ActivityTask*>();
  view()
      .child<TableView>("main.list")
      .show(
          all.size(), [this, all](Node& cell, int row) { fillTask(cell, *all[static_cast<std::size_t>(row) - 1]); },
          true);
  view().child<Button>("main.btn_get").setEnabled(std::ranges::any_of(all, [](const ActivityTask* task) {
    return task->getStatus() == ActivityTaskStatus::kFinishNotGet;
  }));
}

/// The more is done, the more moths are in the jar.
void MythActivityMediator::fillTask(Node& cell, const ActivityTask& task) {
  constexpr double kFullJar = 4;
  const bool ready = task.getStatus() == ActivityTaskStatus::kFinishNotGet;
  const bool taken = task.getStatus() == ActivityTaskStatus::kGet;
  const auto& values = task.getTaskValueList();
  // Only the task's first value counts. A task without values is treated as 0 of 1.
  const double done = values.empty() ? 0 : values[0].currentValue, needed = values.empty() ? 1 : values[0].targetValue;
  // Rounding up shows a moth as soon as anything is done: 1 of 10 gives ceil(0.4) = 1, and 5 of 10
  // gives 2. 9 of 10 already gives 4, so a full jar alone doesn't mean that the reward is ready;
  // the light does.
  const int moths = taken ? 0 : static_cast<int>(std::ceil(kFullJar * std::min(done / std::max(needed, 1.0), 1.0)));
  cell.child("moths").setVisible(moths > 0);
  if (moths > 0) cell.child<Cutout>("moths").setCutout("mothSwarm" + std::to_string(moths));
  cell.child("light").setVisible(ready);
  cell.child("redpoint").setVisible(ready);
  Node& reward = cell.child("reward");
  // The cell may have been filled before, and its old icons would stay beside the new ones.
  reward.removeChildren();
  get<IconFactory>().fill(reward, world().get<RewardSystem>().getContent(task.getReward()), {.size = 60});
  reward.setGray(taken).setOpacity(taken ? 140 : 255);
  cell.child<Panel>("label").setLook(ready ? "lit flat" : "night flat");
  const Surface paper = ready ? Surface::Lit : Surface::Night;
  cell.child<Label>("label.name").setStyle(Skin::text("small center", paper));
  cell.child<Label>("label.name").setText(task.getDesc());
  cell.child<Label>("label.what").setStyle(Skin::text("number small quiet", paper));
  // Progress beyond the target is cut off, so 12 of 10 reads as 10/10.
  cell.child<Label>("label.what")
      .setText(GameStyle::amountText(static_cast<std::int64_t>(std::min(done, needed))) + "/" +
               GameStyle::amountText(static_cast<std::int64_t>(needed)));
  // `ready` is the status at the time of drawing, so the list has to be drawn again after a claim.
  onTap(cell, [this, ready, id = task.getId()] {
    if (ready) claim(id);
  });
}

// The request goes to the child activity of the open tab, so the task has to belong to that one.
void MythActivityMediator::claim(const std::string& taskId) {
  _system.requestDoChildActivity(_id, part(),
                                 Value::map({{"doActivityType", BaseActivity::kClaim}, {"taskId", taskId}}),
                                 bind([this](const Value& answer) {
                                   showRewardView(answer);
                                   // The claimed task changes its look, and the button may have
                                   // nothing left to claim.
                                   refresh();
                                 }));
}

}  // namespace qel
