#include "qel/base/QelPopupViewMediator.h"

#include "qel/base/PopupViewGroup.h"

namespace qel {

void QelPopupViewMediator::close(Payload answer) {
  // A second tap while it leaves.
  if (!_group || silenced()) return;
  PopupViewGroup& group = *std::exchange(_group, nullptr);
  willBeClosed(answer);
  group.removePopupView(*this);
  if (const auto closed = std::exchange(_closed, {})) closed(answer);
}

}  // namespace qel
