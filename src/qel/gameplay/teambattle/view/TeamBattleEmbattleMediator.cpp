/*
 * Lets the player arrange the team's heroes on six cells before the fight. _places maps each
 * member's slot to a cell, and taps change only this local map until the fight button passes it to
 * requestEnter. After each synchronization refreshTeam adapts the map to the present members, and
 * refresh draws the figures from it.
 */
#include "qel/gameplay/teambattle/view/TeamBattleEmbattleMediator.h"

#include <utility>

#include "engine/Figure.h"
#include "qel/base/Events.h"
#include "qel/battle/view/BattleGroundCell.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"
#include "qel/utils/Audio.h"

namespace qel {

void TeamBattleEmbattleMediator::enterWithData() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  showTopInfo(*this, text("TeamBattle_Places"));
  const auto rival = team.getRivalConfig(team.getRivalId());
  // The number of passed stages is the index of the next enemy: after two stages it is 2, the
  // third model. If that is null, no figure is made.
  const auto next = static_cast<std::size_t>(team.own().passStages);
  if (const Value& model = rival["EnemyModel"].at(next); !model.isNull())
    child("rival").make<Figure>(model.view(), 1.1f).setTouchable(false).setScale({-1, 1});
  for (int cell = 1; cell <= 6; ++cell) {
    Node& spot = child("cell" + std::to_string(cell));
    spot.add(std::make_unique<BattleGroundCell>(true, cell), -1).setPosition(75, 40);
    onTap(spot, [this, cell] { onClickCell(cell); });
  }
  onTap("btn_fight", [this] { get<TeamBattleSystem>().requestEnter(_places); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &TeamBattleEmbattleMediator::refreshTeam);
  refreshTeam();
}

/// Called when something has changed, because members may join, leave or choose other heroes meanwhile.
void TeamBattleEmbattleMediator::refreshTeam() {
  const TeamBattle& team = get<TeamBattleSystem>().getTeamBattle();
  // Must be read before the loop, which may erase every slot when the team has gone.
  const bool hadTeam = !_places.empty();
  std::string now;
  for (int slot = 1; slot <= TeamBattle::kPlaces; ++slot) {
    const TeamBattleMember member = team.getPlayerByIndex(slot);
    now += member.rid + member.heroId + "/";
    // Whoever comes in place of another gets a cell that suits his own hero.
    if (std::exchange(_members[slot], member.rid) != member.rid) _places.erase(slot);
  }
  // Nothing relevant has changed, so the arrangement and a lifted hero stay untouched. The first
  // call gets past this, because each slot adds at least a "/" and _shown starts empty.
  if (std::exchange(_shown, now) == now) return;
  // A new day has begun, so the team doesn't exist any more.
  if (!team.isHasJoinTeam() && hadTeam) return dismiss();
  _places = team.withEverybody(_places);
  // The lifted hero may have left his cell, and then the next tap must not move anyone.
  if (slotAt(_lifted) == 0) _lifted = 0;
  refresh();
}

// Finds who stands on a cell, or 0 for nobody. Cells count from 1, so 0, the value for no lifted
// hero, also gives 0.
int TeamBattleEmbattleMediator::slotAt(int cell) const {
  for (const auto& [slot, place] : _places)
    if (place == cell) return slot;
  return 0;
}

// Both slots are looked up before the map changes, or the second lookup could find the hero just
// moved. Say slot 1 is on cell 2 and slot 3 on cell 5: a tap on 2 lifts, then a tap on 5 puts slot
// 1 on 5 and slot 3 on 2. An empty target just receives the hero, and a second tap on the same
// cell puts him down again.
void TeamBattleEmbattleMediator::onClickCell(int cell) {
  const int from = std::exchange(_lifted, 0), moved = slotAt(from), met = slotAt(cell);
  if (from == 0 && met > 0) _lifted = cell;
  if (moved > 0) _places[moved] = cell;
  if (moved > 0 && met > 0) _places[met] = from;
  get<Audio>().play(_lifted > 0 ? "Se_Click_Pickup" : "Se_Click_Common_Selected");
  refresh();
}

void TeamBattleEmbattleMediator::refresh() {
  for (int cell = 1; cell <= 6; ++cell) {
    Node& spot = child("cell" + std::to_string(cell));
    Node& figure = spot.child("figure");
    figure.removeChildren();
    spot.child("light").setVisible(cell == _lifted);
    if (const int slot = slotAt(cell); slot > 0) {
      const std::string hero = get<TeamBattleSystem>().getTeamBattle().getPlayerByIndex(slot).heroId;
      figure.make<Figure>(hero, 0.8f).setTouchable(false);
    }
  }
}

}  // namespace qel
