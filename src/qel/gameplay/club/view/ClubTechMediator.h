#pragma once

#include <string>

#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubScreen.h"

namespace qel {

/// The club's technology: all points that donations improve, by branch.
class ClubTechMediator : public ClubScreen {
 public:
  using ClubScreen::ClubScreen;
  void enterWithData();
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  void addPoint(Node& points, const ClubTechnology& branch, const ClubTechPoint& point);
  ClubSystem& _clubs = get<ClubSystem>();
};

}  // namespace qel
