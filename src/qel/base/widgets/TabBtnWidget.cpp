#include "qel/base/widgets/TabBtnWidget.h"

#include "engine/Pictures.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/utils/Audio.h"

namespace qel {

TabBtnWidget::TabBtnWidget(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {
  auto* scroll = dynamic_cast<ScrollView*>(&view);
  _row = scroll ? &scroll->content() : &view;
  // A layout may bring a tab of its own as the pattern for all.
  std::unique_ptr<Node> pattern;
  if (Node* own = _row->find("tab")) {
    pattern = own->detach();
  } else {
    pattern = std::make_unique<Tab>("", Tab::Side::Left);
  }
  for (std::size_t i = 0; i < _data.btnDatas.size(); ++i) {
    const TabItem& item = _data.btnDatas[i];
    const int tag = static_cast<int>(i) + 1;
    Tab& tab = addTab(pattern->clone(), "tab" + std::to_string(tag), item.tabText);
    if (!item.picture.empty()) tab.setPicture(Pictures::icon(item.picture, 40));
    _tabs.push_back(&tab);
    keep(tab.tapped().connect([this, tag] {
      get<Audio>().play("Se_Click_Common_Tab");
      selectTabByTag(tag);
    }));
    if (item.redPointFunc)
      redPoint(tab, [this, tag] {
        return (tag != _selected || _data.ignoreRedSelectState) &&
               _data.btnDatas[static_cast<std::size_t>(tag - 1)].redPointFunc();
      });
    setLock(tag, item.lock);
    addSubTabs(tag, *pattern);
  }
  selectTabByTag(_data.selected);
}

Tab& TabBtnWidget::addTab(std::unique_ptr<Node> node, const std::string& name, const std::string& text) {
  Tab& tab = static_cast<Tab&>(_row->add(std::move(node)));
  tab.setName(name);
  tab.caption().setText(text);
  return tab;
}

void TabBtnWidget::addSubTabs(int tab, const Node& pattern) {
  std::vector<Tab*>& subTabs = _subTabs.emplace_back();
  for (const TabItem& item : _data.btnDatas[static_cast<std::size_t>(tab - 1)].btnDatas) {
    const int tag = static_cast<int>(subTabs.size()) + 1;
    Tab& subTab = addTab(pattern.clone(), "tab" + std::to_string(tab) + "_" + std::to_string(tag), item.tabText);
    subTab.setSize({pattern.size().width, pattern.size().height * 0.6f});
    subTab.setVisible(false);
    subTabs.push_back(&subTab);
    keep(subTab.tapped().connect([this, tag] {
      get<Audio>().play("Se_Click_Common_Tab");
      selectSubTabTag(tag);
    }));
    if (item.redPointFunc)
      redPoint(subTab, [this, tag, asks = item.redPointFunc] {
        return (tag != _selectedSubTab || _data.ignoreRedSelectState) && asks();
      });
  }
}

void TabBtnWidget::selectTabByTag(int tab) {
  if (tab < 1 || tab > static_cast<int>(_tabs.size()) || tab == _selected) return;
  const std::string& lock = _data.btnDatas[static_cast<std::size_t>(tab - 1)].lock;
  if (!lock.empty()) return showTip(lock);
  if (_data.mayOpen && !_data.mayOpen(tab)) return;
  _selected = tab;
  _selectedSubTab = 0;
  for (std::size_t i = 0; i < _tabs.size(); ++i) {
    const bool open = static_cast<int>(i) + 1 == tab;
    _tabs[i]->setOpen(open);
    for (Tab* subTab : _subTabs[i]) subTab->setVisible(open);
  }
  if (auto* column = dynamic_cast<ScrollView*>(&view())) column->reveal(getTab(tab));
  refreshRedPoints();
  if (_data.onClickTab) _data.onClickTab(tab);
  if (_selected == tab && _selectedSubTab == 0) selectSubTabTag(1);
}

void TabBtnWidget::selectSubTabTag(int subTab) {
  const std::vector<Tab*>& subTabs = _subTabs[static_cast<std::size_t>(_selected - 1)];
  if (subTab < 1 || subTab > static_cast<int>(subTabs.size()) || subTab == _selectedSubTab) return;
  _selectedSubTab = subTab;
  for (std::size_t i = 0; i < subTabs.size(); ++i) subTabs[i]->setOpen(static_cast<int>(i) + 1 == subTab);
  refreshRedPoints();
  if (_data.onClickSubTab) _data.onClickSubTab(_selected, subTab);
}

void TabBtnWidget::setLock(int tab, std::string reason) {
  Tab& node = getTab(tab);
  Node* sign = node.find("lock");
  if (!sign && !reason.empty()) {
    sign = &node.add(std::make_unique<Sprite>(Pictures::icon("lock", 24)), 10).setName("lock").setAnchor({1, 1});
    sign->setPosition(node.size().width + 4, node.size().height + 6);
  }
  if (sign) sign->setVisible(!reason.empty());
  _data.btnDatas[static_cast<std::size_t>(tab - 1)].lock = std::move(reason);
}

}  // namespace qel
