#pragma once

#include <vector>

#include "qel/base/widgets/LoopWidget.h"

namespace qel {

/// Strips over each other, each with its own speed and direction.
class LoopGroupWidget : public Node {
 public:
  LoopGroupWidget(Size size, const std::vector<LoopWidget::Config>& strips);
  void play();
  void stop();
  void reverse();

 private:
  std::vector<LoopWidget*> _strips;
};

}  // namespace qel
