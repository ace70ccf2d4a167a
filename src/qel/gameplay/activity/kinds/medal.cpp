/*
 * Builds the medal activity: its main screen with three tabs, the two kinds of page behind them,
 * and the popups for a new or grown medal, for late exp and for buying. The screen picks the first
 * tab by what is waiting to be claimed, and passes its own refresh() on to the open page.
 * Mediators hold the activity's id rather than its model, and ask medalOf() again whenever they
 * draw or get an answer, since the activity may have ended meanwhile. Claims go to ActivitySystem
 * and purchases to RechargeAndVipSystem; the state drawn afterwards is read from the model, not
 * from the answer.
 */
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/ViewRegistry.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/MedalActivity.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {
namespace {

// The numbers double as tab numbers: firstTab() casts a value to int for the tab widget, and
// showTab() casts the clicked tab back. They must follow the order of the tabs in enterWithData(),
// starting at 1.
enum class MedalViewType : int { kMedalReward = 1, kDailyTask = 2, kWeekTask = 3 };

struct OpenMedalPage {
  std::string activityId;
  MedalViewType viewType = MedalViewType::kMedalReward;
};
enum class MedalAnim : int { kGained = 1, kGilded = 2, kLevelUp = 3 };
// The levels matter only for kLevelUp. A newLevel of 0 means that none were given, and the popup
// then shows the step to the medal's present level.
struct ShowMedal {
  std::string activityId;
  MedalAnim animType = MedalAnim::kGained;
  int oldLevel = 0, newLevel = 0;
};
constexpr View<OpenActivity> kMedalActivityView{"MedalActivityView"};
constexpr InnerView<OpenMedalPage> kMedalRewardView{"MedalRewardView"};
constexpr InnerView<OpenMedalPage> kMedalTaskView{"MedalTaskView"};
constexpr Popup<ShowMedal> kMedalAnimView{"MedalAnimView"};
constexpr Popup<OpenActivity> kMedalYesterdayRewardView{"MedalYesterdayRewardView"};
/// The popup with what is sold for the medal.
constexpr Popup<OpenActivity> kMedalPayView{"MedalPayView"};

/// The medal's model; null once the activity is over.
const MedalActivity* medalOf(const Actor& who, const std::string& id) {
  // The cast gives null for a missing activity and also for one of another type, so callers need
  // just one check.
  return dynamic_cast<const MedalActivity*>(who.get<ActivitySystem>().getActivityById(id));
}

/// The screen of MedalActivity: a medal, of which a larger part shines with each level, and three tabs with the levels,
/// the tasks of the day and the tasks of the week.
class MedalActivityMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);
  // Catches up on a tellSupply() that returned early because another screen lay on top.
  void resumeWithData(const Payload&) override { tellSupply(); }

 private:
  void refresh() override;
  void showTime() override { setText("time.left", timeLeft()); }
  int firstTab() const;
  void showTab(int tab);
  void tellSupply();
  // A reference leaves no room for a null check. The red point checks and tellSupply() go through
  // medalOf() instead, which can report that the activity is gone.
  const MedalActivity& medal() const { return activityAs<MedalActivity>(); }

  // Set in enterWithData() before the first refresh(), which uses it without a null check.
  TopInfoWidget* _top = nullptr;
};

