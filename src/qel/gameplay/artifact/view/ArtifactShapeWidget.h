#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/artifact/model/Artifact.h"

namespace qel {

/// The points of an artifact that grows by luck, as the corners of a line around it: each moves outwards as it grows.
class ArtifactShapeWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;
  void refresh(const Artifact& artifact, bool hasAnim);

 private:
  void draw(const std::vector<float>& shares);
  // How far each point's corner is drawn on its way outwards, 0 to 1.
  std::vector<float> _shares;
};

}  // namespace qel
