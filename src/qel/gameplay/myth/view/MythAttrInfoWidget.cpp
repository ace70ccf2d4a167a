#include "qel/gameplay/myth/view/MythAttrInfoWidget.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>

#include "common/Number.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/myth/model/MythGame.h"
#include "qel/utils/TabController.h"

namespace qel {
namespace {

constexpr const char* kPins[] = {"pinRed", "pinGreen", "pinGold", "pinBlue"};

}  // namespace

MythAttrInfoWidget::MythAttrInfoWidget(Client& client, Node& view, const Data& data) : BaseWidget(client, view) {
  const bool hestrel = world().get<MythGame>().getMapId() == "MM03";  // she helps nowhere else
  for (const auto& [key, group] : data.attrInfoData.members())
    if (hestrel || key != "ORSA") _groups.push_back(group);
  std::sort(_groups.begin(), _groups.end(),
            [](const Value& a, const Value& b) { return a["index"].integer() < b["index"].integer(); });
  std::vector<Node*> tabs;
  constexpr int kTabs = 3;
  for (int tab = 1; tab <= kTabs; ++tab) {
    Node& node = child("btn_node.tab_" + std::to_string(tab));
    const bool used = std::any_of(_groups.begin(), _groups.end(),
                                  [tab](const Value& group) { return group["index"].integer() == tab; });
    node.setVisible(used);
    if (used) tabs.push_back(&node);
  }
  if (tabs.empty()) {
    showView(0);
    return;
  }
  _tabs = &autoManageObject(std::make_unique<TabController>(client, std::move(tabs), [this](int tab) {
    showView(tab);
    return true;
  }));
  _tabs->selectTabByTag(1);
}

void MythAttrInfoWidget::showView(int tab) {
  std::vector<std::pair<std::string, double>> gains;
  if (tab > 0)
    for (const auto& [type, value] : _groups[static_cast<std::size_t>(tab) - 1]["attrs"].members())
      if (value.number() > 0) gains.emplace_back(type, value.number());
  child("none").setVisible(gains.empty());
  setText("whom", tab > 0 ? text("MYTH_ATTR_" + _groups[static_cast<std::size_t>(tab) - 1]["key"].text()) : "");
  view().child<TableView>("listView").show(gains.size(), [this, gains](Node& cell, int row) {
    const auto& [type, value] = gains[static_cast<std::size_t>(row) - 1];
    cell.child<Cutout>("pin").setCutout(kPins[row % std::size(kPins)]);
    cell.child<Label>("name").setText(HeroAttrTypeConfig::getAttName(world().strings(), type));
    cell.child<Label>("value").setText("+" + numberText(value * 100) + "%");
  });
}

}  // namespace qel
