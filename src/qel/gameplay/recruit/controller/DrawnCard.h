#pragma once

#include <cstdint>
#include <string>

#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// What a drawn card shows.
struct DrawnCard {
  enum class Kind { Hero, HeroAgain, Snippets, Item };
  Kind kind = Kind::Item;
  std::string heroId;
  // Of the hero; 0 for other things.
  int rarity = 0;
  // Of what came, and of what is there now.
  std::int64_t amount = 0, held = 0;
  // Snippets for the hero, or for its next star; 0 when it needs none any more.
  std::int64_t needed = 0;

  static DrawnCard of(World& world, const Reward& reward);
  bool hasShow() const { return kind == Kind::Hero || kind == Kind::HeroAgain; }
  /// The card trembles before it turns.
  bool isRare() const { return hasShow() ? rarity >= 13 : rarity >= 14 && amount >= 20; }
};

}  // namespace qel
