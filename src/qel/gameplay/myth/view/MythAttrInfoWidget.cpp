/*
 * Lists the bonuses of one group of the data at a time, as rows with a name and either a
 * percentage or a description. The constructor sorts the groups by their index, hides the tab
 * buttons without a group and selects the first tab. Selecting a tab leads to showView(), which
 * has gainsOf() turn the tab's group into rows and fills the list with them, or shows a short text
 * when there are none.
 */
#include "qel/gameplay/myth/view/MythAttrInfoWidget.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/myth/model/MythGame.h"
#include "qel/utils/TabController.h"

namespace qel {
namespace {

// Rows count from 1, so row 1 takes "pinGreen" and row 4 wraps round to "pinRed".
constexpr const char* kPins[] = {"pinRed", "pinGreen", "pinGold", "pinBlue"};

}  // namespace

MythAttrInfoWidget::MythAttrInfoWidget(Client& client, Node& view, const Data& data) : BaseWidget(client, view) {
  // Hestrel, whose group is ORSA, is only on the map MM03.
  const bool hestrel = world().get<MythGame>().getMapId() == "MM03";
  for (const auto& [key, group] : data.attrInfoData.members())
    if (hestrel || key != "ORSA") _groups.push_back(group);
  // showView() takes the group at place tab - 1, so this order decides which group a tab shows.
  std::ranges::sort(_groups,
                    [](const Value& a, const Value& b) { return a["index"].integer() < b["index"].integer(); });
  std::vector<Node*> tabs;
  constexpr int kTabs = 3;
  for (int tab = 1; tab <= kTabs; ++tab) {
    Node& node = child("btn_node.tab_" + std::to_string(tab));
    const bool used =
        std::ranges::any_of(_groups, [tab](const Value& group) { return group["index"].integer() == tab; });
    node.setVisible(used);
    if (used) tabs.push_back(&node);
  }
  // With no group at all, _tabs stays null and showView(0) works on an empty Value, which yields
  // the text for "nothing here".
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

/// First the sums of attribute bonuses, then each bonus that changes a skill and therefore needs a description.
std::vector<MythAttrInfoWidget::Gain> MythAttrInfoWidget::gainsOf(const Value& group) const {
  std::vector<Gain> gains;
  // A share of 0.15 is listed as "+15%"; zero and negative values are left out.
  for (const auto& [type, value] : group["attrs"].members())
    if (value.number() > 0)
      gains.push_back(
          {HeroAttrTypeConfig::getAttName(world().strings(), type), "+" + numberText(value.number() * 100) + "%", ""});
  for (const std::string& id : world().config().getKeysOfTable("MythBuff")) {
    const auto pin = world().config().row<"MythBuff">(id);
    if (pin["Part"].view() != "features" || pin["Category"].view() != group["key"].view()) continue;
    bool held = true;
    // One feature of Values that the group lacks is enough to leave the pin out.
    for (const auto& [feature, value] : pin["Values"].members()) held = held && group["features"].has(feature);
    if (held) gains.push_back({text(pin["Name"].view()), "", text(pin["Desc"].view(), pin)});
  }
  return gains;
}

void MythAttrInfoWidget::showView(int tab) {
  const Value group = tab > 0 ? _groups[static_cast<std::size_t>(tab) - 1] : Value();
  const std::vector<Gain> gains = gainsOf(group);
  // Looks through all groups, so that an empty tab can tell the player whether another tab has
  // something to show.
  const bool elsewhere = std::ranges::any_of(_groups, [this](const Value& other) { return !gainsOf(other).empty(); });
  child("none").setVisible(gains.empty());
  setText("none", text(elsewhere ? "Myth_Pins_Others" : "Myth_Pins_None"));
  view().child<TableView>("listView").show(gains.size(), [this, gains](Node& cell, int row) {
    const Gain& gain = gains[static_cast<std::size_t>(row) - 1];
    cell.child<Cutout>("pin").setCutout(kPins[row % std::size(kPins)]);
    cell.child<Label>("name").setText(gain.name);
    cell.child<Label>("value").setText(gain.share);
    if (gain.does.empty()) return;
    whilePressed(cell, [this, does = gain.does](bool held) {
      child("note").setVisible(held);
      setText("note.does", does);
    });
  });
}

}  // namespace qel
