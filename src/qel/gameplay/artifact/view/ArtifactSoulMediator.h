#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

/// The three souls of an artifact: what each does, and which are active. With every stage one more can be active.
class ArtifactSoulMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OneArtifact& data);

 private:
  const Artifact& artifact() const { return *get<ArtifactSystem>().getArtifactById(_artifactId); }
  const ArtifactSoul& selected() const { return *artifact().getSoulSlotById(_selected); }
  void refresh();
  void onClickActivate();
  void onActivated();

  std::string _artifactId, _selected;
  // The ids of the souls, in the order in which they stood when the popup opened.
  std::vector<std::string> _order;
};

}  // namespace qel
