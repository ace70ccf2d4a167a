#include "qel/gameplay/strong/view/StrongDetailMediator.h"

#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"

namespace qel {

void StrongDetailMediator::enterWithData(const OpenStrongDetail& data) {
  showTopInfo(*this, text("BeStronger_Text1"));
  std::vector<TabItem> tabs;
  for (const BeStrong& group : get<StrongSystem>().getShowDefaultItems()) tabs.push_back({.tabText = group.getName()});
  bindWidget<TabBtnWidget>(
      "tabs",
      {.btnDatas = std::move(tabs), .onClickTab = [this](int tab) { showGroup(tab); }, .selected = data.selectTab});
}

void StrongDetailMediator::resumeWithData(const Payload&) { showGroup(_tab); }  // a hero may have grown meanwhile

void StrongDetailMediator::showGroup(int tab) {
  _tab = tab;
  Node& list = view().child<ScrollView>("card.list").content();
  list.removeChildren();
  std::vector<BeStrong> groups = get<StrongSystem>().getShowDefaultItems();
  for (const BeStrongItem& item : groups[static_cast<std::size_t>(tab - 1)].getItems()) {
    if (item.closed.empty() && item.getLink().empty()) continue;  // nowhere to go
    Node& row = list.add(child("way").clone());
    row.setVisible(true);
    row.child<Sprite>("icon").setPicture(item.getIcon());
    row.child<Label>("name").setText(item.getName());
    row.child<Label>("desc").setText(item.closed.empty() ? item.getDesc() : item.closed);
    row.child("progress").setVisible(item.closed.empty() && !item.getEstimate().empty());
    row.child<Bar>("progress").setPercent(static_cast<float>(100 * item.estProgress));
    row.child("lock").setVisible(!item.closed.empty());
    row.child("btn_go").setVisible(item.closed.empty());
    onTap(row.child("btn_go"), [this, link = item.getLink()] { openLink(link); });
  }
}

}  // namespace qel
