/*
 * Lets the player arrange an army's heroes and keeps the changes here until they are saved.
 * `_formation` is what the screen shows and `_saved` is what was last read or sent; a difference
 * between them means unsaved changes. Taps go to toggle() and drags to carry(), then drop() or
 * putDown(), and mayMove() decides first whether the hero may be moved. When the game changes, the
 * screen is redrawn, but the formation is read again only if it has no unsaved changes.
 */
#include "qel/gameplay/campwar/view/CampWarTeamMediator.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/campwar/view/CampWarStartOffArmyList.h"
#include "qel/gameplay/campwar/view/CampWarTeamMatrixWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/HeroTouch.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// The scale of the figure that the player drags.
constexpr float kCarried = 0.95f;
// The size of a hero's portrait, in pixels.
constexpr float kPortrait = 66;

}  // namespace

void CampWarTeamMediator::enterWithData(const CampWarTeam& data) {
  onTap("btn_back", [this] { onBack(); });
  onTap("strength.btn_mend", [this] {
    // Saves first, so that heroes who have just been placed are healed, too.
    save();
    _system.requestHpCure(_team);
  });
  onTap("bench.auto_btn", [this] {
    if (!isHome()) return tellWhyArmyIsFixed();
    // The server places all heroes anew, so changes are not saved.
    _saved = _formation;
    // Since both formations are equal now, the next change of the game is read into them, and
    // leaving the screen before that sends nothing.
    _system.requestAutoGBTeamup();
  });
  _armies = &bindWidget<CampWarStartOffArmyList>("mine", {.handler = [this](int team) { chooseTeam(team); }});
  _matrix = &bindWidget<CampWarTeamMatrixWidget>("matrix");
  keep(child("matrix.area_rect").touched().connect([this](Node& node, const Touch& touch) {
    onTouchField(node, touch);
  }));
  if (const int camp = _game.getMyCamp())
    view().child<Sprite>("matrix.box").setPicture(Pictures::icon("seatBox" + std::to_string(camp), 250));
  // A number without an army leads to army 1. This must be settled before read(), which loads the
  // army in `_team`.
  _team = _game.getTeamByIndex(data.team) ? data.team : 1;
  read();
  mapEvent(EVT_CAMPWAR_CHANGED, [this](const None&) {
    // Nothing is refreshed while the player drags a hero.
    if (!_carried.empty()) return;
    // With a new season, an army that the last one's inventions have brought is gone.
    if (!army()) _team = 1, _formation = _saved;
    // If the army is gone, the line above has made both formations equal, so army 1 is read here.
    // Otherwise unsaved changes survive the event.
    if (_formation == _saved) read();
    refresh();
  });
  // The cards show how long an army still recovers, and that time runs on without any event.
  every(1, [this] { _armies->refresh(_game, _team); });
  refresh();
  setClickEnv("campwar_team.auto_btn", "bench.auto_btn");
  setClickEnv("campwar_team.back_btn", "btn_back");
  notifyWaiting("enter_campwar_team_view");
}

void CampWarTeamMediator::chooseTeam(int team) {
  if (team == _team) return;
  // Another finger may still drag a hero of the team before.
  client().stage().cancelTouches();
  // Must come before `_team` changes, because save() sends the formation under that number, and
  // before read(), which overwrites the formation.
  save();
  _team = team;
  get<Audio>().play("Se_Click_Common_Tab");
  read();
  refresh();
}

// --- the formation

void CampWarTeamMediator::read() {
  // Stays empty if there is no such army, and then both formations are empty, too.
  Team team;
  if (const CampWarArmy* one = army()) team.sync(Value::map({{"waves", Value::list({writeFields(one->heroes)})}}));
  // The player's tech determines the matrix, which limits how many heroes may be placed; the
  // number of cells is 6 in any case.
  const BattleMatrixRow& layout = world().config().row<BattleMatrixRow>(_game.getPlayerTech().getMatrixId());
  _saved = _formation = Formation(team, {.cells = 6, .members = layout.room()});
}

