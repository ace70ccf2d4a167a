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
  // Half of its members have reached it.
  int level = 0;
  int clubLevel = 1;
  // The last day on which a person came.
  std::int64_t seen = 0;
  bool open = true;
  // Of the ten best who may fight in the Derby, this morning.
  std::vector<double> combats;
  FIELDS(name, icon, people, limit, leader, level, clubLevel, seen, open, combats)
};

}  // namespace qel
