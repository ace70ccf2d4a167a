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
  };
  TabBtnWidget(Client& client, Node& view, Data data);

  int selected() const { return _selected; }
  /// As a tap does, without its sound.
  void selectTabByTag(int tab);
  void setLock(int tab, std::string reason);
  Tab& getTab(int tab) const { return *_tabs[static_cast<std::size_t>(tab - 1)]; }

 private:
  Data _data;
  std::vector<Tab*> _tabs;
  int _selected = 0;
};

}  // namespace qel
