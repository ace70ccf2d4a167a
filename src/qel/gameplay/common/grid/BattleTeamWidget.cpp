#include "qel/gameplay/common/grid/BattleTeamWidget.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/ScrollArrows.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

constexpr int kPlaces = 6;
// The distance from one hero of the list to the next, in pixels.
constexpr float kListed = 88;
// A finger that has moved more pixels than this drags, and no longer taps.
constexpr float kDragStart = 10;
// A drag in the list that is less steep than this, as height by width, scrolls the list.
constexpr float kSteep = 0.577f;

}  // namespace

Bar::Kind healthKind(World& world, double share) {
  const Value& limits = world.config().constant("Myth_HeroHpShow");
  return share >= limits.at(1).number(0.6)   ? Bar::Kind::Health
         : share >= limits.at(0).number(0.2) ? Bar::Kind::Gold
                                             : Bar::Kind::Foe;
}

void showFace(World& world, Node& node, const BattleFace& face, bool withHp) {
  auto& cell = node.child<Cell>("hero_bg");
  cell.setQuality(std::clamp(face.quality / 10, 1, 6));
  Node& window = cell.child("face");
  window.removeChildren();
  window.add(makePortrait(face.hero, window.size().width))
      .setPosition(window.size().width / 2, window.size().height / 2);
  for (const auto& [corner, sign] : {std::pair{"kind", &face.kind}, std::pair{"sect", &face.sign}}) {
    auto& icon = cell.child<Sprite>(corner);
    icon.setVisible(!sign->empty());
    if (!sign->empty()) icon.setPicture(Pictures::icon(*sign, icon.size().width));
  }
  cell.child("Image_mark").setVisible(face.leads);
  cell.setGray(face.hp <= 0);
  Bar& health = node.child<Bar>("hpbar");
  health.setVisible(withHp && face.hp > 0);
  health.setPercent(static_cast<float>(100 * face.hp));
  health.setKind(healthKind(world, face.hp));
}

BattleTeamWidget::BattleTeamWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)), _listed(_data.heroes) {
  showMembers();
  showList();
  constexpr float kTurned = 6;
  bindWidget<ScrollArrows>("hero_list", {&view.child<TableView>("hero_list.list"), kTurned * kListed});
}

void BattleTeamWidget::setTeam(const Team& team) {
  _team = team;
  refresh();
}

void BattleTeamWidget::sortList() {
  _listed = _data.heroes;
  std::stable_partition(_listed.begin(), _listed.end(),
                        [this](const std::string& hero) { return _team.isInTeam(hero); });
  view().child<TableView>("hero_list.list").reload();
}

void BattleTeamWidget::showWave(int wave) {
  _wave = wave;
  refresh();
}

void BattleTeamWidget::refresh() {
  // The hero who is being dragged may have changed places.
  endDrag();
  showMembers();
  view().child<TableView>("hero_list.list").reload();
}

const Team::Places& BattleTeamWidget::places() const {
  static const Team::Places kNobody;
  return _wave <= _team.getWaveCount() ? _team.getWaves()[static_cast<std::size_t>(_wave) - 1] : kNobody;
}

Node& BattleTeamWidget::member(int place) const { return child("my_team.member" + std::to_string(place)); }

void BattleTeamWidget::showMembers() {
  for (int place = 1; place <= kPlaces; ++place) {
    Node& slot = member(place);
    slot.removeChildren();
    const auto found = places().find(place);
    const std::string hero = found == places().end() ? "" : found->second;
    Node& node = _data.showPlace ? _data.showPlace(slot, hero) : addCell(slot, hero);
    if (hero.empty()) continue;
    node.setName("hero_" + hero);
    keep(node.touched().connect(
        [this, hero, place](Node& touched, const Touch& touch) { onTouch(hero, place, touched, touch); }));
  }
}

Node& BattleTeamWidget::addCell(Node& place, const std::string& hero) {
  if (hero.empty()) {
    Node& empty = place.add(child("hero_list.empty").clone());
    empty.child("addIcon").setVisible(std::ranges::any_of(
        _data.heroes, [this](const auto& one) { return !_team.isInTeam(one) && _data.face(one).hp > 0; }));
    return empty;
  }
  Node& cell = place.add(child("hero_list.member").clone());
  showFace(world(), cell, _data.face(hero), _data.showHp);
  return cell;
}

void BattleTeamWidget::showEnemies(const std::map<int, BattleFace>& enemies) {
  for (int place = 1; place <= kPlaces; ++place) {
    Node& slot = child("enemy_team.member" + std::to_string(place));
    slot.removeChildren();
    const auto found = enemies.find(place);
    if (found == enemies.end()) {
      slot.add(child("hero_list.empty").clone()).child("addIcon").setVisible(false);
      continue;
    }
    Node& node = slot.add(child("hero_list.member").clone());
    showFace(world(), node, found->second, _data.showHp);
    node.child("hero_bg.face").setFlippedX(true);
  }
}

