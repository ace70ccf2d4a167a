/*
 * Adds two rage bars to the battle screen and refills them after each frame from the roles'
 * present rage. The bars are loaded before the base class finishes launching, and both later hooks
 * do nothing with them while _rage is null.
 */
#include "qel/gameplay/ruxfight/view/RuxBattleMediator.h"

#include <algorithm>
#include <cmath>

#include "engine/Layout.h"
#include "engine/widgets/Bar.h"

namespace qel {

int teamRage(const BattleModel& battle, bool own, std::string_view player) {
  // Summing before dividing weighs each role by its own maximum: 50 of 100 and 0 of 300 give 12.5
  // percent, shown as 13.
  double rage = 0, most = 0;
  for (const BattleRoleModel& role : battle.roles())
    if (role.standing() && (role.owner == player) == own) {
      rage += role.rp;
      most += role.rpMax;
    }
  // With nobody standing, most stays 0, and this avoids dividing by it.
  const double percent = most > 0 ? std::clamp(rage * 100 / most, 0.0, 100.0) : 0;
  return std::max(1, static_cast<int>(std::ceil(percent)));
}

void RuxBattleMediator::didFinishLaunching() {
  if (!_rage) setupTeamsRageBar();
  BattleMainMediator::didFinishLaunching();
}

void RuxBattleMediator::setupTeamsRageBar() {
  _rage = &view().add(loadLayout("asset/ui/RuxRageBars.csb"));
  _rage->setZ(20).setAnchor({0.5f, 0.5f});
  placeRage();
}

void RuxBattleMediator::adjustLayout(const ViewFrame& frame) {
  BattleMainMediator::adjustLayout(frame);
  if (_rage) placeRage();
}

/// Places the rage bars right below the bars with the health of both teams.
void RuxBattleMediator::placeRage() {
  constexpr float kBelow = 80;
  _rage->setPosition(view().size().width / 2, view().size().height - kBelow);
}

void RuxBattleMediator::afterEachFrame() {
  if (!_rage) return;
  showRage(_rage->child("owner_rage"), true);
  showRage(_rage->child("other_rage"), false);
}

void RuxBattleMediator::showRage(Node& bar, bool own) {
  const int percent = teamRage(model(), own, play().player);
  bar.child<Bar>("bar").setPercent(static_cast<float>(percent));
  bar.child("full").setVisible(percent >= 100);
}

}  // namespace qel
