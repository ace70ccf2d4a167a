/*
 * Keeps the way back as a stack of routes, lowest first, from which takeNext takes the last.
 */
#include "qel/base/Breadcrumbs.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "qel/base/QelAreaViewMediator.h"

namespace qel {

Route routeTo(const QelAreaViewMediator& screen) {
  return {screen.getViewName(), Payload::ofLink(screen.linkParameters()), {}, {}};
}

void Breadcrumbs::addScreens(std::vector<Route> screens) {
  if (screens.empty()) return;
  // The new screens replace the old way from their first one on: [A, B] plus [B, C] gives [A, B,
  // C].
  forgetFrom(screens.front().view);
  _below.insert(_below.end(), screens.begin(), screens.end());
}

void Breadcrumbs::forgetFrom(const std::string& screen) {
  // From the end, because a screen may lie on the way twice.
  const auto known =
      std::find_if(_below.rbegin(), _below.rend(), [&](const Route& route) { return route.view == screen; });
  // base() lies one past the match, so std::prev is needed to erase the match too.
  if (known != _below.rend()) _below.erase(std::prev(known.base()), _below.end());
}

std::optional<Route> Breadcrumbs::takeNext() {
  if (_below.empty()) return {};
  Route next = std::move(_below.back());
  _below.pop_back();
  return next;
}

}  // namespace qel
