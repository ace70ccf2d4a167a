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
  int level = 0;  // of who leads
  int clubLevel = 1;
  std::int64_t seen = 0;  // the last day on which a person came
  bool open = true;
  std::vector<double> combats;  // of the ten best who may fight in the Derby, this morning
  FIELDS(name, icon, people, limit, leader, level, clubLevel, seen, open, combats)
};

}  // namespace qel
