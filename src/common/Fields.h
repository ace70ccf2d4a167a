#pragma once

#include <map>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "common/Value.h"

namespace qel {

/// A struct lists its fields once and is then read from and written to a Value: links, files, frames, records.
///
///   struct BuyEnergy {
///     int amount = 60;
///     template <class F> void fields(F& f) { f("amount", amount); }
///   };
///
/// Text fields take numbers and number fields take numeric text. A field that is absent keeps its default.
template <class T>
T readFields(const Value& from);
template <class T>
Value writeFields(const T& from);

namespace fields {

template <class T, class = void>
struct Lists : std::false_type {};
struct Probe {
  template <class M>
  void operator()(const char*, M&) {}
};
template <class T>
struct Lists<T, std::void_t<decltype(std::declval<T&>().fields(std::declval<Probe&>()))>> : std::true_type {};

template <class T>
void read(const Value& from, T& to);

template <class T>
void readInto(const Value& from, std::vector<T>& to) {
  to.clear();
  for (const Value& item : from.items()) read(item, to.emplace_back());
}
template <class T>
void readInto(const Value& from, std::map<std::string, T>& to) {
  to.clear();
  for (const auto& [key, item] : from.members()) read(item, to[std::string(key)]);
}
template <class T>
void readInto(const Value& from, std::optional<T>& to) {
  if (from.isNull()) return to.reset();
  read(from, to.emplace(T{}));
}

struct Reader {
  const Value& from;
  template <class M>
  void operator()(const char* name, M& member) {
    if (const Value* found = from.find(name)) read(*found, member);
  }
};

template <class T>
void read(const Value& from, T& to) {
  if constexpr (std::is_same_v<T, Value>) {
    to = from;
  } else if constexpr (std::is_same_v<T, bool>) {
    to = from.isNumber() || from.isText() ? from.number() != 0 : from.boolean(to);
  } else if constexpr (std::is_enum_v<T>) {
    to = static_cast<T>(from.integer(static_cast<std::int64_t>(to)));
  } else if constexpr (std::is_integral_v<T>) {
    to = static_cast<T>(from.integer(static_cast<std::int64_t>(to)));
  } else if constexpr (std::is_floating_point_v<T>) {
    to = static_cast<T>(from.number(to));
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (from.isText() || from.isNumber()) to = from.text();
  } else if constexpr (Lists<T>::value) {
    Reader reader{from};
    to.fields(reader);
  } else {
    readInto(from, to);
  }
}

template <class T>
Value write(const T& from);

template <class T>
Value writeAll(const std::vector<T>& from) {
  Value list = Value::list();
  for (const T& item : from) list.push(write(item));
  return list;
}
template <class T>
Value writeAll(const std::map<std::string, T>& from) {
  Value map = Value::map();
  for (const auto& [key, item] : from) map.set(key, write(item));
  return map;
}
template <class T>
Value writeAll(const std::optional<T>& from) {
  return from ? write(*from) : Value();
}

struct Writer {
  Value to = Value::map();
  template <class M>
  void operator()(const char* name, M& member) {
    to.set(name, write(member));
  }
};

template <class T>
Value write(const T& from) {
  if constexpr (std::is_enum_v<T>) {
    return static_cast<std::int64_t>(from);
  } else if constexpr (std::is_same_v<T, Value> || std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
    return from;
  } else if constexpr (Lists<T>::value) {
    Writer writer;
    const_cast<T&>(from).fields(writer);  // one list of fields serves both ways; the writer changes nothing
    return std::move(writer.to);
  } else {
    return writeAll(from);
  }
}

}  // namespace fields

template <class T>
T readFields(const Value& from) {
  T to{};
  fields::read(from, to);
  return to;
}

template <class T>
Value writeFields(const T& from) {
  return fields::write(from);
}

}  // namespace qel
