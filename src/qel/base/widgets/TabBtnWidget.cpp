/*
 * Builds a row of tabs, with optional sub tabs, from one pattern node and keeps their locks, marks
 * and selection in step. A TabController handles the choice among the main tabs and asks openTab()
 * whether a tab may open; each tab with sub tabs has a second controller for those. Locks live in
 * _data, where openTab() and the marks read them, while setLock() also passes them on to the
 * controller. The constructor has to make the tabs first, then the controller, then marks and
 * locks, and select a tab last.
 */
#include "qel/base/widgets/TabBtnWidget.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/Tab.h"
#include "qel/utils/TabController.h"

namespace qel {

TabBtnWidget::TabBtnWidget(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {
  auto* scroll = dynamic_cast<ScrollView*>(&view);
  _row = scroll ? &scroll->content() : &view;
  // A layout may bring a tab of its own as the pattern for all.
  std::unique_ptr<Node> pattern;
  if (Node* own = _row->find("tab")) {
    // The pattern leaves the row, so that only its clones stand there.
    pattern = own->detach();
  } else {
    pattern = std::make_unique<Tab>("", Tab::Side::Left);
  }
  const int count = static_cast<int>(_data.btnDatas.size());
  for (int tag = 1; tag <= count; ++tag) {
    Tab& tab = addTab(pattern->clone(), "tab" + std::to_string(tag), item(tag).tabText);
    if (!item(tag).picture.empty()) tab.setPicture(Pictures::icon(item(tag).picture, 40));
    _tabs.push_back(&tab);
    // Sub tabs are added right after their own tab, so the row's order is tab1, tab1_1, tab1_2,
    // tab2.
    addSubTabs(tag, *pattern);
  }
  _group = &autoManageObject(std::make_unique<TabController>(
      client, std::vector<Node*>(_tabs.begin(), _tabs.end()), [this](int tab) { return openTab(tab); },
      TabController::Style{.repeatClickButtons = _data.repeatClickButtons}));
  // This needs _group: setLock() hands it the locked tabs, and the marks ask it which tab is open.
  for (int tag = 1; tag <= count; ++tag) {
    addMarks(tag);
    setLock(tag, item(tag).lock);
  }
  for (int i = 0; i < count && selected() == 0; ++i) {
    // Begins at the wanted tab and wraps around: with 4 tabs and `selected` 3, the order is 3, 4,
    // 1, 2. A value below 1 counts as 1. The loop goes on while no tab is open, so it also passes
    // over one that mayOpen refuses.
    const int tag = (std::max(_data.selected, 1) - 1 + i) % count + 1;
    if (item(tag).lock.empty()) selectTabByTag(tag);
  }
  // The tab's place in the list is known once the screen is laid out.
  if (scroll)
    after(0, [this, scroll] {
      if (selected()) scroll->reveal(getTab(selected()), false);
    });
}

int TabBtnWidget::selected() const { return _group->selected(); }

Tab& TabBtnWidget::addTab(std::unique_ptr<Node> node, const std::string& name, const std::string& text) {
  Tab& tab = static_cast<Tab&>(_row->add(std::move(node)));
  tab.setName(name);
  tab.caption().setText(text);
  return tab;
}

void TabBtnWidget::addSubTabs(int tab, const Node& pattern) {
  SubTabs& subTabs = _subTabs.emplace_back();
  if (item(tab).btnDatas.empty()) return;
  for (const TabItem& data : item(tab).btnDatas) {
    const int tag = static_cast<int>(subTabs.tabs.size()) + 1;
    Tab& subTab = addTab(pattern.clone(), "tab" + std::to_string(tab) + "_" + std::to_string(tag), data.tabText);
    subTab.setSize({pattern.size().width, pattern.size().height * 0.6f});
    subTab.setVisible(false);
    subTabs.tabs.push_back(&subTab);
  }
  subTabs.group = &autoManageObject(std::make_unique<TabController>(
      client(), std::vector<Node*>(subTabs.tabs.begin(), subTabs.tabs.end()), [this, tab](int subTab) {
        refreshRedPoints();
        if (_data.onClickSubTab) _data.onClickSubTab(tab, subTab);
        return true;
      }));
  for (std::size_t i = 0; i < subTabs.tabs.size(); ++i) {
    if (!item(tab).btnDatas[i].redPointFunc) continue;
    // The lambda takes the group's pointer and a copy of the function, not `subTabs`: that refers
    // into _subTabs, and the emplace_back for the next tab may move its elements.
    redPoint(*subTabs.tabs[i],
             [this, group = subTabs.group, tag = static_cast<int>(i) + 1, asks = item(tab).btnDatas[i].redPointFunc] {
               return (tag != group->selected() || _data.ignoreRedSelectState) && asks();
             });
  }
}

void TabBtnWidget::addMarks(int tab) {
  const TabItem& data = item(tab);
  Tab& node = getTab(tab);
  // Whether the tab may show a mark: never while it is locked, and while it is open only if `alsoOpen`.
  const auto mayShowMark = [this, tab](bool alsoOpen) {
    // Reads the lock and the selection at each call, so later changes count without making the
    // marks anew.
    return item(tab).lock.empty() && (alsoOpen || tab != selected());
  };
  if (data.redPointFunc) {
    const auto showsRedPoint = [this, tab, mayShowMark] {
      return mayShowMark(_data.ignoreRedSelectState) && item(tab).redPointFunc();
    };
    if (data.redPointPic.empty()) {
      redPoint(node, showsRedPoint);
    } else {
      Node& picture = node.add(std::make_unique<Sprite>(Pictures::icon(data.redPointPic, 30)), 999);
      picture.setName("badge").setTouchable(false);
      badge(picture, [this, tab, &node, &picture, showsRedPoint] {
        picture.setPosition(Vec2{node.size().width - 4, node.size().height - 4} + item(tab).redPointOffset);
        picture.setVisible(showsRedPoint());
      });
    }
  }
  if (data.newPointFunc)
    addNewMark(tab, "new", [this, tab, mayShowMark] {
      return mayShowMark(_data.ignoreNewSelectState) && item(tab).newPointFunc();
    });
  // This mark doesn't go through mayShowMark, so newOpenFunc alone decides.
  if (data.newOpenFunc) addNewMark(tab, "newOpen", [this, tab] { return item(tab).newOpenFunc(); });
}

void TabBtnWidget::addNewMark(int tab, const char* name, std::function<bool()> shows) {
  Tab& node = getTab(tab);
  Node& mark = node.add(loadLayout("asset/ui/NewMark.csb"), 999);
  mark.setName(name).setTouchable(false).setAnchor({0, 0.5f});
  mark.run(repeatForever(sequence({scaleTo(0.5f, 1.06f).eased(Ease::sine), scaleTo(0.5f, 1).eased(Ease::sine)})));
  badge(mark, [&node, &mark, shows = std::move(shows)] {
    // Above the tab's picture.
    mark.setPosition(-6, node.size().height + 4);
    mark.setVisible(shows());
  });
}

void TabBtnWidget::selectTabByTag(int tab) { _group->selectTabByTag(tab); }

// The controller's question whether `tab` may open. Both refusals come before anything is changed,
// so the old tab keeps its sub tabs and its place.
bool TabBtnWidget::openTab(int tab) {
  if (!item(tab).lock.empty()) {
    showTip(item(tab).lock);
    return false;
  }
  if (_data.mayOpen && !_data.mayOpen(tab)) return false;
  for (std::size_t i = 0; i < _tabs.size(); ++i)
    for (Tab* subTab : _subTabs[i].tabs) subTab->setVisible(static_cast<int>(i) + 1 == tab);
  TabController* subTabs = _subTabs[static_cast<std::size_t>(tab - 1)].group;
  // Forgets the sub tab chosen on an earlier visit; otherwise the check at the end would find one
  // selected and not open the first.
  if (subTabs) subTabs->setSelectButton(0);
  if (auto* column = dynamic_cast<ScrollView*>(&view())) column->reveal(getTab(tab));
  refreshRedPoints();
  if (_data.onClickTab) _data.onClickTab(tab);
  // onClickTab may have opened another tab or chosen a sub tab itself, and that choice stands. The
  // test needs the controller to report `tab` as selected while openTab() still runs.
  if (subTabs && selected() == tab && subTabs->selected() == 0) subTabs->selectTabByTag(1);
  return true;
}

void TabBtnWidget::selectSubTabTag(int subTab) {
  // 0 would give an index below the start of _subTabs.
  if (selected() == 0) return;
  if (TabController* group = _subTabs[static_cast<std::size_t>(selected() - 1)].group) group->selectTabByTag(subTab);
}

void TabBtnWidget::setLock(int tab, std::string reason) {
  Tab& node = getTab(tab);
  // A tab has at most one sign: it is made at the first lock, then hidden and shown again.
  Node* sign = node.find("lock");
  if (!sign && !reason.empty()) {
    sign = &node.add(std::make_unique<Sprite>(Pictures::icon("lock", 24)), 10).setName("lock").setAnchor({1, 1});
    sign->setPosition(node.size().width + 4, node.size().height + 6);
  }
  if (sign) {
    // The lock may still be moving from runUnLockAnim.
    sign->stopActions();
    sign->setVisible(!reason.empty()).setRotation(0).setScale(1).setOpacity(255);
  }
  // Must come before the loop, which collects the locked tabs from _data. The controller gets the
  // whole list each time, not just the change.
  _data.btnDatas[static_cast<std::size_t>(tab - 1)].lock = std::move(reason);
  std::vector<int> locked;
  for (std::size_t i = 0; i < _data.btnDatas.size(); ++i)
    if (!_data.btnDatas[i].lock.empty()) locked.push_back(static_cast<int>(i) + 1);
  _group->setInvalidButtons(std::move(locked));
}

void TabBtnWidget::runUnLockAnim(int tab) {
  // The sign is looked up before setLock() hides it, then shown again for the animation. At its
  // end the sign removes itself, so a later lock makes a new one. A setLock() in between stops the
  // actions, the removal included, and uses the same sign again.
  Node* sign = getTab(tab).find("lock");
  setLock(tab, "");
  if (!sign) return;
  sign->setVisible(true);
  sign->run(sequence({rotateTo(0.08f, 14), rotateTo(0.08f, -14), rotateTo(0.08f, 0),
                      scaleTo(0.18f, 1.6f).eased(Ease::outBack), fadeOut(0.2f), removeSelf()}));
}

}  // namespace qel
