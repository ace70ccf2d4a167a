#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

/// What was found out about the Props, one tab for each when there are several: entries by date, and the one that is
/// read.
class ArtifactLogTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OneArtifact& data);

 private:
  void showTab(int tab);
  void select(std::size_t index);
  std::string title(const ArtifactLogEntry& entry) const;
  const Artifact& current() const { return *_artifacts[static_cast<std::size_t>(_tab - 1)]; }

  // That have something to tell.
  std::vector<const Artifact*> _artifacts;
  std::vector<Node*> _cells;
  int _tab = 1;
  std::size_t _index = 0;
};

}  // namespace qel
