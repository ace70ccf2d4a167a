#pragma once

#include "common/Json.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "support/Tables.h"

namespace qel {

/// A player's models with the game's tables and without a server. Tests apply changes in the form in which a server
/// sends them.
struct DevelopWorld {
  ManualClock clock;
  GeneralRandom random{7};
  World world{clock, random, testConfig(), testStrings()};

  static Value json(std::string_view text) {
    JsonResult read = parseJson(text);
    if (!read) throw std::invalid_argument(read.error);
    return read.value;
  }
  /// Applies a change, given as the JSON below "player".
  void change(std::string_view player) { world.get<PlayerSync>().apply(Value::map({{"player", json(player)}})); }
  void remove(std::string_view player) { world.get<PlayerSync>().remove(Value::map({{"player", json(player)}})); }
  Hero& hero(std::string_view id) { return *world.get<HeroList>().getHeroById(id); }
};

}  // namespace qel
