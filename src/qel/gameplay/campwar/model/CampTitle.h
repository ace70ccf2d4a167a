#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/campwar/model/CampWarCamp.h"

namespace qel {

/// The titles of the Seat War: who has them, what they give, and how they look.
class CampTitle {
 public:
  using Camps = std::map<std::string, CampWarCamp>;
  explicit CampTitle(World& world) : _world(world) {}

  void syncTitle(const Camps& camps);
  /// Seats that title holders ask their camp to keep, as keys.
  void syncDefendPoss(std::vector<int> cells) { _seatsToDefend = std::move(cells); }
  const std::vector<int>& getDefendPoss() const { return _seatsToDefend; }

  /// "GBC_Title1" for the holder of the highest title; "" for a player without one.
  std::string getTitleByRidAndGroupId(std::string_view rid) const;
  /// The name of a title, such as "House Manager".
  std::string getName(std::string_view title) const;
  /// The picture of a title.
  std::string getResTitle(std::string_view title) const;
  /// The text that tells the title's effects.
  std::string getConfigArrAndDesc(std::string_view title) const;

 private:
  World& _world;
  // The titles of their holders, by role id.
  std::map<std::string, std::string, std::less<>> _titles;
  std::vector<int> _seatsToDefend;
};

}  // namespace qel