void MedalActivityMediator::enterWithData(const OpenActivity& data) {
  if (!begin<MedalActivity>(data)) return;
  _top = &showTopInfo(*this, "", {CurrencyIdKind::kPower, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  // Wraps a check into a function that looks the medal up anew on each call, so a tab has no red
  // point once the activity is over. The check is captured by value because the returned function
  // outlives this call.
  const auto waits = [this](auto check) {
    return [this, check] {
      const MedalActivity* now = medalOf(*this, _id);
      return now && check(*now);
    };
  };
  constexpr auto kReady = ActivityTaskStatus::kFinishNotGet;
  bindWidget<TabBtnWidget>(
      "scenery.tabs",
      {.btnDatas = {{.tabText = text("Medal_Title1"),
                     .redPointFunc = waits([](const MedalActivity& now) { return now.hasMedalReward(); })},
                    {.tabText = text("Medal_Title2"), .redPointFunc = waits([](const MedalActivity& now) {
                                                        return now.getDailyTaskCountByStatus(kReady) > 0;
                                                      })},
                    {.tabText = text("Medal_Title3"), .redPointFunc = waits([](const MedalActivity& now) {
                                                        return now.getWeekTaskCountByStatus(kReady) > 0;
                                                      })}},
       .onClickTab = [this](int tab) { showTab(tab); },
       .selected = firstTab(),
       .ignoreRedSelectState = true});
  // The second move undoes the first, so the rag is back in its place every 1.4 seconds and
  // doesn't drift.
  child("scenery.rag")
      .run(repeatForever(
          sequence({moveBy(0.7f, {46, 34}).eased(Ease::sine), moveBy(0.7f, {-46, -34}).eased(Ease::sine)})));
  mapEvent(EVT_ACTIVITY_RESET, &MedalActivityMediator::tellSupply);
  refresh();
  // The note under the activity's id tells whether this screen has been opened before. On the
  // first visit the new medal is shown, and tellSupply() is left to that popup's callback, so that
  // the two popups don't come at once. The note is set before the event goes out, so a listener
  // that reads it finds it set.
  if (notesOf(client()).boolean(_id)) return tellSupply();
  notesOf(client()).set(_id, true);
  dispatch(EVT_REDPOINT_REFRESH);
  popup(kMedalAnimView, {.activityId = _id}, [this](const None&) { tellSupply(); });
}

// Later checks overwrite earlier ones, so the order of rank is level rewards, tasks of the day,
// tasks of the week. With one daily and two weekly tasks to claim the result is 2; with only the
// weekly ones it is 3; with nothing to claim it is 1.
int MedalActivityMediator::firstTab() const {
  constexpr auto kReady = ActivityTaskStatus::kFinishNotGet;
  MedalViewType first = MedalViewType::kMedalReward;
  if (medal().hasMedalReward()) return static_cast<int>(first);
  if (medal().getWeekTaskCountByStatus(kReady) > 0) first = MedalViewType::kWeekTask;
  if (medal().getDailyTaskCountByStatus(kReady) > 0) first = MedalViewType::kDailyTask;
  return static_cast<int>(first);
}

void MedalActivityMediator::showTab(int tab) {
  const OpenMedalPage page{_id, static_cast<MedalViewType>(tab)};
  // The old page goes first, so that the slot holds one page at a time. Both task tabs use the
  // same view, and only the viewType in the payload tells them apart.
  removePages("scenery.page");
  showPage("scenery.page", page.viewType == MedalViewType::kMedalReward ? kMedalRewardView : kMedalTaskView, page);
}

void MedalActivityMediator::refresh() {
  _top->updateTitle(medal().getTitle());
  const int level = medal().getLevel();
  const float whole = child("scenery.medal").size().height;
  Node& shiny = child("scenery.medal.shiny");
  // The shining part is as wide as the medal is high, and its height grows with the level: at
  // level 20 of 50, a medal 300 high shines up to 120. The lower bound of 1 keeps a maximum level
  // of 0 from dividing by zero.
  shiny.setSize({whole, whole * static_cast<float>(level) / static_cast<float>(std::max(medal().getMaxLevel(), 1))});
  setText("scenery.level.Text_level", text("Task_UI29", Value::map({{"level", level}})));
  // The progress is a fraction, while the bar takes percent: 0.25 becomes 25.
  view().child<Bar>("scenery.level.shine").setPercent(static_cast<float>(100 * medal().getLevelProgress()));
  // There may be no page yet. An open one is updated in place and not rebuilt, so a chosen task
  // stays chosen.
  if (BaseViewMediator* shown = page("scenery.page")) shown->refreshView();
}

/// Tells the player once a day how much exp the medal got for tasks of the days before. While another screen covers
/// this one, that waits for resumeWithData().
void MedalActivityMediator::tellSupply() {
  if (!view().shown()) return;
  const MedalActivity* now = medalOf(*this, _id);
  // The suffix keeps this note apart from the one that enterWithData() stores under the plain id.
  const std::string told = _id + "YesterdayReward";
  if (!now || now->getSupplyExp() <= 0 || hasSeenToday(client(), told)) return;
  // Marked only after all the checks, so a call with nothing to tell doesn't use up the day, and
  // before the popup, so that a resume after it finds the day done.
  markSeenToday(client(), told);
  popup(kMedalYesterdayRewardView, {_id});
}

/// The tab with the levels and their two rewards: one for all players, one for those who have bought the gilded medal.
class MedalRewardMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView(const OpenMedalPage& data);
  void refreshView() override;

 private:
  void take();
  std::string _id;
  // Each shown level with its row, in the order of the config, which refreshView() relies on. The
  // rows belong to the list; the pointers stay good because this class adds rows once and never
  // removes them.
  std::vector<std::pair<int, Node*>> _levels;
};

void MedalRewardMediator::setupView(const OpenMedalPage& data) {
  _id = data.activityId;
  const MedalActivity* medal = medalOf(*this, _id);
  if (!medal) return;
  auto& list = view().child<ScrollView>("band.levels");
  // A single reward gets a large icon, while several share the place with smaller ones.
  const auto fill = [this](Node& place, const std::string& reward) {
    const Rewards inside = world().get<RewardSystem>().getContent(reward);
    get<IconFactory>().fill(place, inside, {.size = inside.size() > 1 ? 56.0f : 84.0f});
  };
  Node* next = nullptr;
  // Only levels listed under ShowLevel get a row, so a reward at another level doesn't appear here
  // even if it can be claimed.
  for (const Value& entry : medal->getMedalConfig()["ShowLevel"].items()) {
    const int level = entry.asInt();
    Node& node = list.content().add(child("level").clone()).setVisible(true);
    _levels.emplace_back(level, &node);
    node.child<Label>("number.text").setText(std::to_string(level));
    fill(node.child("tin"), medal->getReward(level, false));
    fill(node.child("gold"), medal->getReward(level, true));
    // Remembers the first row whose common reward isn't taken, whether or not its level has been
    // reached. With rows 10, 20 and 30 and only 10 taken, it is the row of 20.
    if (!next && !medal->isTaken(level, false)) next = &node;
  }
  onTap("btn_take", &MedalRewardMediator::take);
  onTap("btn_gild", [this] { popup(kMedalPayView, {_id}); });
  refreshView();
  qel::adjustLayout(view());
  // Scrolling comes last, when the rows are filled and the layout is adjusted. If all common
  // rewards are taken, next is null and the list stays where it is.
  if (next) list.reveal(*next, false);
}

void MedalRewardMediator::refreshView() {
  const MedalActivity* medal = medalOf(*this, _id);
  if (!medal) return;
  constexpr std::uint8_t kFar = 170, kDone = 100;
  const bool gilded = medal->getIsBuyMasterMedal();
  bool first = true;
  for (const auto& [level, node] : _levels) {
    const bool tin = medal->isTaken(level, false), gold = medal->isTaken(level, true);
    // Marks just the first row whose common reward is open. For taken, taken, open, open, `first`
    // stays true up to the third row, which gets the mark, and is false at the fourth.
    node->child("next").setVisible(first && !tin);
    first = first && tin;
    node->child("tin").setOpacity(tin ? kDone : 255);
    node->child("tinTaken").setVisible(tin);
    // A taken reward is dimmed most, whatever else holds. One that isn't taken is fully opaque
    // with the gilded medal and half faded without it.
    node->child("gold").setOpacity(gold ? kDone : gilded ? 255 : kFar);
    node->child("goldTaken").setVisible(gold);
  }
  child("btn_gild").setVisible(!gilded);
  child("late").setVisible(gilded);
  const std::string gild = medal->getMedalConfig()["GoodMedalPay"].text();
  const auto& till = get<RechargeAndVipSystem>();
  const double price = world().config().row<"Pay">(gild)["Price"].number();
  setText("btn_gild.price", till.priceText(price));
  till.markPrice(view().child<Label>("btn_gild.price"), price);
  // Follows the same check as the first tab's red point, so the button and the point agree.
  child("btn_take").setVisible(medal->hasMedalReward());
}

// The request names no level, so one tap asks for the level rewards as a whole, and the popup
// lists what the answer says was given. The rows change only when refreshView() runs again.
void MedalRewardMediator::take() {
  get<ActivitySystem>().requestDoActivity(
      _id, Value::map({{"doActivityType", MedalActivity::kTakeLevels}}), bind([this](const Value& answer) {
        popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["rewards"])});
      }));
}

