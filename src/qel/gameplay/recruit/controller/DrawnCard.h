#pragma once

#include <cstdint>
#include <string>

#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// What a drawn card shows.
struct DrawnCard {
  enum class Kind { Hero, HeroAgain, Pieces, Item };
  Kind kind = Kind::Item;
  std::string heroId;
  // The rarity of the hero, also for a card with his pieces; 0 for other items.
  int rarity = 0;
  // How many the draw has brought, and how many the player has now.
  std::int64_t amount = 0, held = 0;
  // Pieces needed for the hero, or for his next star; 0 when he needs none any more.
  std::int64_t needed = 0;

  static DrawnCard of(World& world, const Reward& reward);
  bool showsHero() const { return kind == Kind::Hero || kind == Kind::HeroAgain; }
  /// Whether the card trembles before it turns.
  bool isRare() const { return showsHero() ? rarity >= 13 : rarity >= 14 && amount >= 20; }
};

}  // namespace qel
