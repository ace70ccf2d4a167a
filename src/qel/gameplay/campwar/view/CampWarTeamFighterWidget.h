#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// A hero on a rug, with what is left of its health.
class CampWarTeamFighterWidget : public BaseWidget {
 public:
  struct Data {
    std::string hero;
  };
  CampWarTeamFighterWidget(Client& client, Node& view, Data data);

  const std::string& getHero() const { return _hero; }
  bool checkCollision(Vec2 worldPt) const { return view().worldBounds().contains(worldPt); }
  void refreshInfoView(double health);

 private:
  std::string _hero;
};

}  // namespace qel
