/*
 * Lets the player arrange one wave of a team by tap or drag and save it. `_formation` holds the
 * arrangement on screen and `_saved` the one in use; their difference decides what the save button
 * offers and whether leaving sends anything. Touches from the list, the field and the bench meet
 * in onTouchHero(), which changes `_formation` through toggle() or drop(), after which showTeam()
 * and showRoster() redraw. Saving merges the wave into the whole team with wholeTeam().
 */
#include "qel/gameplay/team/view/SpStageTeamMediator.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/TableView.h"
#include "qel/base/Events.h"
#include "qel/battle/view/BattleGroundCell.h"
#include "qel/battle/view/GroundMapper.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/HeroTouch.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {
namespace {

// Height of the near row above the lower edge of the ground. All sizes are in design pixels.
constexpr float kNearRowY = 186;
// Height of the signs above the far row.
constexpr float kSignsY = 178;
// The scale of a hero on the field.
constexpr float kFigureScale = 0.74f;
// A hero goes to the nearest spot when dropped at most this far from it.
constexpr float kDropDistance = 78;
// The area that takes touches of a hero on the field.
constexpr Size kTouchArea{84, 128};
// Drawing order: nearer rows cover the others, and the signs that explain the rows cover all heroes.
constexpr int kRowZ = 10, kSignZ = 13;
// Up to so many heroes there is room for a hint beside the list.
constexpr std::size_t kFewHeroes = 6;

}  // namespace

void SpStageTeamMediator::setupView(const EditTeam& data) {
  _data = data;
  // Comes first: createField() and createBench() read the number of spots from
  // `_formation.room()`.
  _saved = _formation = savedFormation();
  _isUnfit = !fitsLayout();
  createField();
  createBench();
  onTap("btn_auto", &SpStageTeamMediator::onClickAuto);
  onTap("btn_save", &SpStageTeamMediator::onClickSave);
  setClickEnv("embattle.embattleBtn", "btn_auto");
  setClickEnv("embattle.saveBtn", "btn_save");
  if (data.battleCallback) setText("btn_save", text("Stage_Fight"));
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refreshView(); });
  showRoster();
  showTeam();
}

Team SpStageTeamMediator::wholeTeam() const {
  Team team = TeamRules(world()).inUse(_data.teamType);
  std::vector<Team::Places> waves = team.getWaves();
  // The saved team may have fewer waves than the number of the edited one. With one wave saved and
  // wave 3 edited, the list grows to three, the second stays empty and index 2 is filled.
  waves.resize(std::max(waves.size(), static_cast<std::size_t>(_data.wave)));
  const Team edited = _formation.team();
  waves[static_cast<std::size_t>(_data.wave) - 1] = edited.getWaves().empty() ? Team::Places() : edited.getWaves()[0];
  team.setWaves(std::move(waves));
  team.setSupport(edited.getSupport());
  return team;
}

Team SpStageTeamMediator::otherWaves() const {
  Team team = TeamRules(world()).inUse(_data.teamType);
  std::vector<Team::Places> waves = team.getWaves();
  if (waves.size() >= static_cast<std::size_t>(_data.wave)) waves[static_cast<std::size_t>(_data.wave) - 1].clear();
  team.setWaves(std::move(waves));
  // The bench belongs to the edited formation, so its heroes must not count as taken.
  team.setSupport({});
  return team;
}

// The edited wave is empty in otherWaves(), so its own number never comes back from here.
int SpStageTeamMediator::otherWaveOf(const std::string& heroId) const {
  const Team otherTeam = otherWaves();
  for (int wave = 1; wave <= otherTeam.getWaveCount(); ++wave)
    for (const auto& [place, hero] : otherTeam.getWaves()[static_cast<std::size_t>(wave) - 1])
      if (hero == heroId) return wave;
  return 0;
}