/// The tab with the tasks of the day, or of the week. Each task is a badge, and the part of it that shines is the
/// progress of the task.
class MedalTaskMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView(const OpenMedalPage& data);
  void refreshView() override;

 private:
  const ActivityTasks* tasks() const;
  void show(Node& badge, const ActivityTask& task);
  void choose(const std::string& taskId);
  void claimExp();

  // Names the activity and says which of its two task lists this page shows.
  OpenMedalPage _page;
  // The ids of all tasks with their badges on the screen. Their order doesn't change until there are other tasks.
  std::vector<std::pair<std::string, Node*>> _badges;
  // An id and not a pointer, so it can be looked up in the current list each time. It is empty
  // when there are no tasks.
  std::string _chosen;
};

const ActivityTasks* MedalTaskMediator::tasks() const {
  const MedalActivity* medal = medalOf(*this, _page.activityId);
  if (!medal) return nullptr;
  // Any view type other than kDailyTask gives the tasks of the week. The pointer leads into the
  // model, so callers fetch it for each use and don't store it.
  return _page.viewType == MedalViewType::kDailyTask ? &medal->getDailyTasks() : &medal->getWeekTasks();
}

void MedalTaskMediator::setupView(const OpenMedalPage& data) {
  // Has to come before refreshView(), because tasks() reads the page to find the activity and the
  // list.
  _page = data;
  onTap("btn_get", &MedalTaskMediator::claimExp);
  onTap("btn_go", [this] {
    // The task is looked up at the tap, so the link belongs to whichever task is chosen then.
    if (const ActivityTask* task = tasks() ? tasks()->find(_chosen) : nullptr) openLink(task->getDestUrl());
  });
  refreshView();
}

