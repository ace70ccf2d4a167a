/*
 * Shows the stops as a row of cells and lets the player send the heroes to another one. refresh
 * reads the stops into _points, and the table fills its cells from that list; this happens on
 * entry, after a player synchronization and after a resize. The table counts rows from 1, so row n
 * belongs to _points[n - 1] for filling as well as for taps. The answer to a move closes the
 * screen.
 */
#include "qel/gameplay/adventure/view/AdventureMapMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

using namespace protocol::adventure;

void AdventureMapMediator::enterWithData() {
  showTopInfo(*this, text("Adventure_Stops"), {CurrencyIdKind::kVitality});
  stopList().onTap("btn_go", [this](int row) { go(_points[static_cast<std::size_t>(row) - 1]); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &AdventureMapMediator::refresh);
  // The gap between the stops depends on the width of the view, so a resize needs a new
  // calculation.
  keep(client().stage().resized().connect([this] { refresh(); }));
  refresh();
  // Needs the list that refresh has just filled. Index 0 in the list is row 1 in the table.
  const auto here = std::ranges::find(_points, stage().getAdventurePoint());
  stopList().showRow(static_cast<int>(here - _points.begin()) + 1, false);
}

TableView& AdventureMapMediator::stopList() const { return view().child<TableView>("way"); }

void AdventureMapMediator::refresh() {
  _points = stage().getAdventureShowPointList();
  // Few stops are spread over the whole width, too.
  constexpr float kStop = 264, kFarthest = 200;
  const auto stops = static_cast<float>(_points.size());
  // With a width of 1200, three stops leave 408 for two gaps, and 204 each is cut to 200. Five
  // stops need 1320, so the gap is 0 and not negative. The 1 in the divisor covers a single stop.
  stopList().setGap(std::clamp((view().size().width - stops * kStop) / std::max(stops - 1, 1.0f), 0.0f, kFarthest));
  stopList().show(
      _points.size(), [this](Node& cell, int row) { fill(cell, _points[static_cast<std::size_t>(row) - 1]); }, true);
}

void AdventureMapMediator::fill(Node& cell, const std::string& point) {
  // Empty for an open stop. Otherwise it is the reason, which takes the place of the boss's name
  // below.
  const std::string closed = stage().whyClosed(point);
  const bool here = point == stage().getAdventurePoint();
  const auto boss = world().config().row<"StageAdventureBoss">(stage().getPointConfig(point)["Boss"].view());
  cell.setName(point);
  cell.child<Label>("name").setText(text("Adventure_Stop", Value::map({{"num", stage().getNumber(point)}})));
  cell.child<Label>("boss").setText(closed.empty() ? text(boss["Name"].view()) : closed);
  Node& head = cell.child("head");
  // A cell is filled again on each refresh, so the old portrait has to go first or the portraits
  // would pile up.
  head.removeChildren();
  head.add(makePortrait(boss["Model"].view(), head.size().width))
      .setPosition(head.size().width / 2, head.size().height / 2)
      .setGray(!closed.empty());
  showStars(cell.child("stars"), stage().getStarCount(point), AdventureStage::kStars, 28);
  cell.child("stars").setVisible(closed.empty());
  Node& hourly = cell.child("hourly");
  hourly.removeChildren();
  for (const Amount& one : stage().hourlyAt(point)) {
    Node& reward = hourly.add(child("reward").clone());
    reward.setVisible(true);
    reward.child<Sprite>("icon").setPicture(Pictures::icon(one.id, 26));
    reward.child<Label>("amount").setText(
        text("Adventure_PerHour", Value::map({{"num", GameStyle::amountText(one.amount)}})));
  }
  // Marks the stop where the heroes are.
  for (const char* part : {"wagon", "light"}) cell.child(part).setVisible(here);
  // The current stop has no button, since the heroes are already there.
  cell.child("btn_go").setVisible(closed.empty() && !here);
  cell.child("btn_go.news").setVisible(point == stage().getStopAhead());
}

void AdventureMapMediator::go(const std::string& point) {
  get<Service>().ask(kChangeAdventurePoint, {point}, bind([this](const Nothing&) { dismiss(); }));
}

}  // namespace qel
