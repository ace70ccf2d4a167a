#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/strong/model/BeStrongItem.h"

namespace qel {

class World;

/// Ways to grow or to earn that belong together: a row of "BeStrongerMaster".
class BeStrong {
 public:
  BeStrong(World& world, const std::string& id);
  std::string getId() const { return _config["Id"].text(); }
  std::string getType() const { return _config["Type"].text(); }
  int getOrder() const { return _config["Order"].asInt(); }
  std::string getName() const;
  std::string getIcon() const { return _config["Icon"].text(); }
  std::string getImg() const { return _config["Img"].text(); }
  std::vector<BeStrongItem>& getItems() { return _items; }

 private:
  World* _world;
  RowOf<"BeStrongerMaster"> _config;
  std::vector<BeStrongItem> _items;
};

/// The groups by type, "WAY" or "RECOMMEND", in their order.
std::vector<BeStrong> beStrongGroups(World& world, std::string_view type);

/// How far the main team has grown in one way, as a share of what is usual at the player's level by the table
/// "BeStrongerLevel". `estimate` names the way; 0 for an unknown one.
double growthShare(World& world, std::string_view estimate);

}  // namespace qel