void MedalTaskMediator::refreshView() {
  const ActivityTasks* now = tasks();
  if (!now) return;
  // Equal counts alone aren't enough: badges a and b against tasks a and c are both two, but b
  // isn't found, so the badges are rebuilt. With no badges and no tasks this is true, and choose()
  // then hides the details.
  const bool same = static_cast<int>(_badges.size()) == now->size() &&
                    std::ranges::all_of(_badges, [now](const auto& one) { return now->find(one.first); });
  // The tab has just opened, or a new day has brought other tasks.
  if (!same) {
    // The pointers are dropped together with the badges they lead to, so that none is left to a
    // removed node.
    _badges.clear();
    Node& list = view().child<ScrollView>("band.tasks").content();
    list.removeChildren();
    Node* pair = nullptr;
    for (const ActivityTask* task : now->sorted()) {
      // Badges fill columns of two, the even index above and the odd one below; five tasks make
      // three columns, the last with one badge. The size is read before the new badge is added, so
      // it is that badge's index, and the very first one always creates a column.
      const bool above = _badges.size() % 2 == 0;
      if (above) pair = &list.add(child("pair").clone()).setVisible(true);
      Node& badge = pair->add(child("task").clone()).setVisible(true);
      placeAt(badge, {84, above ? 206.0f : 71.0f});
      _badges.emplace_back(task->getId(), &badge);
      // Keeps a copy of the id, because the task pointer is only meant for this pass.
      onTap(badge, [this, id = task->getId()] { choose(id); });
    }
    _chosen = _badges.empty() ? "" : _badges.front().first;
  }
  // Every id here is in the list: either the test above has found it, or the badge was just made
  // from that list.
  for (const auto& [id, badge] : _badges) show(*badge, *now->find(id));
  // Choosing the same task again brings its details and buttons in line with its new status.
  choose(_chosen);
}

