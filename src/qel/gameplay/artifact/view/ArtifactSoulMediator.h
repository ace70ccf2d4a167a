#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

/// The three souls of a Prop: what each does, and which are at work. There is room for one more with every coat.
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
  // As it was when the popup opened.
  std::vector<std::string> _order;
};

}  // namespace qel