Formation SpStageTeamMediator::savedFormation() const {
  const TeamRules rules(world());
  const BattleMatrixRow& layout = rules.layout(_data.teamType);
  const std::size_t wave = static_cast<std::size_t>(_data.wave) - 1;
  const Formation::Room room{
      .cells = layout.battleField, .members = layout.room(_data.wave), .bench = rules.benchSize(_data.teamType)};
  Team team = rules.inUse(_data.teamType);
  Team::Places places = wave < team.getWaves().size() ? team.getWaves()[wave] : Team::Places();
  // When not all heroes fit, the editor shows those who would fight.
  if (std::ssize(places) > room.members) places = rules.forFight(_data.teamType).getWaves()[wave];
  // Formation reads only the first wave, so the edited one is put there whatever its number.
  team.setWaves({std::move(places)});
  return Formation(team, room);
}

bool SpStageTeamMediator::fitsLayout() const {
  return TeamRules(world()).allows(world().get<TeamBook>().activeTeam(_data.teamType), _data.teamType);
}

void SpStageTeamMediator::refreshView() {
  const Formation now = savedFormation();
  _isUnfit = !fitsLayout();
  // Takes over the new team only when the player has changed nothing. Otherwise the edits stay and
  // are compared with the new `_saved` from now on. This has to run before `_saved` is
  // overwritten, or edits could no longer be told from the old team.
  if (!(now == _saved) && _formation == _saved) _formation = now;
  _saved = now;
  // Nothing is rebuilt while the player drags a hero.
  if (!_dragged.empty()) return;
  showRoster();
  showTeam();
}

// --- showing the field, the bench, the list of heroes and the team

void SpStageTeamMediator::createField() {
  Node& ground = child("ground");
  const int cells = _formation.room().cells;
  const GroundMapper mapper(cells);
  // Three cells make a rank, and cells 1 to 3 are the front. With 6 cells there are two ranks,
  // front and back; with 9, cells 4 to 6 become the middle.
  const int ranks = cells / 3;
  // Half way between the first and the last cell; subtracting it centres the field on the ground.
  const float middle = (mapper.cell(kBattleSideA, 1).x + mapper.cell(kBattleSideA, cells).x) / 2;
  for (int cell = 1; cell <= cells; ++cell) {
    const Vec2 at = mapper.cell(kBattleSideA, cell);
    Node& spot = ground.make<BattleGroundCell>(true, cell);
    spot.setPosition(ground.size().width / 2 + at.x - middle, kNearRowY + at.y);
    // Cells are added in order and before the bench, so cell n is at index n - 1. showFigure() and
    // the signs below rely on that.
    _spots.push_back({cell, &spot});
  }
  std::vector<Node*> signs;
  for (int rank = 1; rank <= ranks; ++rank) {
    const std::string role = rank == 1 ? "Team_Front" : rank == ranks ? "Team_Back" : "Team_Middle";
    Node& sign = ground.add(child("rank").clone(), kSignZ);
    sign.setVisible(true);
    sign.child<Label>("name").setText(text(role));
    sign.child<Label>("does").setText(text(role + "_Does"));
    signs.push_back(&sign);
  }
  // The layout has to run first; afterwards it leaves nodes where code puts them.
  qel::adjustLayout(view());
  for (std::size_t rank = 0; rank < signs.size(); ++rank) {
    const Vec2 far = _spots[rank * 3].node->position();
    signs[rank]->setPosition(far.x, far.y + kSignsY);
  }
}

void SpStageTeamMediator::createBench() {
  child("panel.bench").setVisible(_formation.room().bench > 0);
  // With a bench there is no room for this text.
  child("panel.cards").setVisible(_formation.room().bench == 0);
  for (int place = 1; place <= _formation.room().bench; ++place) {
    Cell& cell = child("panel.bench.places").make<Cell>(52.0f);
    keep(cell.touched().connect([this, place](Node& node, const Touch& touch) {
      // The hero is looked up at each touch, as the place may have changed hands. A free place has
      // nothing to pick up, but its touches still pass while a drag is under way, so that the drag
      // can go on or end.
      if (const std::string hero = _formation.at(-place); !hero.empty() || !_dragged.empty())
        onTouchHero(hero, node, touch, false);
    }));
    _spots.push_back({-place, &cell});
  }
}

