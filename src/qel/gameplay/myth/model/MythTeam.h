#pragma once

#include <map>
#include <string>

#include "common/Value.h"

namespace qel {

/// The team of a run: fighter ids by place.
class MythTeam {
 public:
  void sync(const Value& team);
  void syncDelPlayer(const Value& deletions);
  void resetTeam() { _places.clear(); }
  /// "" for an empty place.
  std::string getMemberHeroId(int position) const;
  int getOccupiedMemberCount() const { return static_cast<int>(_places.size()); }
  const std::map<int, std::string>& getPlaces() const { return _places; }

 private:
  std::map<int, std::string> _places;
};

}  // namespace qel
