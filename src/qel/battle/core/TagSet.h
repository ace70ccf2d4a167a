#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace qel {

/// A list of tags in the order in which they were added, without repetitions.
class TagSet {
 public:
  TagSet() = default;
  explicit TagSet(const std::vector<std::string>& tags) { add(tags); }

  const std::vector<std::string>& all() const { return _tags; }
  bool has(std::string_view tag) const { return std::ranges::find(_tags, tag) != _tags.end(); }
  /// The first tag of `wanted` that the set has, in the order of `wanted`; null when it has none of them.
  const std::string* firstOf(const std::vector<std::string>& wanted) const {
    for (const std::string& tag : wanted)
      if (has(tag)) return &tag;
    return nullptr;
  }

  void add(std::string_view tag) {
    if (!has(tag)) _tags.emplace_back(tag);
  }
  void add(const std::vector<std::string>& tags) {
    for (const std::string& tag : tags) add(tag);
  }
  void remove(std::string_view tag) { std::erase(_tags, tag); }
  /// Puts `tag` in the place of `old`. Nothing changes when the set has `tag` already, or doesn't have `old`.
  void replace(std::string_view old, std::string_view tag) {
    const auto found = std::ranges::find(_tags, old);
    if (found != _tags.end() && !has(tag)) *found = tag;
  }
  void clear() { _tags.clear(); }

 private:
  std::vector<std::string> _tags;
};

}  // namespace qel
