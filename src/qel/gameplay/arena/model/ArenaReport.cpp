#include "qel/gameplay/arena/model/ArenaReport.h"

#include <algorithm>

#include "common/Number.h"

namespace qel {

double ArenaReport::Side::health() const {
  if (hp <= 0) return 0;
  return hpMax > 0 ? std::clamp(hp / hpMax * 100, 0.1, 100.0) : 0.1;
}

std::string ArenaReport::Side::healthText() const {
  const double share = health();
  return numberText(share < 1 ? floorFixed(share * 10) / 10 : floorFixed(share)) + "%";
}

}  // namespace qel
