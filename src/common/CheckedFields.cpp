/*
 * Turns single values from outside into C++ types and words what is wrong with them. The number
 * readers all go through numberIn(), so numeric text counts as a number, and each reader sets `to`
 * even on a fault. Messages begin with a blank, so the callers can put field names in front.
 */
#include "common/CheckedFields.h"

#include <cmath>

#include "common/Number.h"

namespace qel::checked {
namespace {

constexpr std::size_t kLongest = 4096;

/// Returns "" when the value has the right kind.
std::string kindFault(const Value& from, bool right, const char* kind) {
  // Null comes first, so that an absent field is called missing and not of the wrong kind.
  if (from.isNull()) return " is missing";
  return right ? std::string() : std::string(" is no ") + kind;
}

std::optional<double> numberIn(const Value& from) {
  if (from.isText()) return parseNumber(from.view());
  return from.isNumber() ? std::optional(from.number()) : std::nullopt;
}

}  // namespace

std::string readNumber(const Value& from, double& to) {
  const std::optional<double> number = numberIn(from);
  to = number.value_or(0);
  return kindFault(from, number && std::isfinite(*number), "number");
}

std::string readWhole(const Value& from, std::int64_t& to, std::int64_t low, std::int64_t high) {
  // NaN fails every comparison below, so what is no number never fits. The cast happens only after
  // the range check, because casting a double that is out of range is undefined.
  const double number = numberIn(from).value_or(NAN);
  const bool fits =
      number >= static_cast<double>(low) && number <= static_cast<double>(high) && number == std::trunc(number);
  to = fits ? static_cast<std::int64_t>(number) : low;
  if (fits) return {};
  return kindFault(from, false, "whole number") +
         (from.isNull() ? "" : " from " + std::to_string(low) + " to " + std::to_string(high));
}

std::string readBool(const Value& from, bool& to) {
  const std::optional<double> number = numberIn(from);
  // Every number except 0 is true, so 2 is accepted too.
  to = number ? *number != 0 : from.boolean();
  return kindFault(from, number || from.isBool(), "yes or no");
}

std::string readText(const Value& from, std::string& to) {
  to = from.text();
  if (to.size() > kLongest) return " is longer than " + std::to_string(kLongest);
  return kindFault(from, from.isText() || from.isNumber(), "text");
}

std::string listFault(const Value& from) {
  if (from.isList() && from.size() > kLongest) return " is longer than " + std::to_string(kLongest);
  return kindFault(from, from.isList(), "list");
}

std::string mapFault(const Value& from) {
  if (from.isMap() && from.size() > kLongest) return " is longer than " + std::to_string(kLongest);
  return kindFault(from, from.isMap(), "map");
}

}  // namespace qel::checked