void BattleTeamWidget::slideIn() {
  constexpr float kAside = 45, kApart = 0.1f;
  for (const std::string team : {"my_team.member", "enemy_team.member"})
    for (int place = 1; place <= kPlaces; ++place)
      Movements::slideIn(child(team + std::to_string(place)), {-kAside, 0}, place <= kPlaces / 2 ? kApart : 2 * kApart);
  view().child<TableView>("hero_list.list").raiseRows();
}

void BattleTeamWidget::showList() {
  view().child<TableView>("hero_list.list").show(_listed.size(), [this](Node& cell, int row) {
    const std::string& hero = _listed[static_cast<std::size_t>(row) - 1];
    const BattleFace face = _data.face(hero);
    Node& head = cell.child("hero");
    showListed(cell, face);
    const bool onStage = _team.isInTeam(hero), folded = face.hp <= 0;
    cell.setName("listed_" + hero);
    head.child("hero_bg").setOpacity(onStage || folded ? 140 : 255);
    cell.child("stage").setVisible(onStage && !folded);
    cell.child("folded").setVisible(folded);
    if (onStage) head.child("hpbar").setVisible(false);
    keep(cell.touched().connect([this, hero](Node& touched, const Touch& touch) { onTouch(hero, 0, touched, touch); }));
  });
}

void BattleTeamWidget::showListed(Node& listed, const BattleFace& face) {
  showFace(world(), listed.child("hero"), face, _data.showHp);
  listed.child<Label>("level").setText(_data.showLevels ? std::to_string(face.level) : "");
  listed.child<Label>("stars").setText(_data.showLevels ? "\u2605" + std::to_string(face.star) : "");
}

// --- moving heroes about

/// `from` is the hero's place, or 0 in the list.
void BattleTeamWidget::onTouch(const std::string& hero, int from, Node& node, const Touch& touch) {
  // Until the finger that drags a hero is lifted, touches of others mean nothing.
  if (_dragged && touch.id != _finger) return;
  const Vec2 way = touch.at - touch.start;
  const bool moves = std::abs(way.x) > kDragStart || std::abs(way.y) > kDragStart;
  if (touch.phase == Touch::Phase::Moved) {
    if (!_dragged) {
      if (!moves || (from == 0 && std::abs(way.y) <= kSteep * std::abs(way.x))) return;
      if (from == 0 && (_team.isInTeam(hero) || _data.face(hero).hp <= 0)) return;
      node.cancelTap();
      if (node.stage()) node.stage()->claim(touch.id, node);
      _finger = touch.id;
      _toFeet = {};
      if (from > 0 && _data.showPlace) _toFeet = node.child("hero").toWorld({0, 0}) - touch.start;
      // The finger has touched the ground below the figure, so the figure's feet follow the finger.
      if (_toFeet.y > 0) _toFeet = {};
      if (from > 0) setHeroShown(node, false);
    }
    moveDragged(hero, touch.at + _toFeet);
    return preview(hero, from, node, touch.at + _toFeet);
  }
  if (touch.phase != Touch::Phase::Ended && touch.phase != Touch::Phase::Canceled) return;
  const bool ended = touch.phase == Touch::Phase::Ended;
  endPreview();
  // A hero without health can't join the team, whether he was tapped or dragged.
  if (from == 0 && _data.face(hero).hp <= 0) return showTip(text("MYTH_HERO_CANT_UP"));
  if (_dragged) {
    _dragged->remove();
    _dragged = nullptr;
    if (from > 0) setHeroShown(node, true);
    if (ended) drop(hero, from, touch.at);
  } else if (ended && !moves) {
    toggle(hero, from);
  } else if (ended && from == 0 && std::abs(way.y) > kSteep * std::abs(way.x)) {
    // Tells why the hero can't be dragged out of the list: he is in the team.
    showTip(text("Team_TEXT_11"));
  }
}

void BattleTeamWidget::moveDragged(const std::string& hero, Vec2 at) {
  if (!_dragged) {
    get<Audio>().play("Se_Click_Pickup");
    if (_data.makeDragged) {
      _dragged = &_data.makeDragged(hero);
    } else {
      _dragged = &view().add(child("hero_list.member").clone(), 500);
      // No layout rules, because only the finger moves this node.
      _dragged->setAnchor({0.5f, 0.5f}).setLayoutRules(nullptr);
      showFace(world(), *_dragged, _data.face(hero), _data.showHp);
    }
    _dragged->setTouchable(false);
  }
  _dragged->setPosition(view().fromWorld(at));
}

