#pragma once

#include <cstdint>
#include <string>

namespace qel {

class World;
class Item;
struct BagEntry;

/// The facts about an item that decide which buttons it has.
struct ItemFacts {
  // an ItemType
  std::string type;
  std::int64_t count = 0;
  std::int64_t sellPrice = 0;
  // Pieces needed to combine them into a whole or a better item, or those that an owned hero still takes.
  std::int64_t pieces = 0;
  // Whether the player already has the hero or soul that the pieces make.
  bool makesOwned = false;
  // Whether the hero that the pieces make isn't in the game yet.
  bool makesNothing = false;
  // Whether the item is a universal piece that can be exchanged for a rarer one.
  bool isExchangeable = false;
  // Whether using the item in the bag gives something at once.
  bool givesAtOnce = false;
  // Whether the item is used on another screen, not in the bag.
  bool isUsedElsewhere = false;

  static ItemFacts of(World& world, const BagEntry& entry);
};

/// Which buttons an item has in the bag now.
struct ItemActions {
  bool sell = false;
  bool use = false;
  // Combines pieces into a whole item, a hero or a soul.
  bool compose = false;
  // Turns the pieces of a soul that the player owns into another item.
  bool dissolve = false;
  // Exchanges universal pieces for rarer ones.
  bool convert = false;
  // Opens the popup that tells where to get more of the item.
  bool source = false;
  // How many pieces are needed, for the popup that tells where to get more of the item.
  std::int64_t needNum = 0;
  // The `frombag` of the popup that tells where to get more of the item.
  bool fromBag = false;

  static ItemActions of(const ItemFacts& facts);
};

/// How much more the player has to recharge before he can use the item; 0 for nearly all items.
std::int64_t missingRecharge(World& world, const Item& item);

/// The link to the screen where an item is used, for example the hero's level page for experience items. "" for items
/// that are used in the bag itself.
std::string placeOfUse(World& world, const BagEntry& entry);

}  // namespace qel
