#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/artifact/model/Artifact.h"

namespace qel {

/// The points of a Prop that grows by luck, as a string around six spots: each moves outwards as it grows.
class ArtifactShapeWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;
  void refresh(const Artifact& artifact, bool hasAnim);

 private:
  void draw(const std::vector<float>& shares);
  // Of each point's end, as they show.
  std::vector<float> _shares;
};

}  // namespace qel
