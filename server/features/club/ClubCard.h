#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// A short description of a club, so that lists and rankings needn't read the whole club.
struct ClubCard {
  std::string name, icon;
  // The number of members who are real players, and how many members the club can have.
  int people = 0, limit = 0;
  // Role id of the member who leads the club.
  std::string leader;
  // The level that half of the members have reached.
  int level = 0;
  int clubLevel = 1;
  // The last game day on which a member who is a real player was online.
  std::int64_t seen = 0;
  // Everybody who meets the conditions may join without applying.
  bool open = true;
  // Combat of the ten strongest members who may fight in the club arena, as of this morning.
  std::vector<double> combats;
  FIELDS(name, icon, people, limit, leader, level, clubLevel, seen, open, combats)
};

}  // namespace qel
