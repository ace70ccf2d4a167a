#include "qel/base/widgets/TabBtnWidget.h"

#include "engine/Pictures.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/utils/Audio.h"

namespace qel {

TabBtnWidget::TabBtnWidget(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {
  auto* scroll = dynamic_cast<ScrollView*>(&view);
  Node& row = scroll ? scroll->content() : view;
  // A layout may bring a tab of its own as the pattern for all.
  std::unique_ptr<Node> pattern;
  if (Node* own = row.find("tab")) {
    pattern = own->detach();
  } else {
    pattern = std::make_unique<Tab>("", Tab::Side::Left);
  }
  for (std::size_t i = 0; i < _data.btnDatas.size(); ++i) {
    const TabItem& item = _data.btnDatas[i];
    Tab& tab = static_cast<Tab&>(row.add(pattern->clone()));
    tab.setName("tab" + std::to_string(i + 1));
    tab.caption().setText(item.tabText);
    if (!item.picture.empty()) tab.setPicture(Pictures::icon(item.picture, 40));
    _tabs.push_back(&tab);
    const int tag = static_cast<int>(i) + 1;
    keep(tab.tapped().connect([this, tag] {
      get<Audio>().play("Se_Click_Common_Tab");
      selectTabByTag(tag);
    }));
    if (item.redPointFunc)
      redPoint(tab, [this, tag] {
        return tag != _selected && _data.btnDatas[static_cast<std::size_t>(tag - 1)].redPointFunc();
      });
    setLock(tag, item.lock);
  }
  selectTabByTag(_data.selected);
}

void TabBtnWidget::selectTabByTag(int tab) {
  if (tab < 1 || tab > static_cast<int>(_tabs.size()) || tab == _selected) return;
  const std::string& lock = _data.btnDatas[static_cast<std::size_t>(tab - 1)].lock;
  if (!lock.empty()) return showTip(lock);
  if (_data.mayOpen && !_data.mayOpen(tab)) return;
  _selected = tab;
  for (std::size_t i = 0; i < _tabs.size(); ++i) _tabs[i]->setOpen(static_cast<int>(i) + 1 == tab);
  refreshRedPoints();
  if (_data.onClickTab) _data.onClickTab(tab);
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