void CampWarTeamMediator::save() {
  if (_formation == _saved || !isHome()) return;
  // An empty army is not sent. `_saved` keeps the last formation, so the change still counts as
  // unsaved.
  if (_formation.members() == 0) return showTip(text("CampWar_Team_Empty"));
  // Set without waiting for the answer, so that another save(), such as the one in onRemove(),
  // doesn't send the same formation twice.
  _saved = _formation;
  _system.requestSaveGbTeams(_team, _formation.team().getWaves().front());
}

// --- what the screen shows

CampWarArmy CampWarTeamMediator::placed() const {
  CampWarArmy army;
  for (int position = 1; position <= _formation.room().cells; ++position)
    if (const std::string hero = _formation.at(position); !hero.empty()) {
      // The keys are the positions as text, "1" to "6"; positions without a hero get no entry.
      army.heroes[std::to_string(position)] = hero;
      army.hp[hero] = _game.getHealth(hero);
    }
  return army;
}

void CampWarTeamMediator::refresh() {
  _armies->refresh(_game, _team);
  _matrix->refreshView(_formation, _game);
  showStrength();
  showBench();
}

void CampWarTeamMediator::showStrength() {
  setText("strength.combat", GameStyle::amountText(static_cast<std::int64_t>(
                                 CombatSystem(world()).combatOf(_formation.team(), GameEnvType::kCampWar))));
  const CampWarArmy placed = this->placed();
  view().child<Bar>("strength.health").setPercent(static_cast<float>(100 * placed.health()));
  // Counts the heroes as they are placed now, saved or not. An army on its way counts as 0, which
  // hides the button.
  const std::int64_t wounds = army() && !army()->onTheWay() ? placed.wounds() : 0;
  child("strength.btn_mend").setVisible(wounds > 0);
  // The price is the wounds times the oil for each: 40 wounds at 3 oil would show 120.
  setText("strength.btn_mend.price",
          std::to_string(wounds * world().config().constant("GB_Rules")["CureOil"].integer()));
}

void CampWarTeamMediator::showBench() {
  const HeroList& list = world().get<HeroList>();
  _bench.clear();
  for (const auto& [id, hero] : list.getHeros()) _bench.push_back(id);
  std::ranges::stable_sort(_bench, [&](const std::string& a, const std::string& b) {
    return list.getHeroById(a)->getCombat() > list.getHeroById(b)->getCombat();
  });
  // Keeps the order by combat within both groups. If a, b and c have 900, 700 and 500 and only c
  // is placed, the sort gives a, b, c and this gives c, a, b.
  std::stable_partition(_bench.begin(), _bench.end(),
                        [this](const std::string& hero) { return _formation.spotOf(hero) != 0; });
  view()
      .child<TableView>("bench.heroes")
      .show(
          _bench.size(),
          [this](Node& cell, int row) {
            // The table counts its rows from 1, the vector from 0.
            const std::string& hero = _bench[static_cast<std::size_t>(row - 1)];
            const CampWarArmy* other = _game.getTeamOf(hero);
            // The formation on the screen goes before the game's data: a hero just taken out of
            // this army gets 0 and no tag, although the game still lists him in it until the
            // change is saved.
            const int team = _formation.spotOf(hero) ? _team : other && other->number != _team ? other->number : 0;
            cell.setName("hero_" + hero);
            Node& head = cell.child("slot.head");
            head.removeChildren();
            head.add(makePortrait(hero, kPortrait)).setPosition(head.size().width / 2, head.size().height / 2);
            cell.child<Bar>("health").setPercent(static_cast<float>(100 * _game.getHealth(hero)));
            cell.child("tag").setVisible(team > 0);
            cell.child<Label>("tag.number").setText(std::to_string(team));
            // The cell keeps the connection, because refreshes replace the cells.
            cell.keep(cell.touched().connect(
                bind([this, hero](Node& node, const Touch& touch) { onTouchHero(hero, node, touch, true); })));
          },
          true);
  view().child<Button>("bench.auto_btn").setGray(!isHome());
}

// --- moving heroes about

void CampWarTeamMediator::tellWhyArmyIsFixed() {
  if (!army()) return;
  // An army on a seat can always be called home, so only its text says so.
  showTip(text(army()->state == CampWarTeamState::kRecovers ? "CampWar_Team_Ironed"
               : army()->onTheWay()                         ? "CampWar_Team_Marches"
                                                            : "CampWar_Team_Away"));
}

