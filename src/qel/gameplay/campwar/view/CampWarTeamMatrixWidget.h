#pragma once

#include <map>
#include <string_view>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"
#include "qel/gameplay/team/Formation.h"

namespace qel {

class CampWarBattleFieldWidget;
class CampWarTeamFighterWidget;

/// The six rugs and whoever stands on them. It draws a formation and tells what a finger means there; what becomes of
/// the formation is its owner's business.
class CampWarTeamMatrixWidget : public BaseWidget {
 public:
  CampWarTeamMatrixWidget(Client& client, Node& view);

  void refreshView(const Formation& team, const CampWarGame& game);
  void setFieldHighlight(int position, bool isHighlight = true);
  /// Hides whoever hangs on a finger; "" shows everybody.
  void setCarried(std::string_view hero);

  bool touchInArea(Vec2 worldPt) const { return child("area_rect").worldBounds().contains(worldPt); }
  /// Positions; 0 for none.
  int checkCollisionInFields(Vec2 worldPt) const;
  int checkCollisionInFighters(Vec2 worldPt) const;
  /// A hero is picked by its figure or by its rug.
  int checkSelectFighter(Vec2 worldPt) const;

 private:
  std::map<int, CampWarBattleFieldWidget*> _fieldWidgets;
  std::map<int, CampWarTeamFighterWidget*> _fighterWidgets;
};

}  // namespace qel
