#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qel {

/// The program's only floor. The small addition mends products such as 1.15 x 100 that miss a whole number by a hair;
/// every device then floors alike.
double floorFixed(double x);

/// The only way a number becomes shown text: 12, 0.5, -3.25; never "12.0".
std::string numberText(double number);

/// The exact shortest text of a number, for files and frames.
std::string exactNumberText(double number);

/// A whole text that is a number, with blanks around it allowed.
std::optional<double> parseNumber(std::string_view text);

}  // namespace qel