bool CampWarTeamMediator::mayMove(const std::string& hero) {
  if (!isHome()) return tellWhyArmyIsFixed(), false;
  const CampWarArmy* other = _game.getTeamOf(hero);
  // Heroes without an army are free, and those of the chosen army may change places. Heroes of
  // other armies must be taken out there first.
  if (!other || other->number == _team) return true;
  showTip(text("CampWar_Team_Busy",
               Value::map({{"name", get<HeroSystem>().getHeroName(hero).name}, {"num", other->number}})));
  return false;
}

void CampWarTeamMediator::toggle(const std::string& hero) {
  if (!mayMove(hero)) return;
  // A placed hero leaves and any other joins. join() is told whether the hero is a tank, and if it
  // fails, the formation is not redrawn.
  if (_formation.spotOf(hero))
    _formation.leave(hero);
  else if (!_formation.join(hero, world().get<HeroList>().getHeroById(hero)->getType() == HeroType::kTank))
    return showTip(text("CampWar_Team_Full"));
  get<Audio>().play("Se_Click_Putdown");
  refresh();
}

void CampWarTeamMediator::onTouchField(Node& node, const Touch& touch) {
  // While a hero is carried, touches of the field are about him, whatever figure they hit.
  if (!_carried.empty()) return onTouchHero(_carried, node, touch, false);
  // The start of the touch decides, so a finger that slides across other figures still means the
  // first hero.
  if (const int position = _matrix->checkSelectFighter(touch.start))
    onTouchHero(_formation.at(position), node, touch, false);
}

void CampWarTeamMediator::onTouchHero(const std::string& hero, Node& node, const Touch& touch, bool fromBench) {
  // Each new touch may ask again whether its hero can be moved.
  if (touch.phase == Touch::Phase::Began) _stays = false;
  switch (heroTouch(node, touch, _carrier, fromBench)) {
    case HeroTouch::None:
      break;
    case HeroTouch::Tap:
      return toggle(hero);
    case HeroTouch::Carry:
      // Asked only when a drag starts. The refusal is remembered in `_stays`, else the tip would
      // appear anew with each movement of the finger.
      if (_carried.empty() && !_stays) _stays = !mayMove(hero);
      if (_stays) break;
      _carrier = touch.id;
      return carry(_carried.empty() ? hero : std::string(_carried), touch.at);
    case HeroTouch::Drop:
      return drop(touch.at);
    case HeroTouch::Cancel:
      return putDown();
  }
}

void CampWarTeamMediator::carry(const std::string& hero, Vec2 at) {
  // Only the first call of a drag picks the hero up and creates the figure; later calls just move
  // it.
  if (_carried.empty()) {
    _carried = hero;
    get<Audio>().play("Se_Click_Pickup");
    _matrix->setCarried(hero);
    _figure = &view().add(std::make_unique<Figure>(hero, kCarried), 500);
    _figure->setTouchable(false);
  }
  // The figure is drawn 60 pixels away from the finger, but the rug below is sought at the finger
  // itself.
  _figure->setPosition(view().fromWorld(at) - Vec2{0, 60});
  const int over = _matrix->checkCollisionInFields(at);
  // Rugs with heroes stay lit, and so does the one under the finger. If there is none, `over` is 0
  // and matches no position.
  for (int position = 1; position <= _formation.room().cells; ++position)
    _matrix->setFieldHighlight(position, position == over || !_formation.at(position).empty());
}

void CampWarTeamMediator::drop(Vec2 at) {
  // A copy, because putDown() clears `_carried`.
  const std::string hero = _carried;
  putDown();
  // On a rug the hero is placed there; outside the whole area he leaves the army; between the rugs
  // nothing changes.
  if (const int position = _matrix->checkCollisionInFields(at)) {
    if (!_formation.put(hero, position)) showTip(text("CampWar_Team_Full"));
  } else if (!_matrix->touchInArea(at)) {
    _formation.leave(hero);
  }
  get<Audio>().play("Se_Click_Putdown");
  refresh();
}

void CampWarTeamMediator::putDown() {
  // A touch can be cancelled without a hero being carried, and then `_figure` is null.
  if (_carried.empty()) return;
  _carried.clear();
  _carrier.reset();
  _matrix->setCarried("");
  _figure->remove();
  _figure = nullptr;
}

}  // namespace qel
