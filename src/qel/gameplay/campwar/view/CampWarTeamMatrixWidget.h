#pragma once

#include <map>
#include <string_view>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"
#include "qel/gameplay/team/Formation.h"

namespace qel {

class CampWarBattleFieldWidget;
class CampWarTeamFighterWidget;

/// The six positions of a formation, drawn as rugs, and the heroes on them. It draws the formation and tells what a
/// touch hits; changing the formation is up to its owner.
class CampWarTeamMatrixWidget : public BaseWidget {
 public:
  CampWarTeamMatrixWidget(Client& client, Node& view);

  void refreshView(const Formation& team, const CampWarGame& game);
  void setFieldHighlight(int position, bool isHighlight = true);
  /// Fades the hero who is being dragged; "" for none.
  void setCarried(std::string_view hero);

  bool touchInArea(Vec2 worldPt) const { return child("area_rect").worldBounds().contains(worldPt); }
  /// The position from 1 to 6 at a point of the screen; 0 for none.
  int checkCollisionInFields(Vec2 worldPt) const;
  int checkCollisionInFighters(Vec2 worldPt) const;
  /// The position of the hero whose figure or rug is at the point; 0 for none.
  int checkSelectFighter(Vec2 worldPt) const;

 private:
  std::map<int, CampWarBattleFieldWidget*> _fieldWidgets;
  std::map<int, CampWarTeamFighterWidget*> _fighterWidgets;
};

}  // namespace qel
