#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/artifact/model/Artifact.h"

namespace qel {

/// All that an artifact gives, in one sum for each group of heroes, with the hero that it makes rarer on top.
class ArtifactAttrShowWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;
  void refreshView(const Artifact& artifact);

 private:
  void showRarity(const Artifact& artifact);
};

/// The sums alone, for any part with the templates "range" and "attribute".
void addRanges(ScreenPart& part, Node& list, const Artifact& artifact);
/// "Lisk becomes SSR": what a skill from Artifact::getRarityChange does.
std::string rarityText(const Actor& part, const std::string& skillId);

}  // namespace qel
