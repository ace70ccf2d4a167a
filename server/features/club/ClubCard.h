#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// What lists need to know of a club without reading it.
struct ClubCard {
  std::string name, icon;
  int people = 0, limit = 0;
  std::string leader;
  // Half of the members have reached this level.
  int level = 0;
  int clubLevel = 1;
  // The last day on which a person came.
  std::int64_t seen = 0;
  // Everybody may join without asking.
  bool open = true;
  // Combat of the ten strongest members who may fight in the club arena, as of this morning.
  std::vector<double> combats;
  FIELDS(name, icon, people, limit, leader, level, clubLevel, seen, open, combats)
};

}  // namespace qel
