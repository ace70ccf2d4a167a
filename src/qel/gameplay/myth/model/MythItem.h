#pragma once

#include <string>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// An item that exists only during a run.
class MythItem {
 public:
  /// An unknown id throws.
  MythItem(World& world, std::string id);
  void sync(const Value& data);
  const std::string& getItemId() const { return _itemId; }
  int getAmount() const { return _amount; }
  bool getBShowInBag() const { return _config["InBag"].integer() == 1; }
  std::string getItemName() const;
  RowOf<"MythItem"> getConfig() const { return _config; }

 private:
  World& _world;
  std::string _itemId;
  int _amount = 0;
  RowOf<"MythItem"> _config;
};

}  // namespace qel
