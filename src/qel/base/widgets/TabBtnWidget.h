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
  /// Why it can't be opened yet; such a tab shows a lock and tells this.
  std::string lock;
  std::function<bool()> redPointFunc;
  /// Tabs of its own. They stand beneath it while it is open; locks and pictures are not for them.
  std::vector<TabItem> btnDatas;
  /// The tab brings something new; not told while it is open.
  std::function<bool()> newPointFunc = {};
  /// The function behind it has just been unlocked; told until it was used.
  std::function<bool()> newOpenFunc = {};
  /// In place of the red point: a picture that says what waits, and where it stands.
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
    /// The open tab shows its red point, too, or its "new" mark.
    bool ignoreRedSelectState = false;
    bool ignoreNewSelectState = false;
    /// A tab with tabs of its own opens the first of them.
    std::function<void(int tab, int subTab)> onClickSubTab;
    /// Tabs that tell their taps also while they are open.
    std::vector<int> repeatClickButtons;
  };
  TabBtnWidget(Client& client, Node& view, Data data);

  /// The first is `selected`, or the next that is not locked; 0 when all are.
  int selected() const;
  /// As a tap does, without its sound.
  void selectTabByTag(int tab);
  void selectSubTabTag(int subTab);
  void setLock(int tab, std::string reason);
  /// The lock springs open before the player's eyes.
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
  // By tab
  std::vector<SubTabs> _subTabs;
};

}  // namespace qel
