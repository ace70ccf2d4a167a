#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"

namespace qel {

class Tab;

struct TabItem {
  std::string tabText;
  std::string picture;  // an icon above the text
  /// Why it can't be opened yet; such a tab shows a lock and tells this.
  std::string lock;
  std::function<bool()> redPointFunc;
  /// Tabs of its own. They stand beneath it while it is open; locks and pictures are not for them.
  std::vector<TabItem> btnDatas;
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
    /// A tab with tabs of its own opens the first of them.
    std::function<void(int tab, int subTab)> onClickSubTab;
  };
  TabBtnWidget(Client& client, Node& view, Data data);

  int selected() const { return _selected; }
  /// Within the open tab; 0 when that has none.
  int selectedSubTab() const { return _selectedSubTab; }
  /// As a tap does, without its sound.
  void selectTabByTag(int tab);
  void selectSubTabTag(int subTab);
  void setLock(int tab, std::string reason);
  Tab& getTab(int tab) const { return *_tabs[static_cast<std::size_t>(tab - 1)]; }

 private:
  Tab& addTab(std::unique_ptr<Node> node, const std::string& name, const std::string& text);
  void addSubTabs(int tab, const Node& pattern);

  Data _data;
  Node* _row = nullptr;
  std::vector<Tab*> _tabs;
  std::vector<std::vector<Tab*>> _subTabs;  // by tab
  int _selected = 0, _selectedSubTab = 0;
};

}  // namespace qel
