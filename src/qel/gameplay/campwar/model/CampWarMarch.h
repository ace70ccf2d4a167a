#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/campwar/model/CampWarArmy.h"

namespace qel {

/// An army on its way, as everybody sees it.
struct CampWarMarch {
  std::string teamKeyStr, rid, campId, avatarId, nickname, hero;
  int fromXy = 0, toXy = 0;
  std::int64_t startMillis = 0, endMillis = 0;
  CampPlayerNameType prTypeCode = CampPlayerNameType::kPlayer;
  // The keys of the seats on its way, from the first step to the goal.
  std::vector<int> way;
  FIELDS(teamKeyStr, rid, campId, avatarId, nickname, hero, fromXy, toXy, startMillis, endMillis, prTypeCode, way)
};

}  // namespace qel
