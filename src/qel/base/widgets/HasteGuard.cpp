/*
 * Puts a single guard node on a button, found again by its type among the children, and lets it
 * remove itself once _quiet has counted up to kMoment without a tap.
 */
#include "qel/base/widgets/HasteGuard.h"

#include "engine/Stage.h"

namespace qel {

namespace {
constexpr float kMoment = 0.8f;
}

void HasteGuard::cover(Node& button) {
  for (const auto& child : button.children())
    if (auto* known = dynamic_cast<HasteGuard*>(child.get())) return static_cast<void>(known->_quiet = 0);
  button.make<HasteGuard>().setAnchor({0, 0}).setPosition(0, 0).setZ(1000);
}

bool HasteGuard::onTouch(const Touch&) {
  _quiet = 0;
  return true;
}

void HasteGuard::update(float seconds) {
  _quiet += seconds;
  if (_quiet >= kMoment) remove();
}

}  // namespace qel
