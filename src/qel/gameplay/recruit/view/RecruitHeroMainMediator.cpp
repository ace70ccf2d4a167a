/*
 * Frames one page, "main", with tabs, a countdown and the currencies. buildTabs finds the
 * activities and picks a tab; showTab swaps the page and records its activity in _shown, which the
 * countdown reads. Whether _top is visible also tells whether the panels are shown, and leaving,
 * the countdown and the renewal of tabs depend on it. An activity that closes while they are
 * hidden only sets _outdated, and setPanels catches up later.
 */
#include "qel/gameplay/recruit/view/RecruitHeroMainMediator.h"

#include <algorithm>

#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/recruit/model/HeroBoxActivity.h"
#include "qel/gameplay/recruit/model/LimitHeroUpActivity.h"
#include "qel/gameplay/recruit/view/HeroBoxActivityMediator.h"
#include "qel/gameplay/recruit/view/RecruitHeroNormalMediator.h"
#include "qel/utils/Movements.h"

namespace qel {

void RecruitHeroMainMediator::enterWithData(const RecruitHero& data) {
  // Has to come before buildTabs, which writes the title through _top and may reach showTime,
  // where _top is read too.
  _top = &showTopInfo(*this, {}, {"IM_DiamondDraw", CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  buildTabs(data.id);
  every(1, [this] { showTime(); });
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent& closed) {
    // Activities without a tab here don't matter, so the page isn't disturbed when they close.
    if (std::ranges::find(_activities, closed.activityId) == _activities.end()) return;
    _outdated = true;
    if (_top->isVisible()) renewTabs();
  });
  Movements::slideIn(_top->view(), {0, 60}, 0.1f);
  Movements::slideIn(child("tabs"), {0, 60}, 0.2f);
  Movements::slideIn(child("time"), {0, -60}, 0.3f);
}

// Removes the page along with the tabs, since it may belong to the closed activity. The empty id
// lets buildTabs choose, so the player may land on another tab than before.
void RecruitHeroMainMediator::renewTabs() {
  _outdated = false;
  removePages("main");
  buildTabs({});
}

void RecruitHeroMainMediator::onBack() {
  if (_top->isVisible()) dismiss();
}

std::vector<std::string> RecruitHeroMainMediator::findActivities() const {
  std::vector<std::string> found;
  // The order of the types is the order of the tabs, and each type yields one activity at most.
  for (const std::string_view type : {HeroBoxActivity::kTypes[0], LimitHeroUpActivity::kTypes[0]}) {
    auto all = get<ActivitySystem>().getActivitysByType(type);
    // The earliest start wins among the open ones: of two that started at 100 and 200, the first
    // gets the tab. Equal starts keep the order of the list.
    std::ranges::stable_sort(all, [](const BaseActivity* one, const BaseActivity* other) {
      return one->getStartTime() < other->getStartTime();
    });
    const auto open = std::ranges::find_if(all, [](const BaseActivity* activity) { return activity->isOpen(); });
    if (open != all.end()) found.push_back((*open)->getId());
  }
  return found;
}

/// Selects the tab of the activity `first`; if that is "", an activity with a red point.
void RecruitHeroMainMediator::buildTabs(const std::string& first) {
  const auto& activities = get<ActivitySystem>();
  _activities = findActivities();
  // Tabs count from 1 and the pools that are always open come last: 3 after two activities, 1 when
  // there is none.
  const int normal = static_cast<int>(_activities.size()) + 1;
  child("tabs").setVisible(!_activities.empty());
  // Tabs take the place of the title.
  _top->updateTitle(_activities.empty() ? text("Recruit_Title") : std::string());
  if (_activities.empty()) return showTab(normal);
  // Only a default. A tab found by `wanted` below overrides it, so a red point on an activity goes
  // before one on the usual pools.
  int selected = get<RecruitSystem>().hasNormalRecruitHeroRedPoint() ? normal : 1;
  std::vector<TabItem> tabs;
  for (const std::string& id : _activities) {
    const BaseActivity& activity = *activities.getActivityById(id);
    const Value& vipLevel = activity.getActivityConfig()["vipCondition"];
    const std::string name = activity.getTitle();
    tabs.push_back({.tabText = vipLevel.integer() > 0
                                   ? text("Recruit_ForPatrons", Value::map({{"name", name}, {"level", vipLevel}}))
                                   : name,
                    .redPointFunc = [&activities, id] {
                      // This function outlives buildTabs, so it keeps the id and looks the
                      // activity up each time; one that is gone has no red point.
                      const BaseActivity* now = activities.getActivityById(id);
                      return now && now->hasRedPoint();
                    }});
  }
  const auto wanted = std::ranges::find_if(_activities, [&](const std::string& id) {
    return first.empty() ? activities.getActivityById(id)->hasRedPoint() : id == first;
  });
  // An id in `first` that has no tab leaves the default selected.
  if (wanted != _activities.end()) selected = static_cast<int>(wanted - _activities.begin()) + 1;
  tabs.push_back({.tabText = text("Recruit_Always"),
                  .redPointFunc = [this] { return get<RecruitSystem>().hasNormalRecruitHeroRedPoint(); }});
  // Removes the tabs that an earlier call has built.
  if (_tabs) dispose(*_tabs);
  Node& row = child("tabs");
  row.removeChildren();
  row.add(child("tab").clone()).setVisible(true);
  _tabs = &bindWidget<TabBtnWidget>(
      "tabs", {.btnDatas = tabs, .onClickTab = [this](int tab) { showTab(tab); }, .selected = selected});
}

void RecruitHeroMainMediator::showTab(int tab) {
  // With two activities, tab 2 gives place 1, the second one; tab 3 gives place 2, which is past
  // the end, so _shown becomes "" and the usual page opens.
  const auto place = static_cast<std::size_t>(tab - 1);
  _shown = place < _activities.size() ? _activities[place] : std::string();
  const BaseActivity* activity = get<ActivitySystem>().getActivityById(_shown);
  if (!activity)
    showPage("main", kRecruitHeroNormalView);
  else if (activity->getType() == HeroBoxActivity::kTypes[0])
    showPage("main", kHeroBoxActivityView, {_shown, [this](bool shown) { setPanels(shown); }});
  else
    showPage("main", kLimitHeroUpView, {.activityId = _shown});
  // Sets the countdown at once; otherwise the previous tab's time would stand until the timer's
  // next tick.
  showTime();
}

void RecruitHeroMainMediator::setPanels(bool shown) {
  // While the panels are hidden, the page lies above everything else in this screen. Afterwards it goes below zero,
  // because at zero it would be drawn last, over the back button and the currencies.
  constexpr int kOverAll = 100, kBehindAll = -1;
  child("main").setZ(shown ? kBehindAll : kOverAll);
  _top->setVisible(shown);
  child("tabs").setVisible(shown && !_activities.empty());
  child("time").setVisible(shown && !_shown.empty());
  // The chat may already tell which hero is still to be revealed.
  if (Node* talk = view().find(kChatFlow)) talk->setVisible(shown);
  // Comes last, because the rebuilt tabs and countdown need _top to be visible again. However many
  // activities closed meanwhile, one rebuild is enough.
  if (shown && _outdated) renewTabs();
}

void RecruitHeroMainMediator::showTime() {
  child("time").setVisible(_top->isVisible() && !_shown.empty());
  if (!_shown.empty()) setText("time.left", get<ActivitySystem>().getTimeLeftText(_shown));
}

// Whatever the result holds, only the page is refreshed; the tabs and the selection stay.
void RecruitHeroMainMediator::resumeWithData(const Payload&) { page("main")->refreshView(); }

}  // namespace qel
