#pragma once

#include <map>
#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

class GrowthCostsWidget;

/// Lets the player choose which of up to three points of an artifact rises. Each costs the same.
class UpArtifactPemiroaTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OneArtifact& data);

 private:
  const Artifact& artifact() const { return *get<ArtifactSystem>().getArtifactById(_artifactId); }
  void addOffer(const ArtifactPoint& point);
  void select(const std::string& pointId);
  void onClickUp();

  std::string _artifactId, _selected;
  std::map<std::string, Node*> _offers;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