void MedalTaskMediator::show(Node& badge, const ActivityTask& task) {
  const bool ready = task.getStatus() == ActivityTaskStatus::kFinishNotGet;
  const bool taken = task.getStatus() == ActivityTaskStatus::kGet;
  double done = 0, wanted = 1;
  // Only the first value of a task counts as its progress. A task without values is drawn as 0/1,
  // and a target below 1 is raised to 1 so that the division holds.
  if (!task.getTaskValueList().empty()) {
    done = task.getTaskValueList()[0].currentValue;
    wanted = std::max(task.getTaskValueList()[0].targetValue, 1.0);
  }
  badge.setOpacity(taken ? 190 : 255);
  // At 3 of 4 the shining part is 67.5 of 90 high. It is capped at 90 for progress beyond the
  // target, though the text still shows the real count, and a ready or taken task shines in full
  // whatever its numbers say.
  badge.child("shiny").setSize({90, 90 * static_cast<float>(taken || ready ? 1 : std::min(done / wanted, 1.0))});
  badge.child<Sprite>("TaskIcon").setPicture(task.getIcon());
  badge.child("ready").setVisible(ready);
  badge.child("num.text").setVisible(!taken);
  badge.child("num.tick").setVisible(taken);
  badge.child<Label>("num.text")
      .setText(GameStyle::amountText(static_cast<std::int64_t>(done)) + "/" +
               GameStyle::amountText(static_cast<std::int64_t>(wanted)));
  badge.child<Label>("title").setText(task.getName());
}

// Moves the glow to one badge and fills the details beside the list. If the id isn't found or the
// activity is over, the details and both buttons are hidden.
void MedalTaskMediator::choose(const std::string& taskId) {
  _chosen = taskId;
  for (const auto& [id, badge] : _badges) badge->child("glow").setVisible(id == taskId);
  const ActivityTask* task = tasks() ? tasks()->find(taskId) : nullptr;
  for (const char* part : {"now", "btn_get", "btn_go"}) child(part).setVisible(task != nullptr);
  if (!task) return;
  setText("now.name", task->getName());
  const Rewards shine = world().get<RewardSystem>().getContent(task->getReward());
  // Shows the amount of the first reward only.
  setText("now.gain", shine.empty() ? "" : text("Medal_Shine", Value::map({{"num", shine[0].amount}})));
  // The status lets at most one of the two buttons show. A taken task has neither, nor has an
  // unfinished one without a link.
  child("btn_get").setVisible(task->getStatus() == ActivityTaskStatus::kFinishNotGet);
  child("btn_go").setVisible(task->getStatus() == ActivityTaskStatus::kUnfinish && !task->getDestUrl().empty());
}

/// Claims the exp of the chosen task, and plays an animation in which it flies into the medal.
void MedalTaskMediator::claimExp() {
  const MedalActivity* medal = medalOf(*this, _page.activityId);
  if (!medal) return;
  // Read before the request, since the model may already hold the new level when the answer comes.
  const int before = medal->getLevel();
  get<ActivitySystem>().requestDoActivity(
      _page.activityId, Value::map({{"doActivityType", MedalActivity::kClaimTaskExp}, {"taskId", _chosen}}),
      bind([this, before](const Value&) {
        get<Audio>().play("Se_Alert_Gain");
        const auto badge = std::ranges::find_if(_badges, [this](const auto& one) { return one.first == _chosen; });
        // The badge may be gone if the list was rebuilt while waiting; then there is just no
        // animation.
        if (badge != _badges.end()) {
          auto& shine = view().make<Sprite>("IR_AMExp");
          shine.setPosition(view().fromWorld(badge->second->worldBounds().center())).setZ(10);
          shine.run(sequence({moveTo(0.4f, {234, 318}).eased(Ease::inSine), removeSelf()}));
        }
        // Chooses the next task that can be claimed.
        for (const ActivityTask* task : tasks() ? tasks()->sorted() : std::vector<const ActivityTask*>())
          if (task->getStatus() == ActivityTaskStatus::kFinishNotGet) {
            choose(task->getId());
            break;
          }
        const MedalActivity* now = medalOf(*this, _page.activityId);
        // The popup comes only at every tenth level.
        if (now && now->getLevel() / 10 > before / 10)
          popup(kMedalAnimView, {.activityId = _page.activityId,
                                 .animType = MedalAnim::kLevelUp,
                                 .oldLevel = before,
                                 .newLevel = now->getLevel()});
      }));
}

