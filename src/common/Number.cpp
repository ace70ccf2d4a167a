#include "common/Number.h"

#include <charconv>
#include <cmath>

namespace qel {

double floorFixed(double x) {
  const double sum = x + 0.000001;
  // Whole numbers of this size fit into an integer, which is several times faster than the library.
  if (!(std::abs(sum) < 1e15)) return std::floor(sum);
  const auto whole = static_cast<double>(static_cast<long long>(sum));
  return whole > sum ? whole - 1 : whole;
}

namespace {
template <class... Format>
std::string write(double number, Format... format) {
  if (!std::isfinite(number)) return "0";
  // Also turns -0 into "0".
  if (number == 0) return "0";
  char buffer[40];
  // Whole numbers are written out; "1e+06" is nothing a player reads.
  const bool whole = std::abs(number) < 1e15 && number == std::trunc(number);
  const auto end = whole ? std::to_chars(buffer, buffer + sizeof buffer, static_cast<long long>(number)).ptr
                         : std::to_chars(buffer, buffer + sizeof buffer, number, format...).ptr;
  return {buffer, end};
}
}  // namespace

std::string numberText(double number) { return write(number, std::chars_format::general, 14); }

std::string exactNumberText(double number) { return write(number); }

std::optional<double> parseNumber(std::string_view text) {
  while (!text.empty() && (text.front() == ' ' || text.front() == '\t')) text.remove_prefix(1);
  while (!text.empty() && (text.back() == ' ' || text.back() == '\t')) text.remove_suffix(1);
  if (text.size() > 1 && text.front() == '+') text.remove_prefix(1);
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return std::nullopt;
  return number;
}

}  // namespace qel