void SpStageTeamMediator::showRoster() {
  _heroes.clear();
  const HeroList& list = world().get<HeroList>();
  const Team otherTeam = otherWaves();
  for (const auto& [id, hero] : list.getHeros()) _heroes.push_back(id);
  // Pairs compare their first parts first: a free hero with combat 500 is (true, 500) and comes
  // before one of another wave with (false, 900). Equal pairs keep the order of the hero list.
  std::ranges::stable_sort(_heroes, std::ranges::greater(), [&](const std::string& id) {
    return std::pair(!otherTeam.isInTeam(id), list.getHeroById(id)->getCombat());
  });
  child("hint").setVisible(_heroes.size() <= kFewHeroes);
  view().child<TableView>("heroes").show(
      _heroes.size(),
      [this](Node& cell, int row) {
        const std::string& id = _heroes[static_cast<std::size_t>(row - 1)];
        const Hero& hero = *world().get<HeroList>().getHeroById(id);
        get<IconFactory>().show(
            cell.child<Cell>("icon"),
            HeroIcon{id, get<HeroSystem>().getHeroName(id).colorIndex, hero.getLevel(), hero.getStar()},
            {.tips = false});
        const bool member = _formation.spotOf(id) != 0;
        const int elsewhere = otherWaveOf(id);
        cell.child("mark").setVisible(member);
        cell.child("elsewhere").setVisible(elsewhere > 0);
        cell.child<Label>("elsewhere.fight").setText(std::to_string(elsewhere));
        // Heroes in the edited team and in other waves are both faded; only those of other waves,
        // who can't be picked, also turn grey.
        cell.child("icon").setGray(elsewhere > 0).setOpacity(member || elsewhere ? 150 : 255);
        cell.setName("hero_" + id);
        // The handler keeps its own copy of the id, because showRoster() clears `_heroes` and a
        // reference would dangle.
        keep(
            cell.touched().connect([this, id](Node& node, const Touch& touch) { onTouchHero(id, node, touch, true); }));
      },
      true);
}

void SpStageTeamMediator::showTeam() {
  for (const Spot& spot : _spots) {
    const std::string& hero = _formation.at(spot.number);
    if (spot.number > 0) {
      showFigure(spot.number, hero);
      continue;
    }
    auto& cell = spot.node->as<Cell>();
    if (hero.empty())
      get<IconFactory>().clear(cell);
    else
      get<IconFactory>().show(cell, HeroIcon{hero, get<HeroSystem>().getHeroName(hero).colorIndex}, {.tips = false});
  }
  showSpots();
  const Formation::Room& room = _formation.room();
  setText("panel.combat", GameStyle::amountText(static_cast<std::int64_t>(
                              CombatSystem(world()).combatWithBench(_formation.team(), _data.environment))));
  setText("panel.members", text("Team_Members", Value::map({{"num", _formation.members()}, {"most", room.members}})));
  // An empty team can't be saved, so it gets no warning.
  child("weak").setVisible(TeamRules::defends(_data.teamType) && _formation.members() > 0 &&
                           TeamRules(world()).isTooWeak(wholeTeam(), _data.teamType));
  // With a fight to begin, the button keeps the label from setupView() and isn't greyed out when
  // nothing has changed, so the rest is skipped.
  if (_data.battleCallback) return;
  // Tells a running tutorial whether the team is saved, so that it doesn't wait for a tap on the button.
  if (StoryContext* running = get<StoryDirector>().getGuideAgent().getCurrentScriptCtx())
    running->getUserData().set("isTeamSaved", isSaved());
  setText("btn_save", text(isSaved() ? "Team_AllSaved" : "Team_Save"));
  auto& save = view().child<Button>("btn_save");
  save.setStyle(isSaved() ? Button::Style::Quiet : Button::Style::Main);
  save.setGray(isSaved());
  // When there is nothing to save but a hero could still join, the button that fills the team is the main one.
  const bool missing = isSaved() && get<DevelopSystem>().isCanEmbattle(_data.teamType);
  view().child<Button>("btn_auto").setStyle(missing ? Button::Style::Main : Button::Style::Quiet);
}

/// When the field is full, only heroes on the field can move to its free cells. These are faded until the player drags
/// a hero.
void SpStageTeamMediator::showSpots() {
  const bool full = _dragged.empty() && _formation.members() >= _formation.room().members;
  for (const Spot& spot : _spots)
    if (spot.number > 0) spot.node->setOpacity(full && _formation.at(spot.number).empty() ? 70 : 255);
}