/// The popup that shows the medal when it is new, when it is gilded, or after some levels.
class MedalAnimMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowMedal& data);
  void onTouchMaskLayer() override {
    if (_canClose) close();
  }

 private:
  bool _canClose = false;
};

// Sets up one layout for all three occasions. The medal is golden when it has just been gilded, or
// at a level-up if the gilded one is owned.
void MedalAnimMediator::enterWithData(const ShowMedal& data) {
  // Seconds before a tap beside the popup can close it.
  constexpr float kSeen = 50.0f / 30;
  const MedalActivity* medal = medalOf(*this, data.activityId);
  if (!medal) return close();
  const bool levelUp = data.animType == MedalAnim::kLevelUp;
  const bool gold = data.animType == MedalAnim::kGilded || (levelUp && medal->getIsBuyMasterMedal());
  child("main.medal.gold").setVisible(gold);
  child("main.medal.dull").setVisible(!gold);
  child("main.medal").setScale(0.2f).run(scaleTo(0.5f, 1.0f).eased(Ease::outBack));
  child("main.name").setVisible(!levelUp);
  setText("main.name", text(data.animType == MedalAnim::kGained ? "Medal_NormalName" : "Medal_SpecialName"));
  child("main.levels").setVisible(levelUp);
  // A new medal shows a fixed text here. At a level-up the label comes back further down, but only
  // if there are rewards to name.
  child("main.rewards").setVisible(data.animType == MedalAnim::kGained);
  setText("main.rewards", text("Medal_Since"));
  get<Audio>().play(levelUp ? "Se_Effect_Common_Levelup" : "Se_Alert_Gain");
  // A new or gilded medal has to be seen for about 1.67 seconds before a tap closes it, while a
  // level-up can be closed at once.
  if (!levelUp) return after(kSeen, [this] { _canClose = true; });
  _canClose = true;
  // Without given levels, a medal now at level 7 is shown going from 6 to 7.
  const int newest = data.newLevel > 0 ? data.newLevel : medal->getLevel();
  const int before = data.newLevel > 0 ? data.oldLevel : newest - 1;
  setText("main.levels.level1", text("Task_UI29", Value::map({{"level", before}})));
  setText("main.levels.level2", text("Task_UI29", Value::map({{"level", newest}})));
  std::vector<Rewards> passed;
  // The old level's rewards are left out and the new one's included: from 18 to 20 this collects
  // levels 19 and 20.
  for (int level = before + 1; level <= newest; ++level) passed.push_back(medal->getLevelRewards(level));
  const Rewards all = RewardSystem::mergeRewards(passed);
  if (all.empty()) return;
  child("main.rewards").setVisible(true);
  // Names the first merged reward; the number is how many entries there are after merging, not an
  // amount.
  setText("main.rewards", text("Medal_LevelUp", Value::map({{"itemname", world().get<RewardSystem>().getName(all[0])},
                                                            {"num", all.size()}})));
}

// Only reports the exp that tellSupply() found, and claims nothing. It reads the amount again on
// opening, and shows 0 if the activity has ended by then.
class MedalYesterdayRewardMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data) {
    const MedalActivity* medal = medalOf(*this, data.activityId);
    setText("main.words", text("Medal_Yesterday", Value::map({{"num", medal ? medal->getSupplyExp() : 0}})));
  }
};

