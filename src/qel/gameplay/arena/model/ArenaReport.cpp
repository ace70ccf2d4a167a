#include "qel/gameplay/arena/model/ArenaReport.h"

#include <algorithm>
#include <cstdio>

namespace qel {

double ArenaReport::Side::health() const {
  if (hp <= 0) return 0;
  return hpMax > 0 ? std::clamp(hp / hpMax * 100, 0.1, 100.0) : 0.1;
}

std::string ArenaReport::Side::healthText() const {
  if (hp <= 0) return "0%";
  char text[16];
  // Always with one decimal, so that close results can be told apart.
  std::snprintf(text, sizeof text, "%.1f%%", health());
  return text;
}

std::string ArenaReport::title(std::string_view watcher) const {
  const bool defends = defender.rid == watcher;
  return (defends ? defender : attacker).nickname + " – " + (defends ? attacker : defender).nickname;
}

}  // namespace qel
