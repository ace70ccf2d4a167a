/*
 * Makes one LoopWidget child for each config and passes play, stop and reverse on to them; the
 * children belong to the node tree, and _strips only points at them.
 */
#include "qel/base/widgets/LoopGroupWidget.h"

namespace qel {

LoopGroupWidget::LoopGroupWidget(Size size, const std::vector<LoopWidget::Config>& strips) {
  setAnchor({0, 0}).setSize(size);
  for (const LoopWidget::Config& strip : strips) _strips.push_back(&make<LoopWidget>(strip));
}

void LoopGroupWidget::play() {
  for (LoopWidget* strip : _strips) strip->play();
}
void LoopGroupWidget::stop() {
  for (LoopWidget* strip : _strips) strip->stop();
}
void LoopGroupWidget::reverse() {
  for (LoopWidget* strip : _strips) strip->reverse();
}

}  // namespace qel
