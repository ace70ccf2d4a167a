#include "qel/base/Breadcrumbs.h"

#include <algorithm>

namespace qel {

void Breadcrumbs::leave(std::vector<std::string> screens) {
  if (screens.empty()) return;
  arrive(screens.front());
  _below.insert(_below.end(), screens.begin(), screens.end());
}

void Breadcrumbs::arrive(const std::string& screen) {
  const auto known = std::ranges::find(_below, screen);
  if (known != _below.end()) _below.erase(known, _below.end());
}

std::optional<std::string> Breadcrumbs::takeNext() {
  if (_below.empty()) return {};
  const std::string next = _below.back();
  _below.pop_back();
  return next;
}

}  // namespace qel
