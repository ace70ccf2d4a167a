/*
 * Fills a tabbed, paged list of ways. Choosing a tab stores its number and starts at the first
 * page, while the button for more and the return from another screen go straight to showPage. That
 * method fetches the groups anew and rebuilds the rows each time, so the tab and the page are the
 * only state kept between calls.
 */
#include "qel/gameplay/strong/view/StrongDetailMediator.h"

#include <algorithm>

#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"

namespace qel {

namespace {
constexpr std::size_t kPerPage = 3;
}

void StrongDetailMediator::enterWithData(const OpenStrongDetail& data) {
  showTopInfo(*this, text("BeStronger_Text1"));
  onTap("scenery.btn_more", [this] { showPage(_page + 1); });
  std::vector<TabItem> tabs;
  for (const BeStrong& group : get<StrongSystem>().getShowDefaultItems()) tabs.push_back({.tabText = group.getName()});
  bindWidget<TabBtnWidget>(
      "tabs",
      {.btnDatas = std::move(tabs), .onClickTab = [this](int tab) { showGroup(tab); }, .selected = data.selectTab});
}

// The player may have grown stronger on another screen.
void StrongDetailMediator::resumeWithData(const Payload&) { showPage(_page); }

// Tabs count from 1, as in selectTab, so showPage subtracts 1 to find the group.
void StrongDetailMediator::showGroup(int tab) {
  _tab = tab;
  showPage(0);
}

/// Shows three ways at a time. "More" leads to the next three, and after the last ones to the first.
void StrongDetailMediator::showPage(std::size_t page) {
  std::vector<BeStrong> groups = get<StrongSystem>().getShowDefaultItems();
  std::vector<BeStrongItem> items = groups[static_cast<std::size_t>(_tab - 1)].getItems();
  std::erase_if(items, [](const BeStrongItem& item) { return item.getLink().empty(); });
  // Open entries come before closed ones, and each part keeps its order.
  std::stable_partition(items.begin(), items.end(), [](const BeStrongItem& item) { return item.closed.empty(); });
  // Rounds up: 7 entries give (7 + 2) / 3 = 3 pages. An empty list still counts as one page,
  // because the next line divides by this number.
  const std::size_t pages = std::max<std::size_t>((items.size() + kPerPage - 1) / kPerPage, 1);
  // Besides wrapping round, this keeps the page in range if the list has become shorter since the
  // last call.
  _page = page % pages;
  child("scenery.btn_more").setVisible(pages > 1);
  setText("scenery.btn_more.page", std::to_string(_page + 1) + "/" + std::to_string(pages));
  Node& list = child("scenery.ways");
  list.removeChildren();
  for (std::size_t i = _page * kPerPage; i < std::min(items.size(), (_page + 1) * kPerPage); ++i) {
    const BeStrongItem& item = items[i];
    Node& row = list.add(child("way").clone());
    row.setVisible(true);
    row.child<Sprite>("icon").setPicture(item.getIcon());
    row.child<Label>("name").setText(item.getName());
    row.child<Label>("desc").setText(item.closed.empty() ? item.getDesc() : item.closed);
    row.child("progress").setVisible(item.closed.empty() && !item.getEstimate().empty());
    row.child<Bar>("progress").setPercent(static_cast<float>(100 * item.estProgress));
    row.child("lock").setVisible(!item.closed.empty());
    row.child("btn_go").setVisible(item.closed.empty());
    // The link is captured by value, since the items are gone when this method returns.
    onTap(row.child("btn_go"), [this, link = item.getLink()] { openLink(link); });
  }
}

}  // namespace qel
