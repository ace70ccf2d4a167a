#pragma once

#include <concepts>
#include <cstring>
#include <map>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "common/Value.h"

namespace qel {

/// With FIELDS a struct names its fields once, and can then be read from a Value and written to one.
///
///   struct BuyEnergy {
///     int amount = 60;
///     FIELDS(amount)
///   };
///
/// Text fields take numbers and number fields take numeric text. A field that is absent keeps its default.
///
/// The name of a member is also the name that is sent and stored. To rename a member whose old name was already sent or
/// stored, write out the function in place of FIELDS. The same is needed when a struct inherits fields:
///
///   template <class F>
///   void fields(F& f) {
///     Base::fields(f);
///     f("oldName", newName);
///   }
#define FIELDS(...)                                                                                      \
  template <class F>                                                                                     \
  void fields(F& f) {                                                                                    \
    static constexpr auto kOwnFieldNames = ::qel::fields::splitNames<sizeof #__VA_ARGS__>(#__VA_ARGS__); \
    ::qel::fields::visit(f, kOwnFieldNames.text, __VA_ARGS__);                                           \
  }

template <class T>
T readFields(const Value& from);
template <class T>
Value writeFields(const T& from);
/// Like writeFields, but leaves out every std::optional that is empty. Requests and answers are sent like this.
template <class T>
Value writePresent(const T& from);

namespace fields {

/// The names of a struct's fields, one after the other; each ends with a zero.
template <std::size_t Size>
struct Names {
  char text[Size];
};
/// Splits a list such as "id, amount" at its commas. With `Capital` the names are "Id" and "Amount".
template <std::size_t Size, bool Capital = false>
consteval Names<Size> splitNames(const char* list) {
  Names<Size> names{};
  bool begins = Capital;
  for (std::size_t to = 0; *list; ++list) {
    if (*list == ' ') continue;
    names.text[to++] = *list == ',' ? '\0' : begins && *list >= 'a' && *list <= 'z' ? *list - 'a' + 'A' : *list;
    begins = Capital && *list == ',';
  }
  return names;
}
template <class F, class... Members>
void visit(F& f, const char* name, Members&... members) {
  const auto next = [&name] {
    const char* now = name;
    name += std::strlen(name) + 1;
    return now;
  };
  (f(next(), members), ...);
}

/// Whether a struct has a function fields(), mostly from the macro FIELDS.
template <class T, class = void>
struct HasFields : std::false_type {};
/// The argument with which HasFields tries whether fields() can be called.
struct Probe {
  template <class M>
  void operator()(const char*, M&) {}
};
template <class T>
struct HasFields<T, std::void_t<decltype(std::declval<T&>().fields(std::declval<Probe&>()))>> : std::true_type {};

/// A type that can be made from a Value and has a written() that gives it back.
template <class T>
concept HasOwnForm = requires(const T& object) {
  { object.written() } -> std::convertible_to<Value>;
};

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
  } else if constexpr (HasOwnForm<T>) {
    to = T(from);
  } else if constexpr (std::is_same_v<T, bool>) {
    to = from.isNumber() || from.isText() ? from.number() != 0 : from.boolean(to);
  } else if constexpr (std::is_enum_v<T>) {
    to = static_cast<T>(from.integer(static_cast<std::int64_t>(to)));
  } else if constexpr (std::is_same_v<T, int>) {
    to = from.asInt(to);
  } else if constexpr (std::is_integral_v<T>) {
    to = static_cast<T>(from.integer(static_cast<std::int64_t>(to)));
  } else if constexpr (std::is_floating_point_v<T>) {
    to = static_cast<T>(from.number(to));
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (from.isText() || from.isNumber()) to = from.text();
  } else if constexpr (HasFields<T>::value) {
    Reader reader{from};
    to.fields(reader);
  } else {
    readInto(from, to);
  }
}

template <class Writer, class T>
Value write(const T& from);

template <class Writer, class T>
Value writeAll(const std::vector<T>& from) {
  Value list = Value::list();
  for (const T& item : from) list.push(write<Writer>(item));
  return list;
}
template <class Writer, class T>
Value writeAll(const std::map<std::string, T>& from) {
  Value map = Value::map();
  for (const auto& [key, item] : from) map.set(key, write<Writer>(item));
  return map;
}
template <class Writer, class T>
Value writeAll(const std::optional<T>& from) {
  return from ? write<Writer>(*from) : Value();
}

/// Writes every field; what is optional and empty as null.
struct Writer {
  Value to = Value::map();
  template <class M>
  void operator()(const char* name, M& member) {
    to.set(name, write<Writer>(member));
  }
};
/// Leaves out what is optional and empty.
struct SparseWriter {
  Value to = Value::map();
  template <class M>
  void operator()(const char* name, M& member) {
    to.set(name, write<SparseWriter>(member));
  }
  template <class M>
  void operator()(const char* name, std::optional<M>& member) {
    if (member) to.set(name, write<SparseWriter>(*member));
  }
};

template <class Writer, class T>
Value write(const T& from) {
  if constexpr (std::is_enum_v<T>) {
    return static_cast<std::int64_t>(from);
  } else if constexpr (std::is_same_v<T, Value> || std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
    return from;
  } else if constexpr (HasOwnForm<T>) {
    return from.written();
  } else if constexpr (HasFields<T>::value) {
    Writer writer;
    // fields() is not const because it also serves for reading. The writer changes nothing.
    const_cast<T&>(from).fields(writer);
    return std::move(writer.to);
  } else {
    return writeAll<Writer>(from);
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
  return fields::write<fields::Writer>(from);
}

template <class T>
Value writePresent(const T& from) {
  return fields::write<fields::SparseWriter>(from);
}

}  // namespace qel
