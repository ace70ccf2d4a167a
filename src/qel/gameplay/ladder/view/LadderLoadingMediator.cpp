/*
 * Shows the map and both teams for four seconds, then switches to the view where the player
 * arranges his heroes. Both teams go through the same showTeam() and differ only in the side from
 * which the heads tilt.
 */
#include "qel/gameplay/ladder/view/LadderLoadingMediator.h"

#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

void LadderLoadingMediator::enterWithData() {
  // Seconds until the player arranges his team.
  constexpr float kShownFor = 4;
  begin();
  const LadderMatchSystem::Map map = _system.getMapInfo();
  view().child<Backdrop>("backgroundBG").replaceBy(map.path);
  setText("main.battlemap.Text_mapname", map.name);
  setText("main.battlemap.Text_city", map.city + ", " + map.time);
  setText("main.my_name.name", world().get<Player>().getNickName());
  setText("main.player_name.name", rival().nickname);
  showTeam(child("main.myTeam"), ownPicks(), -1);
  showTeam(child("main.otherTeam"), rivalPicks(), 1);
  // Without own picks no timer starts, and the view stays.
  if (!ownPicks().empty())
    after(kShownFor, [this] {
      if (!isOver()) switchView(kLadderEmbattleView);
    });
}

void LadderLoadingMediator::showTeam(Node& row, const std::vector<std::string>& heroes, float from) {
  // Seconds from one hero to the next.
  constexpr float kEach = 0.16f;
  float wait = 0.3f;
  for (const std::string& hero : heroes) {
    Node& cell = row.add(child("cell").clone());
    showHead(cell.child("head"), hero);
    Node& head = cell.child("head");
    head.setOpacity(0).setRotation(from * 12);
    // The wait grows with each hero: the first appears after 0.46 seconds, the second after 0.62.
    // Each head turns upright from 12 degrees to its side.
    head.run(sequence({delay(wait += kEach), together({fadeIn(0.2f), rotateTo(0.4f, 0).eased(Ease::outBack)})}));
  }
}

}  // namespace qel