void SpStageTeamMediator::showFigure(int cell, const std::string& heroId) {
  Node*& body = _figures[cell];
  // The name holds the hero's id, so a figure whose hero stays is kept and only changed cells are
  // rebuilt.
  if (body && body->name() == "member_" + heroId) return;
  if (body) body->remove();
  body = nullptr;
  if (heroId.empty()) return;
  const Spot& spot = _spots[static_cast<std::size_t>(cell - 1)];
  // The nearer cells of a rank are drawn over the others: cells 1, 4 and 7 get 10, cells 3, 6 and
  // 9 get 12, still under the signs at 13.
  Node& touch = child("ground").add(std::make_unique<Node>(), kRowZ + (cell - 1) % 3);
  touch.setName("member_" + heroId).setAnchor({0.5f, 0}).setSize(kTouchArea).setPosition(spot.node->position());
  auto& figure = touch.make<Figure>(heroId, kFigureScale);
  figure.setPosition(kTouchArea.width / 2, 0);
  keep(touch.touched().connect(
      [this, heroId](Node& node, const Touch& touched) { onTouchHero(heroId, node, touched, false); }));
  body = &touch;
}

// --- moving heroes about

void SpStageTeamMediator::onTouchHero(const std::string& heroId, Node& node, const Touch& touch, bool fromRoster) {
  const HeroTouch meant = heroTouch(node, touch, _carrier, fromRoster);
  // Only tapping or picking up is refused for a hero of another wave. Drop and Cancel go through,
  // since a drag that has begun has to end.
  const bool wantsHero = meant == HeroTouch::Tap || meant == HeroTouch::Carry;
  if (const int wave = wantsHero ? otherWaveOf(heroId) : 0) {
    if (meant == HeroTouch::Tap) showTip(text("Team_Elsewhere", Value::map({{"num", wave}})));
    return;
  }
  switch (meant) {
    case HeroTouch::None:
      break;
    case HeroTouch::Tap:
      return toggle(heroId);
    case HeroTouch::Carry:
      _carrier = touch.id;
      // A drag under way keeps its hero, whichever hero the touched node stands for.
      return drag(_dragged.empty() ? heroId : std::string(_dragged), touch.at);
    case HeroTouch::Drop:
      return drop(touch.at);
    case HeroTouch::Cancel:
      return endDrag();
  }
}

void SpStageTeamMediator::drag(const std::string& heroId, Vec2 at) {
  // Only the first call of a drag picks the hero up and makes the figure that follows the finger;
  // later calls just move it.
  if (_dragged.empty()) {
    _dragged = heroId;
    get<Audio>().play("Se_Click_Pickup");
    if (const int from = _formation.spotOf(heroId); from > 0 && _figures[from]) _figures[from]->setOpacity(70);
    _draggedFigure = &view().add(std::make_unique<Figure>(heroId, kFigureScale * 1.1f), 500);
    _draggedFigure->setTouchable(false);
    for (const Spot& spot : _spots)
      if (spot.number > 0) static_cast<BattleGroundCell&>(*spot.node).setShownFree(true);
    // Now that `_dragged` is set, this lifts the fading of the free cells.
    showSpots();
  }
  // The figure hangs 60 below the finger, in line with spotAt(), which measures to a point above a
  // field cell.
  _draggedFigure->setPosition(view().fromWorld(at) - Vec2{0, 60});
  const int over = spotAt(at);
  for (const Spot& spot : _spots) {
    if (spot.number < 0) continue;
    static_cast<BattleGroundCell&>(*spot.node)
        .setStatus(spot.number == over ? BattleGroundCell::Status::Highlight : BattleGroundCell::Status::Normal);
  }
}

int SpStageTeamMediator::spotAt(Vec2 at) const {
  int nearest = 0;
  // The limit is also the starting value, so a spot counts only when it is nearer than that. With
  // spots 90, 60 and 40 away, 90 is passed over, 60 is taken and 40 replaces it; if none is near
  // enough, 0 remains.
  float distance = kDropDistance;
  for (const Spot& spot : _spots) {
    // The player holds a hero by its middle, which is above the spot.
    const Vec2 place = spot.node->worldBounds().center() + Vec2{0, spot.number > 0 ? 50.0f : 0.0f};
    const float toSpot = (at - place).length();
    if (toSpot < distance) {
      distance = toSpot;
      nearest = spot.number;
    }
  }
  return nearest;
}

