#pragma once

#include <cstdint>
#include <string>

namespace qel {

class World;
class Item;
struct BagEntry;

/// What decides about the buttons of an item.
struct ItemFacts {
  // an ItemType
  std::string type;
  std::int64_t count = 0;
  std::int64_t sellPrice = 0;
  // So many make a whole one, or a better one.
  std::int64_t pieces = 0;
  // The player has the hero or soul that they make.
  bool makesOwned = false;
  // Nobody can have that hero yet.
  bool makesNothing = false;
  // Universal pieces that become rarer ones.
  bool refines = false;
  // Using it gives something at once.
  bool opens = false;
  // It is used on a screen of its own.
  bool leads = false;

  static ItemFacts of(World& world, const BagEntry& entry);
};

/// What can be done with an item now.
struct ItemActions {
  bool sell = false;
  bool use = false;
  bool compose = false;
  bool dissolve = false;
  bool convert = false;
  bool source = false;
  // To tell where more come from: how many it takes.
  std::int64_t needNum = 0;
  bool fromBag = false;

  static ItemActions of(const ItemFacts& facts);
};

/// How much more has to be recharged before it can be used; 0 for nearly everything.
std::int64_t missingRecharge(World& world, const Item& item);

/// The link to the screen where an item is used up: cocoa on the page for levels, Invitations for recruiting. "" for
/// everything that is used in the bag itself.
std::string placeOfUse(World& world, const BagEntry& entry);

}  // namespace qel
