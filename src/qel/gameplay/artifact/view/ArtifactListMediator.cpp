/*
 * Keeps a list of cells, one for each artifact, beside a page for the chosen one. Entry makes the
 * cells once and maps the events before it chooses an artifact. Each choice, whether from a cell
 * or from a page through the host interface, goes through showArtifact, which swaps the page and
 * then refreshes the cells. Later changes arrive as events and lead to refresh, or to onUnlocked
 * when the page has to be another one.
 */
#include "qel/gameplay/artifact/view/ArtifactListMediator.h"

#include <algorithm>

#include "engine/widgets/Cell.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/artifact/view/ArtifactPicture.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/utils/Movements.h"

namespace qel {

void ArtifactListMediator::enterWithData(const ShowArtifact& data) {
  showTopInfo(*this, text("Artifact_Title"),
              {CurrencyIdKind::kArtifact, CurrencyIdKind::kGold, CurrencyIdKind::kDiamond});
  // The cells must exist before showArtifact, because refresh looks up one for each artifact.
  for (const auto& artifact : get<ArtifactSystem>().getArtifactList()) addCell(*artifact);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &ArtifactListMediator::refresh);
  mapEvent(EVT_ARTIFACT_UP, &ArtifactListMediator::onUnlocked);
  mapEvent<ArtifactPointRaised>(EVT_ARTIFACTILVANACHECKPOPRATE_SUCC,
                                [this](const auto& raised) { popup(kArtifactRarityView, raised); });
  showArtifact(firstArtifact(data));
  after(0, [this] { view().child<ScrollView>("list").reveal(*_cells[_artifactId], false); });
}

// Tries in turn the id asked for, the first artifact of the type asked for, the first with a red
// point, and the first of all. The last step needs a list that isn't empty.
std::string ArtifactListMediator::firstArtifact(const ShowArtifact& data) const {
  const ArtifactSystem& system = get<ArtifactSystem>();
  if (system.getArtifactById(data.artifactId)) return data.artifactId;
  const auto& all = system.getArtifactList();
  const auto first = [&](auto wanted) { return std::ranges::find_if(all, wanted); };
  auto found = first([&](const auto& one) { return one->getConfig()["ArtiType"].integer() == data.artifactType; });
  if (found == all.end()) found = first([&](const auto& one) { return system.checkRedPointById(one->getId()); });
  return (found == all.end() ? all.front() : *found)->getId();
}

void ArtifactListMediator::addCell(const Artifact& artifact) {
  Node& cell = view().child<ScrollView>("list").content().add(child("prop").clone());
  cell.setVisible(true).setName(artifact.getId());
  // The template must be a Cell, or the cast gives null, which refresh can't use.
  _cells[artifact.getId()] = dynamic_cast<Cell*>(&cell);
  onTap(cell, [this, id = artifact.getId()] { showArtifact(id); });
}

// The id is set first, since pages ask their host for it when they refresh.
void ArtifactListMediator::showArtifact(const std::string& id) {
  _artifactId = id;
  showPageOfArtifact();
  refresh();
}

void ArtifactListMediator::showPageOfArtifact() {
  _showsLocked = !get<ArtifactSystem>().getArtifactById(_artifactId)->isUnLock();
  BaseViewMediator& page = showPage("page", _showsLocked ? kArtifactLockView : kArtifactDevelopView);
  page.refreshView();
}

// The page is refreshed only while its kind fits the artifact. If _showsLocked is still true and
// the artifact is already unlocked, the two are equal and the old page is left alone.
void ArtifactListMediator::refresh() {
  for (const auto& artifact : get<ArtifactSystem>().getArtifactList()) {
    Cell& cell = *_cells[artifact->getId()];
    cell.setQuality(artifact->isUnLock() ? artifact->getConfig()["Quality"].asInt() : 0);
    cell.setChosen(artifact->getId() == _artifactId);
    cell.setLocked(artifact->getLock());
    cell.setRedPoint(get<ArtifactSystem>().checkRedPointById(artifact->getId()) ||
                     get<ArtifactSystem>().hasRedPointByArtifactLog(*artifact));
    showArtifactPicture(cell.child("picture"), *artifact, {62, 62});
    cell.child("picture").setOpacity(artifact->isUnLock() ? 255 : 90);
  }
  // After the artifact was unlocked, onUnlocked shows the other page.
  if (_showsLocked == get<ArtifactSystem>().getArtifactById(_artifactId)->isUnLock()) return;
  if (BaseViewMediator* shown = page("page")) shown->refreshView();
}

// Swaps the page by the artifact's present state, which also brings _showsLocked up to date, so
// that refresh reaches the page again.
void ArtifactListMediator::onUnlocked() {
  showPageOfArtifact();
  Movements::pop(*_cells[_artifactId]);
  get<DevelopSystem>().checkCombatChange(*this);
}

}  // namespace qel
