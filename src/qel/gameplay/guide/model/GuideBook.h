#pragma once

#include <string>
#include <vector>

#include "common/Value.h"

namespace qel {

class World;

/// The pages that explain how fights work. A condition in the table "GuideBook" unlocks each
/// page. A page is a chapter, or a section of the chapter before it.
class GuideBook {
 public:
  struct Entry {
    std::string id;
    // Text keys
    std::string title, text;
    // The number of the chapter, also for its sections.
    int chapter = 0;
    bool section = false;
    // Ids of the heroes whose figures are shown on the page.
    std::vector<std::string> heroes;
  };
  explicit GuideBook(World& world) : _world(world) {}

  bool isOpenByCondition(const Value& condition) const;
  /// The unlocked pages, in the order of the book.
  std::vector<Entry> entries() const;

 private:
  World& _world;
};

}  // namespace qel