void SpStageTeamMediator::drop(Vec2 at) {
  const std::string hero = _dragged;
  // Needed before put() or leave(), because endDrag() finds the faded figure by the hero's old
  // spot. It also clears `_dragged`, hence the copy above.
  endDrag();
  const int spot = spotAt(at);
  if (spot == 0) {
    // A hero dropped beside the field leaves the team.
    _formation.leave(hero);
  } else if (!_formation.put(hero, spot)) {
    return showTip(text("Team_Full", Value::map({{"num", _formation.room().members}})));
  }
  get<Audio>().play("Se_Click_Putdown");
  showTeam();
  showRoster();
}

void SpStageTeamMediator::endDrag() {
  if (_dragged.empty()) return;
  // Has to come before `_dragged` is cleared, which names the hero.
  if (const int from = _formation.spotOf(_dragged); from > 0 && _figures[from]) _figures[from]->setOpacity(255);
  _dragged.clear();
  _carrier.reset();
  _draggedFigure->remove();
  _draggedFigure = nullptr;
  for (const Spot& spot : _spots) {
    if (spot.number < 0) continue;
    auto& cell = static_cast<BattleGroundCell&>(*spot.node);
    cell.setShownFree(false);
    cell.setStatus(BattleGroundCell::Status::Normal);
  }
  showSpots();
}

void SpStageTeamMediator::toggle(const std::string& heroId) {
  const Hero* hero = world().get<HeroList>().getHeroById(heroId);
  if (!hero) return;
  if (_formation.spotOf(heroId) != 0) {
    _formation.leave(heroId);
  } else if (!_formation.join(heroId, hero->getType() == HeroType::kTank)) {
    return showTip(text("Team_Full", Value::map({{"num", _formation.room().members}})));
  }
  get<Audio>().play("Se_Click_Putdown");
  showTeam();
  showRoster();
}

void SpStageTeamMediator::onClickAuto() {
  // Another finger may still drag a hero.
  client().stage().cancelTouches();
  const Formation::Room& room = _formation.room();
  // A layout of one wave with the limits of the edited one, so that the heroes come back in the
  // first wave, where Formation looks for them. The result stays unsaved until the player saves or
  // leaves.
  BattleMatrixRow layout;
  layout.battleField = room.cells;
  layout.martrix = {room.members};
  _formation = Formation(TeamRules(world()).strongest(layout, room.bench, otherWaves()), room);
  showTeam();
  showRoster();
}

// --- saving

void SpStageTeamMediator::onRemove() {
  // Asks cheakTeamChange() rather than isSaved(): a team that merely breaks the rules of its
  // layout isn't sent unless the player has changed it.
  if (cheakTeamChange()) autoSaveTeam();
}

void SpStageTeamMediator::autoSaveTeam() {
  // Returns with `_saved` untouched, so an emptied team still counts as changed.
  if (_formation.members() == 0) return;
  // Counts as saved from now on, so that it isn't sent again.
  _saved = _formation;
  _isUnfit = false;
  // Sends the other waves along with the edited one, and leaves the callback empty as nothing here
  // waits for the answer.
  get<DevelopSystem>().requestEmbattle(_data.teamType, wholeTeam(), {}, true);
}

void SpStageTeamMediator::onClickSave() {
  if (_formation.members() == 0) return showTip(text("Team_Empty"));
  // Runs at once for a saved team, else after the request. By then refreshView() must have read
  // the accepted team, as that is what makes isSaved() true here.
  const auto goOn = [this] {
    // When the server has refused the team, there is no fight.
    if (!isSaved()) return;
    if (_data.battleCallback) return _data.battleCallback();
    showTip(text("Team_Saved"));
    showTeam();
    if (_data.saved) _data.saved();
  };
  // Nothing to send; with `battleCallback` the fight begins right away.
  if (isSaved()) return goOn();
  get<DevelopSystem>().requestEmbattle(_data.teamType, wholeTeam(), bind(goOn));
}

}  // namespace qel
