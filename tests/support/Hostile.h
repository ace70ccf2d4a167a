/*
 * Derives broken variants of a JSON-like value for tests. For each member or element, eachChange
 * asks hostileValues for replacements, hands the callback a whole document per replacement, and
 * then descends into the old value. Each document is a fresh copy with a single change, so the
 * variants don't influence each other.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/Value.h"

namespace qel {

/// Values that an attacker may send in the place of `honest`: nothing, other types, far too much.
inline std::vector<Value> hostileValues(const Value& honest) {
  const Value many = [&] {
    Value list = Value::list();
    for (int i = 0; i < 10'000; ++i) list.push(honest);
    return list;
  }();
  std::vector<Value> values = {nullptr,
                               false,
                               true,
                               0,
                               -1,
                               0.5,
                               3,
                               1e18,
                               -2147483648.0,
                               2147483647,
                               -1e300,
                               1e300,
                               "",
                               "2",
                               "-2",
                               "1e300",
                               "x",
                               "2_1",
                               "player.bag.IR_Gold",
                               "../../x",
                               "$",
                               std::string(100'000, 'x'),
                               Value::list(),
                               Value::map(),
                               Value::list({many.at(0), many.at(0)}),
                               many};
  // Keys that are huge, negative, ordinary or no number at all, for code that reads keys as
  // numbers.
  Value map = Value::map({{"1e300", honest}, {"-1", honest}, {"1", honest}, {"x", Value::list({honest})}});
  values.push_back(map);
  return values;
}

/// Calls `attack` with copies of `data` in which one value is hostile or missing. Goes through all values, also nested
/// ones.
inline void eachChange(const Value& data, const std::function<void(const Value&)>& attack) {
  const auto replace = [&](const Value& old, const std::function<Value(Value)>& put) {
    for (const Value& hostile : hostileValues(old)) attack(put(hostile));
    // The inner call yields only the changed part; put() sets it back into its parent, so at any
    // depth the callback gets the full document. With {"a": {"b": 1}} it sees {"a": {}} when b is
    // erased.
    eachChange(old, [&](const Value& below) { attack(put(below)); });
  };
  for (const auto& [key, old] : data.members())
    replace(old, [&, name = std::string(key)](Value with) {
      Value changed = data;
      // Null stands for a missing member here. In a list it is stored as null instead, so the
      // other elements keep their places.
      if (with.isNull())
        changed.erase(name);
      else
        changed.set(name, std::move(with));
      return changed;
    });
  for (std::size_t i = 0; i < data.size() && data.isList(); ++i)
    replace(data.at(i), [&, i](Value with) {
      Value changed = data;
      changed.editAt(i) = std::move(with);
      return changed;
    });
}

}  // namespace qel
