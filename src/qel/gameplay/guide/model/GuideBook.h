#pragma once

#include <string>
#include <vector>

#include "common/Value.h"

namespace qel {

class World;

/// The pages that explain how fights work. They open as the player gets on; chapters begin a group, sections stand
/// under theirs.
class GuideBook {
 public:
  struct Entry {
    std::string id, title, text;  // text keys
    int chapter = 0;
    bool section = false;
    std::vector<std::string> heroes;  // who acts it out
  };
  explicit GuideBook(World& world) : _world(world) {}

  bool isOpenByCondition(const Value& condition) const;
  /// The open ones, as they stand in the book.
  std::vector<Entry> entries() const;

 private:
  World& _world;
};

}  // namespace qel
