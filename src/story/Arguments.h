#pragma once

#include <cmath>
#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// A position in a parent node: shares of the parent's width and height, then pixels to add to them: [0.25, 0, 0, 80].
/// Missing numbers are 0.
using StoryPosition = std::vector<float>;

/// What is wrong with the arguments that a script gives, or "". Only the fields of T are allowed, each with its own
/// type, because scripts may be downloaded.
template <class T>
std::string argumentFault(const Value& value);

namespace arguments {

struct Checker {
  const Value& from;
  std::string fault;
  std::vector<std::string> known;
  template <class M>
  void operator()(const char* name, M&) {
    known.emplace_back(name);
    const Value* found = from.find(name);
    if (!found || !fault.empty()) return;
    fault = argumentFault<M>(*found);
    if (!fault.empty()) fault = name + (": " + fault);
  }
};

template <class T>
std::string faultIn(const Value& value, const std::vector<T>*) {
  if (!value.isList()) return "must be a list";
  for (const Value& item : value.items())
    if (std::string fault = argumentFault<T>(item); !fault.empty()) return fault;
  return {};
}
template <class T>
std::string faultIn(const Value& value, const std::optional<T>*) {
  return argumentFault<T>(value);
}

}  // namespace arguments

template <class T>
std::string argumentFault(const Value& value) {
  // Pixels, seconds, layers: nothing sensible is larger.
  constexpr double kLargestNumber = 100000;
  if constexpr (std::is_same_v<T, Value>) {
    return {};
  } else if constexpr (std::is_same_v<T, bool>) {
    return value.isBool() ? "" : "must be true or false";
  } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
    return value.isNumber() && std::abs(value.number()) <= kLargestNumber ? "" : "must be a number";
  } else if constexpr (std::is_same_v<T, std::string>) {
    return value.isText() ? "" : "must be a text";
  } else if constexpr (fields::HasFields<T>::value) {
    if (!value.isMap()) return "must be an object";
    arguments::Checker checker{value, {}, {}};
    T{}.fields(checker);
    for (const auto& [name, content] : value.members()) {
      if (!checker.fault.empty()) break;
      bool known = false;
      for (const std::string& each : checker.known) known |= each == name;
      if (!known) checker.fault = "unknown member \"" + std::string(name) + "\"";
    }
    return checker.fault;
  } else {
    return arguments::faultIn(value, static_cast<const T*>(nullptr));
  }
}

}  // namespace qel
