#pragma once

#include <string>
#include <vector>

namespace qel {

/// What is chosen in the bag after its content has changed: the same thing as before; when that is used up, what took
/// its place, or the last one. "" in an empty bag.
std::string chosenAfterChange(const std::vector<std::string>& before, const std::vector<std::string>& now,
                              const std::string& chosen);

}  // namespace qel
