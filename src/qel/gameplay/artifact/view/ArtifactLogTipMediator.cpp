/*
 * Shows the logs of artifacts, with the entries of one artifact on the left and the text of the
 * chosen entry beside them. Entry gathers the artifacts that have a log and gives each a tab.
 * showTab rebuilds the rows for a tab and selects the first, and select shows the text and updates
 * the red points. _tab counts from 1 and _index from 0, and both decide what the callbacks of the
 * rows refer to.
 */
#include "qel/gameplay/artifact/view/ArtifactLogTipMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/utils/Movements.h"

namespace qel {

void ArtifactLogTipMediator::enterWithData(const OneArtifact& data) {
  std::vector<TabItem> tabs;
  int first = 1;
  for (const auto& artifact : get<ArtifactSystem>().getArtifactList()) {
    // Without this, a tab could have no entries, and showTab relies on a first one to select.
    if (artifact->getArtifactLog().empty()) continue;
    _artifacts.push_back(artifact.get());
    // The size after the push is the number of the tab, counted from 1. If the artifact asked for
    // has no entries, the first tab stays selected.
    if (artifact->getId() == data.artifactId) first = static_cast<int>(_artifacts.size());
    tabs.push_back({.tabText = artifact->getName(), .redPointFunc = [this, shown = artifact.get()] {
                      return get<ArtifactSystem>().hasRedPointByArtifactLog(*shown);
                    }});
  }
  child("main.empty").setVisible(_artifacts.empty());
  child("main.open").setVisible(!_artifacts.empty());
  // Returns before the tabs are bound, because current() has no artifact to give when the list is
  // empty.
  if (_artifacts.empty()) return void(child("main").setSize({560, 260}));
  child("main.open.tabs").setVisible(_artifacts.size() > 1);
  onTap("main.open.info.soundbtn", [this] { showTip(text("Item_PleaseWait")); });
  bindWidget<TabBtnWidget>(
      "main.open.tabs",
      {.btnDatas = std::move(tabs), .onClickTab = [this](int tab) { showTab(tab); }, .selected = first});
}

void ArtifactLogTipMediator::showTab(int tab) {
  _tab = tab;
  // The pointers are dropped before the list removes the nodes to which they point.
  _cells.clear();
  setText("main.open.left.name",
          text("Artifact_Text46", Value::map({{"name", get<ArtifactSystem>().getName(current())}})));
  Node& list = view().child<ScrollView>("main.open.left.list").content();
  list.removeChildren();
  const auto& log = current().getArtifactLog();
  for (std::size_t i = 0; i < log.size(); ++i) {
    Node& cell = list.add(child("entry").clone());
    cell.setVisible(true).child<Label>("title").setText(title(log[i]));
    cell.child<Label>("date").setText(TimeUtil::localDate(dates::kDay, log[i].time));
    onTap(cell, [this, i] { select(i); });
    // This is asked again later, against the log that is current then. That log can be shorter
    // than the one for which the row was made, hence the check of the bound. The chosen row shows
    // no red point.
    redPoint(cell, [this, i] {
      return i < current().getArtifactLog().size() && i != _index &&
             get<ArtifactSystem>().hasRedPointByLogId(current().getArtifactLog()[i].id);
    });
    _cells.push_back(&cell);
  }
  // Lays out the rows first: each is as high as its title, and its red point lies on its corner.
  qel::adjustLayout(list);
  Movements::riseInTurn(list, {-100, 0});
  // Comes after all rows are made, because select marks the chosen one by walking _cells.
  select(0);
}

void ArtifactLogTipMediator::select(std::size_t index) {
  _index = index;
  const ArtifactLogEntry& entry = current().getArtifactLog()[index];
  // The state is set before the event at the end, so that red points are worked out from the new
  // state.
  get<ArtifactSystem>().setArtifactLogRedPointState(entry.id);
  for (std::size_t i = 0; i < _cells.size(); ++i) _cells[i]->child("chosen").setVisible(i == index);
  setText("main.open.info.name", title(entry));
  setText("main.open.info.date", TimeUtil::localDate(dates::kDate, entry.time));
  std::string pages;
  // An empty line parts the pages, with none before the first.
  for (const Value& page : entry.config["Desc"].items()) pages += (pages.empty() ? "" : "\n\n") + text(page.view());
  setText("main.open.info.desc", pages);
  // The button that has led here has a red point for the log, too.
  dispatch(EVT_REDPOINT_REFRESH);
}

// Fills the places in the entry's name from its factors. If the factor names no known artifact,
// the title uses the one of the tab. The point is looked up in the artifact of the tab, and an
// unknown one leaves its place empty.
std::string ArtifactLogTipMediator::title(const ArtifactLogEntry& entry) const {
  const Value& factor = entry.config["Factor"];
  const Artifact* about = get<ArtifactSystem>().getArtifactById(factor["id"].view());
  const ArtifactPoint* point = current().getPointById(factor["point"].view());
  return text(entry.config["Name"].view(), Value::map({{"id", (about ? about : &current())->getName()},
                                                       {"point", point ? text(point->getName()) : std::string()},
                                                       {"level", factor["level"]},
                                                       {"stage", text("Artifact_Coat_" + factor["stage"].text())},
                                                       {"progress", factor["progress"]}}));
}

}  // namespace qel
