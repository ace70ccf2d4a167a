#pragma once

#include <cstdint>
#include <string>

namespace qel {

/// How the game writes amounts, in rules and on screens: "318 900"; from ten million on "12.5M".
std::string amountText(std::int64_t amount);

}  // namespace qel
