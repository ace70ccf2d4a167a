/*
 * Fills a popup about one seat. The armies come from the current game's map, while the fights come
 * ready in the card. Each army's row appears at once with name and health, and two server answers
 * add the rest later.
 */
#include "qel/gameplay/campwar/view/CampWarSeatMediator.h"

#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/common/TimeAgo.h"

namespace qel {

void CampWarSeatMediator::enterWithData(const CampWarSeatCard& data) {
  const CampWarGame& game = _system.getCurrentCampWarGame();
  const CampWarMapGrid& cell = game.getMapGrid(data.place);
  setText("title", game.getSeatName(data.place));
  // The guard is named only while no army sits on the seat.
  child("keeper").setVisible(cell.armies.empty());
  // On an empty seat of the player's camp the text doesn't ask him to beat the guard.
  setText("keeper", text(cell.campId == game.getMyCampId() ? "CampWar_Seat_Ours" : "CampWar_Seat_Kept",
                         Value::map({{"name", game.getDefenderName(data.place)}})));
  for (const CampWarMapGrid::Army& army : cell.armies) addArmy(army);
  child("fights_title").setVisible(!data.reports.empty());
  for (const CampWarReport& report : data.reports) addFight(report);
}

// Clones the "army" template into the list, then sends two requests. Their answers fill different
// children of the row, so they may come in either order.
void CampWarSeatMediator::addArmy(const CampWarMapGrid::Army& army) {
  Node& row = child("armies").add(view().child("army").clone());
  row.child<Label>("name").setText(army.nickname);
  // `hp` is a share and the bar takes percent: 0.25 becomes 25.
  row.child<Bar>("health").setPercent(static_cast<float>(100 * army.hp));
  // `row` is captured by reference, so the cloned node must stay in "armies" until the answers are
  // in.
  _system.requestGetGBRankPlayerInfo(
      army.rid, bind([this, &row](const protocol::campwar::RankedPlayer& person) {
        get<IconFactory>().showPlayer(row.child("head"), person.headImg);
        row.child<Label>("honour").setText(
            text("CampWar_Seat_Honour", Value::map({{"level", person.level}, {"num", person.honour}})));
      }));
  _system.requestGetGBTeamInfo(army.team, bind([&row](const std::vector<ArenaReport::Hero>& heroes) {
                                 constexpr float kHead = 46;
                                 for (const ArenaReport::Hero& hero : heroes)
                                   row.child("heroes").add(makePortrait(hero.id, kHead));
                               }));
  // The tap comes after this method has returned, so the handler keeps its own copy of the id
  // instead of a reference to `army`.
  onTap(row, [this, rid = army.rid] { dispatch(EVT_SHOW_PLAYER_INFO, {.rid = rid, .showType = {}, .extraData = {}}); });
}

// Adds a row with the outcome, the age of the fight and a button that plays it by its report id.
void CampWarSeatMediator::addFight(const CampWarReport& report) {
  const ArenaReport& fight = report.fight;
  Node& row = child("fights").add(view().child("fight").clone());
  row.child<Label>("text").setText(_system.outcomeOf(report));
  row.child<Label>("when").setText(timeAgo(world(), fight.time));
  onTap(row.child("btn_watch"), [this, id = fight.reportId] { _system.watch(id); });
}

}  // namespace qel