/// The popup with what is sold for the medal, each offer once: the gilded medal, and packs of exp and items.
class MedalPayMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenActivity& data) {
    _id = data.activityId;
    // A purchase has no callback here; its result shows when the player's data is synchronized and
    // the offers are drawn anew.
    mapEvent(EVT_PLAYER_SYNCHRONIZED, &MedalPayMediator::refresh);
    refresh();
  }

 private:
  void refresh();
  std::string _id;
  // Whether the medal was gilded at the last refresh(), so that the next one can notice the
  // change.
  bool _gilded = false;
};

void MedalPayMediator::refresh() {
  const MedalActivity* medal = medalOf(*this, _id);
  if (!medal) return close();
  Node& parcels = child("main.parcels");
  // Has to be read before the children are removed, as an empty list is the sign of the first run.
  const bool first = parcels.children().empty();
  parcels.removeChildren();
  const std::string gild = medal->getMedalConfig()["GoodMedalPay"].text();
  for (const Value& parcel : medal->getMedalConfig()["PayConfig"].items()) {
    const std::string payId = parcel["pay"].text();
    Node& node = parcels.add(child("parcel").clone()).setVisible(true);
    node.child<Label>("name").setText(text(parcel["name"].text()));
    Rewards inside = world().get<RewardSystem>().getContent(parcel["reward"].view());
    const Rewards shine = world().get<RewardSystem>().getContent(parcel["exp"].view());
    // The exp is added to the items, so that one row of icons shows all that a pack holds.
    inside.insert(inside.end(), shine.begin(), shine.end());
    get<IconFactory>().fill(node.child("rewards"), inside, {.size = 70});
    node.child("golden").setVisible(payId == gild);
    node.child<Label>("worth").setText(
        text("Medal_Worth", Value::map({{"num", GameStyle::amountText(parcel["showValue"].integer())}})));
    auto& buy = node.child<Button>("btn_buy");
    buy.setEnabled(!medal->isBought(payId));
    const auto& till = get<RechargeAndVipSystem>();
    const double price = world().config().row<"Pay">(payId)["Price"].number();
    buy.setText(till.priceText(price));
    // A pack that is already bought keeps its price text, but its button is disabled and the price
    // isn't marked.
    if (buy.enabled()) till.markPrice(buy.caption(), price);
    onTap(buy, [this, payId] { get<RechargeAndVipSystem>().buy(payId); });
  }
  setText("main.purse", get<RechargeAndVipSystem>().purseText());
  // Stores the new state and compares it with the old. A purchase turns false into true and opens
  // the popup once; at the next refresh both are true. The test for the first run keeps a medal
  // gilded earlier from being celebrated whenever this popup opens.
  const bool before = std::exchange(_gilded, medal->getIsBuyMasterMedal());
  if (!first && !before && _gilded) popup(kMedalAnimView, {.activityId = _id, .animType = MedalAnim::kGilded});
}

}  // namespace

namespace kinds {

// Ties each view to its mediator and layout. Only the main screen is entered in ActivityPages,
// because the pages and popups are opened from within the activity.
void medal(Client& client) {
  const char* sample = "ActivityMedal_0801";
  ViewRegistry& views = client.views();
  views.add<MedalActivityMediator>(kMedalActivityView, "asset/ui/MedalActivityView.csb", {sample});
  views.add<MedalRewardMediator>(kMedalRewardView, "asset/ui/MedalRewardView.csb", {sample});
  views.add<MedalTaskMediator>(kMedalTaskView, "asset/ui/MedalTaskView.csb", {sample, MedalViewType::kDailyTask});
  views.add<MedalAnimMediator>(kMedalAnimView, "asset/ui/MedalAnimView.csb", {sample});
  views.add<MedalYesterdayRewardMediator>(kMedalYesterdayRewardView, "asset/ui/MedalYesterdayRewardView.csb", {sample});
  views.add<MedalPayMediator>(kMedalPayView, "asset/ui/MedalPayView.csb", {sample});
  client.get<ActivityPages>().add("MEDAL", kMedalActivityView);
}

}  // namespace kinds
}  // namespace qel
