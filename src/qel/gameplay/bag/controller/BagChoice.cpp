/*
 * Keeps a sensible selection when the bag's list of ids changes.
 */
#include "qel/gameplay/bag/controller/BagChoice.h"

#include <algorithm>

namespace qel {

std::string chosenAfterChange(const std::vector<std::string>& before, const std::vector<std::string>& now,
                              const std::string& chosen) {
  if (now.empty()) return "";
  if (std::ranges::find(now, chosen) != now.end()) return chosen;
  const auto place = static_cast<std::size_t>(std::ranges::find(before, chosen) - before.begin());
  // If b disappears from a, b, c, its place 1 now holds c. An id that `before` lacks selects the
  // last item.
  return place < before.size() && place < now.size() ? now[place] : now.back();
}

}  // namespace qel
