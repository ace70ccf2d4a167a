#pragma once

#include <string_view>

#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

enum class ArenaSystemType { kArena = 1, kGroupArena = 2, kCrossArena = 3, kClubArena = 4 };

/// In what the Camp Arena differs from the Arena.
struct ArenaKind {
  ArenaSystemType type;
  const char* part;         // of the player's data
  const char* unlock;       // of "UnlockSystem"
  const char* seasons;      // the table of its seasons
  const char* firstSeason;  // a row of it
  const char* constants;    // what the names of its constants begin with
  const char* buyCost;      // a constant
  const char* mail;         // with what a player has left behind
  std::string_view team;    // a TeamType, and a GameEnvType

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
