#pragma once

#include <string_view>

#include "common/Value.h"

namespace qel::tree {

/// What a client must learn: new values, and the places to delete. Both are trees of the same nesting; deleted places
/// hold the text "1".
struct Diff {
  Value changes;
  Value deletions;
  bool empty() const { return changes.isNull() && deletions.isNull(); }

  /// Notes that `path` goes from `before` to `after`; `known` is the tree that the client has.
  void change(std::string_view path, const Value& before, const Value& after, const Value& known);
  void remove(std::string_view path, const Value& known);
  /// The same paths with their values in `now`: answers and pushes that go out late must not bring old ones back.
  Diff renewed(const Value& now) const;
  /// Adds `changes` as "d" and `deletions` as "del", the form that they have in answers and pushes.
  void addTo(Value& content) const;

 private:
  void removeMissing(std::string_view path, const Value& before, const Value& after, const Value& known);
};

}  // namespace qel::tree
