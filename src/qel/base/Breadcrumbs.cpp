#include "qel/base/Breadcrumbs.h"

#include <algorithm>
#include <iterator>

namespace qel {

void Breadcrumbs::leave(std::vector<std::string> screens) {
  if (screens.empty()) return;
  arrive(screens.front());
  _below.insert(_below.end(), screens.begin(), screens.end());
}

void Breadcrumbs::arrive(const std::string& screen) {
  // A screen may lie on the way twice.
  const auto known = std::find(_below.rbegin(), _below.rend(), screen);
  if (known != _below.rend()) _below.erase(std::prev(known.base()), _below.end());
}

std::optional<std::string> Breadcrumbs::takeNext() {
  if (_below.empty()) return {};
  const std::string next = _below.back();
  _below.pop_back();
  return next;
}

}  // namespace qel
