#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

/// The research log of the artifacts, one tab for each when there are several: entries by date, and the text of one.
class ArtifactLogTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OneArtifact& data);

 private:
  void showTab(int tab);
  void select(std::size_t index);
  std::string title(const ArtifactLogEntry& entry) const;
  const Artifact& current() const { return *_artifacts[static_cast<std::size_t>(_tab - 1)]; }

  // Artifacts whose log has entries.
  std::vector<const Artifact*> _artifacts;
  std::vector<Node*> _cells;
  int _tab = 1;
  std::size_t _index = 0;
};

}  // namespace qel
