#pragma once

#include <string>
#include <string_view>

namespace qel {

/// The icon of a player's camp: "camp2" for "Group_2".
inline std::string campCrest(std::string_view groupId) {
  return "camp" + std::string(groupId.substr(groupId.rfind('_') + 1));
}

}  // namespace qel
