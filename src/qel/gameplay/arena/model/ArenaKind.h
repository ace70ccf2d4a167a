#pragma once

#include <string_view>

#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

enum class ArenaSystemType { kArena = 1, kGroupArena = 2, kCrossArena = 3, kClubArena = 4 };

/// The tables, constants and names in which the Arena and the Camp Arena differ.
struct ArenaKind {
  ArenaSystemType type;
  // The arena's part of the player's data.
  const char* part;
  // A row of "UnlockSystem".
  const char* unlock;
  // The table of the arena's seasons.
  const char* seasons;
  // The row of the first season.
  const char* firstSeason;
  // What the names of the arena's constants begin with.
  const char* constants;
  // The constant with the prices of more tries.
  const char* buyCost;
  // The mail that brings rewards which a player has not claimed in time.
  const char* mail;
  // A TeamType, which is also a GameEnvType.
  std::string_view team;

  static const ArenaKind& of(ArenaSystemType type) {
    static constexpr ArenaKind kKinds[] = {
        {ArenaSystemType::kArena, "arena", "Arena_System", "ArenaSeason", "AS_1", "Arena_", "Arena_BuyCost",
         "Mail_Arena", TeamType::kArena},
        {ArenaSystemType::kGroupArena, "groupArena", "GroupArena_System", "GroupArenaSeason", "GroupAS_1",
         "Group_Arena_", "Group_Arena_BuyNumConsumption", "Mail_GroupArena", TeamType::kArenaGroup}};
    return kKinds[type == ArenaSystemType::kGroupArena];
  }
};

}  // namespace qel
