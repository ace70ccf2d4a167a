/*
 * Queues lines and raises them one at a time, 0.38 seconds apart, each as a label that removes
 * itself. _running means that a call of raiseNext() is still due, so floatText() starts the chain
 * only when it stands still.
 */
#include "qel/base/widgets/TextFloatWidget.h"

#include "engine/Action.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"

namespace qel {

void TextFloatWidget::floatText(std::string_view text, std::string_view style) {
  _waiting.emplace_back(text, style);
  if (!_running) raiseNext();
}

void TextFloatWidget::createAttrNodes(const std::vector<Attribute>& attributes) {
  for (const Attribute& attribute : attributes) floatText(attribute.attrType + attribute.attrNum);
}

void TextFloatWidget::clear() {
  // _running stays as it is: the call still due finds the queue empty and ends the chain.
  _waiting.clear();
  view().removeChildren();
}

void TextFloatWidget::raiseNext() {
  _running = !_waiting.empty();
  if (!_running) return;
  // A copy, because the erase below destroys the queue's entry.
  const auto [text, style] = _waiting.front();
  _waiting.erase(_waiting.begin());
  Label& line = view().add(std::make_unique<Label>(text, Skin::text("outlined " + style)), 100);
  line.setTouchable(false).setPosition(view().size().width / 2, view().size().height / 2).setScale(0.6f);
  line.run(scaleTo(0.16f, 1).eased(Ease::outBack));
  // The line also rises while it fades, or the next one would come up under it.
  line.run(moveBy(1.1f, {0, 108}));
  line.run(sequence({delay(0.9f), fadeOut(0.2f), removeSelf()}));
  after(0.38f, [this] { raiseNext(); });
}

}  // namespace qel