int BattleTeamWidget::placeAt(Vec2 at, int from) const {
  for (int place = 1; place <= kPlaces; ++place)
    if (place != from && member(place).worldBounds().contains(at)) return place;
  return 0;
}

/// Moves the hero whose place is at `at` to where he would go: to the place that gets free, or back into the list.
/// While the finger is between two places, the last preview stays.
void BattleTeamWidget::preview(const std::string& hero, int from, Node& node, Vec2 at) {
  const int over = placeAt(at, 0);
  if (over == 0 || over == _previewed) return;
  endPreview();
  _previewed = over;
  if (over == from) return;
  Node& there = *member(over).children().front();
  const auto other = places().find(over);
  if (from > 0) {
    const Vec2 own = node.position(), its = there.position(), way = member(over).position() - member(from).position();
    const auto swapDepths = [this, from, over] {
      const int depth = member(from).z();
      member(from).setZ(member(over).z());
      member(over).setZ(depth);
    };
    node.setPosition(own + way);
    there.setPosition(its - way);
    swapDepths();
    _undoPreview = [&node, &there, own, its, swapDepths] {
      node.setPosition(own);
      there.setPosition(its);
      swapDepths();
    };
  } else if (other == places().end() || !_data.face(other->second).leads) {
    constexpr float kLit = 50;
    there.setBrightness(kLit);
    if (other != places().end()) {
      setHeroShown(there, false);
      showListed(node, _data.face(other->second));
    }
    _undoPreview = [this, &there, &node, hero] {
      there.setBrightness(0);
      setHeroShown(there, true);
      showListed(node, _data.face(hero));
    };
  }
}

/// Fades a hero who is being dragged or would leave the team. Figures disappear altogether, so that their place looks
/// free.
void BattleTeamWidget::setHeroShown(Node& node, bool shown) {
  constexpr float kLeaving = 90;
  (_data.showPlace ? node.child("hero") : node).setOpacity(shown ? 255 : _data.showPlace ? 0 : kLeaving);
}

void BattleTeamWidget::endPreview() {
  _previewed = 0;
  if (const auto putBack = std::exchange(_undoPreview, {})) putBack();
}

void BattleTeamWidget::endDrag() {
  endPreview();
  if (_dragged) _dragged->remove();
  _dragged = nullptr;
}

void BattleTeamWidget::drop(const std::string& hero, int from, Vec2 finger) {
  const Vec2 at = finger + _toFeet;
  if (const int place = placeAt(at, from)) return put(hero, from, place);
  // The hero was dropped on his own place.
  if (from > 0 && member(from).worldBounds().contains(at)) return;
  // When the finger is in the list, the figure's feet may be below the screen. So both points count.
  const Rect list = child("hero_list").worldBounds();
  if (from > 0 && (list.contains(at) || list.contains(finger))) return takeOut(from);
  // A hero who is dropped between the places goes back without a tip, unless the mode has a view of its own for them.
  if (from == 0 || _data.showPlace || !child("my_team").worldBounds().contains(at)) showTip(text("Team_TEXT_6"));
}

void BattleTeamWidget::toggle(const std::string& hero, int from) {
  if (_data.heroTapped) return _data.heroTapped(hero);
  if (from > 0) return takeOut(from);
  if (_team.isInTeam(hero)) return showTip(text("Team_TEXT_11"));
  const int place = TeamRules::freeCell(places(), kPlaces, false);
  if (place == 0) return showTip(text("Team_Full", Value::map({{"num", kPlaces}})));
  put(hero, 0, place);
}

/// Puts a hero into a place. Whoever stood there goes where the hero came from, but the leader never goes into the
/// list.
void BattleTeamWidget::put(const std::string& hero, int from, int to) {
  const auto there = places().find(to);
  const std::string other = there == places().end() ? "" : there->second;
  if (from == 0 && !other.empty() && _data.face(other).leads) return showTip(text("MYTH_Team_Tips1"));
  edit([&](Team::Places& places) {
    if (from > 0) places.erase(from);
    if (from > 0 && !other.empty()) places[from] = other;
    places[to] = hero;
  });
}

void BattleTeamWidget::takeOut(int from) {
  if (_data.face(places().at(from)).leads) return showTip(text("MYTH_Team_Tips1"));
  if (places().size() == 1) return showTip(text("Team_TEXT_5"));
  edit([&](Team::Places& places) { places.erase(from); });
}

void BattleTeamWidget::edit(const std::function<void(Team::Places& places)>& change) {
  std::vector<Team::Places> waves = _team.getWaves();
  waves.resize(std::max(waves.size(), static_cast<std::size_t>(_data.waves)));
  change(waves[static_cast<std::size_t>(_wave) - 1]);
  _team.setWaves(std::move(waves));
  get<Audio>().play("Se_Click_Putdown");
  refresh();
  if (_data.changed) _data.changed();
}

}  // namespace qel
