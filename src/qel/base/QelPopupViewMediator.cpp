#include "qel/base/QelPopupViewMediator.h"

#include "qel/base/PopupViewGroup.h"

namespace qel {

void QelPopupViewMediator::protect() {
  if (!_group) return;
  // A finger that is still down means what stood there before.
  client().stage().cancelTouches();
  _group->protect();
}

void QelPopupViewMediator::close(Payload answer) {
  // The popup is leaving already, and this was a second tap.
  if (!_group || silenced()) return;
  PopupViewGroup& group = *std::exchange(_group, nullptr);
  willBeClosed(answer);
  group.removePopupView(*this);
  if (const auto closed = std::exchange(_closed, {})) closed(answer);
}

}  // namespace qel
