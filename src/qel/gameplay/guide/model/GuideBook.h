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
    std::string id;
    // Text keys
    std::string title, text;
    int chapter = 0;
    bool section = false;
    // The heroes who act out what the page explains.
    std::vector<std::string> heroes;
  };
  explicit GuideBook(World& world) : _world(world) {}

  bool isOpenByCondition(const Value& condition) const;
  /// The pages that are open, in the order of the book.
  std::vector<Entry> entries() const;

 private:
  World& _world;
};

}  // namespace qel
