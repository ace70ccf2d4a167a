#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"

namespace qel {

class Tab;
class TabController;

struct TabItem {
  std::string tabText;
  // An icon above the text.
  std::string picture;
  /// Why the tab can't be opened yet. Such a tab shows a lock, and this text when it is tapped; empty for an open one.
  std::string lock;
  std::function<bool()> redPointFunc;
  /// Tabs below this one, shown beneath it while it is open. They have neither locks nor pictures.
  std::vector<TabItem> btnDatas;
  /// The tab brings something new: it has a "new" mark, except while it is open.
  std::function<bool()> newPointFunc = {};
  /// The function behind the tab has been unlocked and not been used yet: it has a "new" mark, also while it is open.
  std::function<bool()> newOpenFunc = {};
  /// An icon in place of the red point, and how far it stands from the usual place.
  std::string redPointPic = {};
  Vec2 redPointOffset = {};
};

/// The tabs of a screen, in a column, row or scroll view of its layout. Tabs count from 1.
///
///   _tabs = &bindWidget<TabBtnWidget>("tabs", {.btnDatas = {{text("Bag_All"), "bag"}, {text("Bag_Treats"), "potion"}},
///                                              .onClickTab = [this](int tab) { showTab(tab); }});
class TabBtnWidget : public BaseWidget {
 public:
  struct Data {
    std::vector<TabItem> btnDatas;
    /// Also called for the first tab, at once.
    std::function<void(int tab)> onClickTab;
    int selected = 1;
    /// Asked before a tab opens; false keeps the old one.
    std::function<bool(int tab)> mayOpen;
    /// The open tab shows its red point, too.
    bool ignoreRedSelectState = false;
    /// The open tab shows its "new" mark, too.
    bool ignoreNewSelectState = false;
    /// Called for a tap on a tab below another one. Opening a tab that has some opens the first of them.
    std::function<void(int tab, int subTab)> onClickSubTab;
    /// Tabs that call onClickTab also for taps while they are open.
    std::vector<int> repeatClickButtons;
  };
  TabBtnWidget(Client& client, Node& view, Data data);

  /// The open tab, from 1; 0 when all are locked. At first it is Data::selected, or the next that is not locked.
  int selected() const;
  /// Does what a tap on the tab does, without its sound.
  void selectTabByTag(int tab);
  void selectSubTabTag(int subTab);
  void setLock(int tab, std::string reason);
  /// Unlocks the tab and shows how its lock springs open.
  void runUnLockAnim(int tab);
  Tab& getTab(int tab) const { return *_tabs[static_cast<std::size_t>(tab - 1)]; }

 private:
  Tab& addTab(std::unique_ptr<Node> node, const std::string& name, const std::string& text);
  void addSubTabs(int tab, const Node& pattern);
  void addMarks(int tab);
  void addNewMark(int tab, const char* name, std::function<bool()> shows);
  bool openTab(int tab);
  const TabItem& item(int tab) const { return _data.btnDatas[static_cast<std::size_t>(tab - 1)]; }

  Data _data;
  Node* _row = nullptr;
  std::vector<Tab*> _tabs;
  TabController* _group = nullptr;
  struct SubTabs {
    std::vector<Tab*> tabs;
    TabController* group = nullptr;
  };
  // The tabs below each tab.
  std::vector<SubTabs> _subTabs;
};

}  // namespace qel
