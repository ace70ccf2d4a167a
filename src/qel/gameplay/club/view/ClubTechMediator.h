#pragma once

#include <string>

#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubRoom.h"

namespace qel {

/// The blueprints: all that grows with gifts, by branch.
class ClubTechMediator : public ClubRoom {
 public:
  using ClubRoom::ClubRoom;
  void enterWithData();
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  void addPoint(Node& points, const ClubTechnology& branch, const ClubTechPoint& point);
  ClubSystem& _clubs = get<ClubSystem>();
};

}  // namespace qel
