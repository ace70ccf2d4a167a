#pragma once

#include <map>
#include <string>
#include <string_view>

#include "qel/gameplay/myth/model/MythItem.h"

namespace qel {

/// The items that the player carries during a run.
class MythBag {
 public:
  explicit MythBag(World& world) : _world(world) {}
  void sync(const Value& bag);
  void syncDel(const Value& bag);
  void resetBag() { _items.clear(); }
  const std::map<std::string, MythItem>& getItems() const { return _items; }
  const MythItem* getItem(std::string_view itemId) const;

 private:
  World& _world;
  std::map<std::string, MythItem> _items;
};

}  // namespace qel
