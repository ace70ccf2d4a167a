#pragma once

#include <cstdint>
#include <limits>
#include <string>

#include "common/Fields.h"

namespace qel {

/// Reads data that comes from outside, such as requests, and checks it completely. Returns "" or what is wrong with
/// which field, such as "lines.2.amount is no whole number from 1 to 1000000". After a fault `to` must not be used.
///
/// Every field must be there, with the right type and in the range of that type; only a std::optional may be missing.
/// Numbers may be written as texts, and 1 stands for true. Texts have at most 4,096 bytes, lists and maps as many
/// elements.
template <class T>
std::string readChecked(const Value& from, T& to);

/// A whole number from `Low` to `High`; outside of requests simply a number.
template <std::int64_t Low, std::int64_t High>
struct Whole {
  std::int64_t value = Low;
  constexpr Whole(std::int64_t number = Low) : value(number) {}
  explicit Whole(const Value& from) : value(from.integer(Low)) {}
  constexpr operator std::int64_t() const { return value; }
  Value written() const { return value; }
};
/// How many of something: at least one.
using Count = Whole<1, 1'000'000>;

/// Data that passes through a struct as it is, to be read later with read(). The header that declares such a field only
/// needs a forward declaration of T.
template <class T>
struct Written {
  Value value;
  Written() = default;
  Written(Value from) : value(std::move(from)) {}
  operator const Value&() const { return value; }
  const Value& written() const { return value; }
  T read() const { return readFields<T>(value); }
};

namespace checked {

// What these functions return follows the value's name: " is missing", or ".amount is missing" for a field inside.
std::string readNumber(const Value& from, double& to);
std::string readWhole(const Value& from, std::int64_t& to, std::int64_t low, std::int64_t high);
std::string readBool(const Value& from, bool& to);
std::string readText(const Value& from, std::string& to);
/// Also checks the number of elements.
std::string listFault(const Value& from);
std::string mapFault(const Value& from);

template <class T>
std::string read(const Value& from, T& to);

template <std::int64_t Low, std::int64_t High>
std::string readInto(const Value& from, Whole<Low, High>& to) {
  return readWhole(from, to.value, Low, High);
}
template <class T>
std::string readInto(const Value& from, Written<T>& to) {
  to.value = from;
  return from.isNull() ? " is missing" : "";
}
template <class T>
std::string readInto(const Value& from, std::optional<T>& to) {
  if (!from.isNull()) return read(from, to.emplace());
  to.reset();
  return {};
}
template <class T>
std::string readInto(const Value& from, std::vector<T>& to) {
  std::string fault = listFault(from);
  to.clear();
  for (std::size_t i = 0; i < from.size() && fault.empty(); ++i)
    if (fault = read(from.at(i), to.emplace_back()); !fault.empty()) fault = "." + std::to_string(i + 1) + fault;
  return fault;
}
template <class T>
std::string readInto(const Value& from, std::map<std::string, T>& to) {
  std::string fault = mapFault(from);
  to.clear();
  if (fault.empty())
    for (const auto& [key, item] : from.members())
      if (fault = read(item, to[std::string(key)]); !fault.empty()) return "." + std::string(key) + fault;
  return fault;
}

struct Reader {
  const Value& from;
  std::string fault;
  template <class M>
  void operator()(const char* name, M& member) {
    if (!fault.empty()) return;
    fault = read(from[name], member);
    if (!fault.empty()) fault = std::string(".") + name + fault;
  }
};

template <class T>
std::string read(const Value& from, T& to) {
  if constexpr (std::is_same_v<T, Value>) {
    to = from;
    return {};
  } else if constexpr (std::is_same_v<T, bool>) {
    return readBool(from, to);
  } else if constexpr (std::is_enum_v<T>) {
    std::underlying_type_t<T> number{};
    std::string fault = read(from, number);
    to = static_cast<T>(number);
    return fault;
  } else if constexpr (std::is_integral_v<T>) {
    using Limits = std::numeric_limits<T>;
    // Above this, a double can't represent every whole number.
    constexpr std::int64_t kExact = std::int64_t{1} << 53;
    constexpr std::int64_t kMost = std::is_same_v<T, int> ? Value::kIntLimit
                                   : sizeof(T) < 8        ? static_cast<std::int64_t>(Limits::max())
                                                          : kExact;
    std::int64_t whole = 0;
    std::string fault =
        readWhole(from, whole, std::is_signed_v<T> ? std::max<std::int64_t>(Limits::min(), -kMost) : 0, kMost);
    to = static_cast<T>(whole);
    return fault;
  } else if constexpr (std::is_floating_point_v<T>) {
    double number = 0;
    std::string fault = readNumber(from, number);
    to = static_cast<T>(number);
    return fault;
  } else if constexpr (std::is_same_v<T, std::string>) {
    return readText(from, to);
  } else if constexpr (fields::HasFields<T>::value) {
    Reader reader{from, mapFault(from)};
    to.fields(reader);
    return std::move(reader.fault);
  } else {
    return readInto(from, to);
  }
}

}  // namespace checked

template <class T>
std::string readChecked(const Value& from, T& to) {
  std::string fault = checked::read(from, to);
  return fault.starts_with('.') ? fault.substr(1) : fault;
}

}  // namespace qel
