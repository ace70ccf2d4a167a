/*
 * Declares the popup for acting on one artifact, which holds that artifact by id and its widgets
 * by plain pointers.
 */
#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

class ArtifactShapeWidget;
class Button;
class GrowthCostsWidget;
class TextFloatWidget;

/// The actions with an artifact that grows by luck, and the chances of each.
class ArtifactIlvanaDevelopTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OneArtifact& data);

 private:
  // Valid only for a known id, which enterWithData checks before anything else uses it.
  const Artifact& artifact() const { return *get<ArtifactSystem>().getArtifactById(_artifactId); }
  void refresh(bool hasAnim);
  void onClickAction(const std::string& actionId);
  // `before` holds the attribute sums from when the request was sent.
  void onActed(const AttrNumbers& before, const std::string& flag);
  void showChances();

  std::string _artifactId;
  // One button for each id of getBehaviorArray, in the same order.
  std::vector<Button*> _buttons;
  ArtifactShapeWidget* _shape = nullptr;
  GrowthCostsWidget* _costs = nullptr;
  TextFloatWidget* _textFloats = nullptr;
};

}  // namespace qel
