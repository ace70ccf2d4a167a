#pragma once

#include <string>
#include <vector>

namespace qel {

/// The item to select after the bag's content has changed: `chosen` if it is still there, else the item that took its
/// place, or the last one. "" for an empty bag.
std::string chosenAfterChange(const std::vector<std::string>& before, const std::vector<std::string>& now,
                              const std::string& chosen);

}  // namespace qel
