#include <algorithm>

#include "qel/gameplay/home/api.h"

namespace qel {

void HomeEntrances::add(HomeEntrance entrance) {
  const auto later = std::find_if(_entrances.begin(), _entrances.end(),
                                  [&](const auto& known) { return known->order > entrance.order; });
  _entrances.insert(later, std::make_unique<HomeEntrance>(std::move(entrance)));
}

std::vector<const HomeEntrance*> HomeEntrances::at(HomeEntrance::Place place) const {
  std::vector<const HomeEntrance*> found;
  for (const auto& entrance : _entrances)
    if (entrance->place == place) found.push_back(entrance.get());
  return found;
}

}  // namespace qel
