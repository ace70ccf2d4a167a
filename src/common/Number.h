#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qel {

/// Rounds down; use it in place of std::floor everywhere. Before rounding it adds a tiny amount, because products such
/// as 1.15 x 100 can be a little below the whole number. This way every device gets the same result.
double floorFixed(double x);

/// The only way a number becomes shown text: 12, 0.5, -3.25; never "12.0".
std::string numberText(double number);

/// The exact shortest text of a number, for files and messages.
std::string exactNumberText(double number);

/// Reads a text that is a number and nothing else. Blanks around it are allowed.
std::optional<double> parseNumber(std::string_view text);

}  // namespace qel
