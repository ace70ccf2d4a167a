#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/artifact/model/Artifact.h"

namespace qel {

/// The points of an artifact that grows by luck, drawn as the corners of a line around the artifact. The higher a
/// point's level, the further out is its corner.
class ArtifactShapeWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;
  void refresh(const Artifact& artifact, bool hasAnim);

 private:
  /// Draws the line. `shares` are like `_shares`, or between two states while the line changes.
  void draw(const std::vector<float>& shares);
  // How far out the corner of each point is drawn, from 0 to 1: its level divided by the highest.
  std::vector<float> _shares;
};

}  // namespace qel
