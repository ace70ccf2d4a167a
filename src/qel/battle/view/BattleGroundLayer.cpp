/*
 * Builds the stage of a battle inside a backdrop, owns the fighters on it and turns touches into
 * signals. The owner fills it with restore() or addRole(), then calls refresh() with the model's
 * state and advance() to move things on. Fighters are known by id, and fighters, plates and
 * effects share one coordinate system, whose origin is the middle of the ground's near edge.
 * Darkness is counted, because several skills may ask for it at once. A touch begins in onTouch(),
 * while update() measures how long the finger rests.
 */
#include "qel/battle/view/BattleGroundLayer.h"

#include <algorithm>
#include <cmath>

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Design.h"
#include "engine/Skin.h"
#include "engine/Stage.h"

namespace qel {

namespace {

// Seconds from which on a finger rests on a fighter, and is no tap any more.
constexpr float kHoldTime = 0.45f;
// Opacity of the dark, of 255.
constexpr float kDarkness = 150;

/// Darkens the scenery behind the fighters while a unique skill plays.
class Darkness : public Node {
 public:
  void draw(Renderer& renderer, const Transform& world, const Look& look) override {
    // Reaches 20 pixels past each edge, because it belongs to the backdrop and moves with it when
    // the camera shakes.
    PaperBrush(renderer, world, look).fill({-20, -20, size().width + 40, size().height + 40}, 0, Color::hex(0x0E0B2B));
  }
};

}  // namespace

// Members are initialized in the order of the header, not of this list: `_place` must come before
// all that is made in it, and `_surroundings` after the layers it refers to. The callbacks hold
// `this`, so the layer must stay at its address.
BattleGroundLayer::BattleGroundLayer(std::string_view place, const GroundMapper& mapper,
                                     std::shared_ptr<const Tempo> tempo, ConfigReader& config)
    : _mapper(mapper),
      _tempo(std::move(tempo)),
      _config(config),
      _place(&make<Backdrop>(place, Backdrop::View::Battle)),
      _camera(*_place),
      _dark(&_place->make<Darkness>()),
      _mask(&_place->make<ColorMask>()),
      _lines(&_place->make<SpeedLines>()),
      _ground(&_place->make<Node>()),
      _plates(&_place->make<Node>()),
      _effects(&_place->make<Node>()),
      _scraps(&_effects->make<PaperScraps>()),
      _numbers(&_effects->make<BattleNumbers>()),
      _surroundings{_config,
                    _mapper,
                    *_ground,
                    *_plates,
                    _tempo,
                    [this](const BattleRoleObject& role, Vec2 wanted) { return findRoom(role, wanted); },
                    [this](BattleRoleObject& role) { bindEvents(role); }} {
  _dark->setAnchor({0, 0}).setOpacity(0);
  _mask->setAnchor({0, 0});
  _ground->setName("fighters");
  for (Node* layer : {_dark, _ground, _plates, _effects}) layer->setTouchable(false);
  // The dark, the mask and the speed lines keep the default z and lie below the fighters, so they
  // change the scenery only.
  _ground->setZ(10);
  _plates->setZ(20);
  _effects->setZ(30);
  _numbers->setZ(1).setName("numbers");
  for (const bool left : {true, false}) {
    // `_cells[0]` holds the player's own side, whichever side of the battle that is. Cell n is at
    // index n - 1, on which firstFreeCell() relies.
    const int side = left ? _mapper.ownSide() : opposeBattleSide(_mapper.ownSide());
    for (int number = 1; number <= _mapper.capacity(); ++number) {
      BattleGroundCell& cell = _ground->make<BattleGroundCell>(left, number);
      const Vec2 at = _mapper.cell(side, number);
      cell.setPosition(at).setScale(_mapper.scaleAt(at.y)).setZ(-10);
      _cells[left ? 0 : 1].push_back(&cell);
    }
  }
  needUpdates(true);
}

BattleGroundLayer::~BattleGroundLayer() = default;

Node& BattleGroundLayer::setSize(Size size) {
  Node::setSize(size);
  _place->setSize(size);
  _place->setPosition(size.width / 2, size.height / 2);
  _dark->setSize(size);
  _mask->setSize(size);
  _lines->setSize(size);
  // The three layers get the same origin, so a point of one is valid in the others. Half of any
  // height beyond the design goes below the ground: on a screen 100 pixels taller it lies 50
  // pixels higher.
  for (Node* layer : {_ground, _plates, _effects})
    layer->setPosition(size.width / 2, (size.height - kDesign.height) / 2 + GroundMapper::kNear);
  return *this;
}

// --- fighters

BattleRoleObject* BattleGroundLayer::role(std::string_view id) {
  // Null for an unknown id. The pointer is good only until the fighter is removed, replaced or
  // cleared by restore().
  for (const auto& role : _roles)
    if (role->id() == id) return role.get();
  return nullptr;
}

void BattleGroundLayer::removeRole(std::string_view id) {
  std::erase_if(_roles, [&](const auto& role) { return role->id() == id; });
}

BattleRoleObject& BattleGroundLayer::addRole(const BattleRoleModel& model) {
  // Keeps ids unique, which role() needs, as it stops at the first match.
  removeRole(model.id);
  // The vector holds pointers, so this reference stays valid when more fighters are added.
  return *_roles.emplace_back(std::make_unique<BattleRoleObject>(model, _surroundings));
}

void BattleGroundLayer::bindEvents(BattleRoleObject& role) {
  // The handler keeps a reference to the fighter, so it must not outlive it; it is bound to that
  // fighter's own figure.
  bindSkillTimeline(_config, role.figure().id(), role.figure(),
                    [this, &role](const AnimationEvent& event) { _animated(event, role); });
}

void BattleGroundLayer::addEffectAnim(std::string_view anim, Vec2 at, int z, int loop, bool mirrored) {
  Clip& clip = _effects->make<Clip>(anim);
  clip.setTempo(_tempo);
  // Mirroring flips both the place and the picture: a clip for x = 120 plays at x = -120 and faces
  // the other way.
  clip.setTouchable(false).setPosition(mirrored ? -at.x : at.x, at.y).setZ(z).setScale({mirrored ? -1.0f : 1.0f, 1});
  clip.removeAfter(loop);
}

void BattleGroundLayer::shakeScreen(std::string_view type, float force) {
  const auto record = _config.row<"ShakeScreen">(type);
  if (record.isNull()) return Log("battle").warn("can't find ShakeScreen config by id:{}", type);
  const bool scales = record["ShakeType"].view() == "scale";
  std::vector<BattleCamera::Push> pushes;
  for (const Value& entry : record["Factor"].items()) {
    const auto first = static_cast<float>(entry.at(0).number()), second = static_cast<float>(entry.at(1).number());
    // A "scale" row uses the first number of an entry as zoom and no shift. In other rows [8, -6]
    // means a shift by 8 and -6 at zoom 1.
    pushes.push_back(scales ? BattleCamera::Push{{}, first} : BattleCamera::Push{{first, second}, 1});
  }
  _camera.shake(std::move(pushes), 0.03f, force);
}

/// A free place near the wanted one, because several fighters may attack the same enemy, and each should be seen.
Vec2 BattleGroundLayer::findRoom(const BattleRoleObject& role, Vec2 wanted) const {
  // The places to try, from the wanted one. A place is taken if another fighter is nearer than `kWide` and `kDeep`.
  constexpr Vec2 kSteps[] = {{0, 0}, {-26, -40}, {-34, 34}, {-66, -6}, {-88, -46}, {-96, 34}};
  constexpr float kWide = 50, kDeep = 26;
  const float side = role.isLeft() ? 1.0f : -1.0f;
  for (const Vec2 step : kSteps) {
    // The steps are written for a left fighter and mirrored for a right one, so both step back
    // towards their own side. If a left fighter wants (200, 50) and another is heading there,
    // (174, 10) is next; it counts as free, because 40 pixels of depth are more than kDeep.
    const Vec2 place = wanted + Vec2{side * step.x, step.y};
    const bool taken = std::ranges::any_of(_roles, [&](const auto& other) {
      // Compares destinations, not present places, so two fighters who are still running don't end
      // up on the same spot.
      const Vec2 way = other->destination() - place;
      return other.get() != &role && other->isLive() && std::abs(way.x) < kWide && std::abs(way.y) < kDeep;
    });
    if (!taken && place.y > -30 && place.y < GroundMapper::kDepth + 16) return place;
  }
  // With all places taken or off the ground, fighters overlap rather than stay away.
  return wanted;
}

void BattleGroundLayer::restore(const BattleModel& model) {
  _roles.clear();
  // Sets the light back directly, not through refreshDarkness(), which would fade. The running
  // fade has to stop first, or it would overwrite the opacity set here.
  _darkness = 0;
  _lit.clear();
  _dark->stopActions();
  _dark->setOpacity(0);
  _lines->stop();
  _mask->clear();
  for (const BattleRoleModel& role : model.roles()) {
    // A fighter who will revive is shown lying down; others who don't stand are left out.
    const bool comesBack = role.life == BattleRoleModel::Life::Reviving;
    if (!role.standing() && !comesBack) continue;
    BattleRoleObject& added = addRole(role);
    if (comesBack) added.switchState("down");
  }
}

void BattleGroundLayer::refresh(const BattleModel& model, const std::string& target) {
  for (const auto& role : _roles) {
    // A fighter the model doesn't know keeps its last state.
    if (const BattleRoleModel* known = model.role(role->id())) role->refresh(*known, model.time);
    role->setTarget(role->id() == target);
  }
  // Null for an empty or unknown target, and then no rival cell is highlighted.
  const BattleRoleModel* aim = model.role(target);
  for (BattleGroundCell* cell : _cells[1])
    cell->setStatus(aim && aim->standing() && aim->cell == cell->number() ? BattleGroundCell::Status::Highlight
                                                                          : BattleGroundCell::Status::Normal);
}

void BattleGroundLayer::advance(double battleMilliseconds, float realSeconds) {
  for (const auto& role : _roles) {
    // Fighters follow the battle's time, but the camera below follows real time, so a shake lasts
    // equally long at any battle speed.
    role->advance(battleMilliseconds);
    if (!role->isLive()) continue;
    // Numbers keep off the place where the fighter is going to stand, because it arrives there before they are read.
    const Vec2 ahead = role->wayLeft();
    for (const Rect& area : {role->faceArea(), role->plateArea()})
      numbers().keepOff({area.x + ahead.x, area.y + ahead.y, area.width, area.height});
  }
  _camera.advance(realSeconds);
}

// --- light

void BattleGroundLayer::addGroundBlackCount(const std::vector<std::string>& lit) {
  ++_darkness;
  // Ids of all running skills are collected together. When one of two skills ends, its fighters
  // stay lit until the other ends too.
  _lit.insert(_lit.end(), lit.begin(), lit.end());
  refreshDarkness();
}

void BattleGroundLayer::subGroundBlackCount() {
  // A call too many is ignored. That happens if restore() has reset the count while a skill was
  // still to report its end.
  if (_darkness == 0) return;
  if (--_darkness == 0) {
    _lit.clear();
    _lines->stop();
  }
  refreshDarkness();
}

void BattleGroundLayer::light(const std::string& role) {
  // Without darkness nothing is stored, so `_lit` is empty whenever the count is 0.
  if (_darkness == 0) return;
  _lit.push_back(role);
  refreshDarkness();
}

void BattleGroundLayer::refreshDarkness() {
  // An earlier fade would otherwise go on and compete with the new one.
  _dark->stopActions();
  _dark->run(fadeTo(0.2f, _darkness ? kDarkness : 0));
  for (const auto& role : _roles) role->setDimmed(_darkness && std::ranges::find(_lit, role->id()) == _lit.end());
}

// --- cells

bool BattleGroundLayer::isTaken(const BattleGroundCell& cell) const {
  return std::ranges::any_of(_roles, [&](const auto& role) {
    // Uses the home, not the present place, so a fighter who has run off to attack still keeps its
    // cell.
    return role->isLeft() && role->isLive() && (role->home() - cell.position()).length() < 10;
  });
}

bool BattleGroundLayer::isOverOwnSide(Vec2 point) const {
  const Vec2 at = _ground->fromWorld(point);
  // x counts from the middle of the ground, so the own side is the left half and 30 pixels more,
  // with no limit to the left.
  return at.x < 30 && at.y > -50 && at.y < GroundMapper::kDepth + 130;
}

int BattleGroundLayer::showFreeCells(Vec2 point) {
  const Vec2 at = _ground->fromWorld(point);
  BattleGroundCell* nearest = nullptr;
  float distance = 0;
  for (BattleGroundCell* cell : _cells[0]) {
    const bool taken = isTaken(*cell);
    // Each call sets every own cell anew, which also removes the highlight of the call before. The
    // new highlight must therefore come after the loop.
    cell->setStatus(taken ? BattleGroundCell::Status::Occupied : BattleGroundCell::Status::Normal);
    cell->setShownFree(!taken);
    if (taken) continue;
    const float away = (cell->position() - at).length();
    if (!nearest || away < distance) {
      nearest = cell;
      distance = away;
    }
  }
  // The free cells stay lit even if the answer is 0.
  if (!nearest || !isOverOwnSide(point)) return 0;
  nearest->setStatus(BattleGroundCell::Status::Highlight);
  return nearest->number();
}

void BattleGroundLayer::hideFreeCells() {
  for (BattleGroundCell* cell : _cells[0]) {
    cell->setShownFree(false);
    cell->setStatus(BattleGroundCell::Status::Normal);
  }
}

int BattleGroundLayer::firstFreeCell(bool front) const {
  for (int i = 1; i <= kBFCapacity6; ++i) {
    // From the front the numbers rise from 1; from the back they fall, starting at kBFCapacity6.
    // The ground needs at least that many cells.
    const int number = front ? i : kBFCapacity6 + 1 - i;
    if (!isTaken(*_cells[0][static_cast<std::size_t>(number - 1)])) return number;
  }
  return 0;
}

void BattleGroundLayer::showCalledHero(std::string_view figure, int cell) {
  const std::string name = std::string(figure) + " " + std::to_string(cell);
  // A drag calls this for each movement, so the name, made of figure and cell, tells whether
  // anything has changed. Only then is the figure built again.
  if (_calledHero && _calledHero->name() == name) return;
  hideCalledHero();
  if (cell == 0) return;
  const Vec2 at = _mapper.cell(_mapper.ownSide(), cell);
  _calledHero = &_ground->make<Figure>(figure, BattleRoleObject::scaleOf(_config, figure));
  _calledHero->setPosition(at).setScale(_mapper.scaleAt(at.y)).setZ(BattleRoleObject::depthAt(at.y));
  _calledHero->setGray(true).setOpacity(190).setName(name);
}

void BattleGroundLayer::hideCalledHero() {
  if (_calledHero) _calledHero->remove();
  _calledHero = nullptr;
}

// --- touches

BattleRoleObject* BattleGroundLayer::roleAt(Vec2 screen) {
  const Vec2 at = _ground->fromWorld(screen);
  // Figures cover each other: the one whose middle is nearest is meant.
  BattleRoleObject* found = nullptr;
  float nearest = 0;
  for (const auto& role : _roles) {
    const float away = (role->middle() - at).length();
    // hits() decides who is touched at all; the distance only chooses between those.
    if (role->hits(at) && (!found || away < nearest)) {
      found = role.get();
      nearest = away;
    }
  }
  return found;
}

bool BattleGroundLayer::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Began) {
    // One finger at a time.
    if (!_touched.empty() || _touchesCalledHero) return false;
    if (const BattleRoleObject* role = roleAt(touch.at)) {
      // Keeps the id and not a pointer, because the fighter may be removed while the finger is
      // down. Receivers of the signals must therefore expect unknown ids.
      _touched = role->id();
      _held = 0;
      return true;
    }
    // Measured in the figure's own coordinates, so the area shrinks and grows with its scale. A
    // fighter at the same point goes first.
    const Vec2 at = _calledHero ? _calledHero->fromWorld(touch.at) : Vec2{};
    _touchesCalledHero = _calledHero && std::abs(at.x) < 46 && at.y > 0 && at.y < _calledHero->height();
    if (_touchesCalledHero) _calledHeroTouched(touch);
    return _touchesCalledHero;
  }
  if (_touchesCalledHero) {
    // Any phase but Moved ends the touch, and the receiver still gets that last phase.
    _touchesCalledHero = touch.phase == Touch::Phase::Moved;
    _calledHeroTouched(touch);
    return true;
  }
  if (touch.phase == Touch::Phase::Moved) return true;
  // Cleared before the signals, so the next finger is accepted whatever the receivers do.
  const std::string id = std::exchange(_touched, {});
  // Lifted after 0.3 seconds it is a tap. After 0.6 seconds update() has already reported the
  // hold, and the empty id now ends it; a canceled touch also ends this way.
  const bool tapped = _held >= 0 && _held < kHoldTime && touch.phase == Touch::Phase::Ended;
  _held = -1;
  tapped ? _roleTapped(id) : _roleHeld({});
  return true;
}

void BattleGroundLayer::update(float seconds) {
  // Stops at kHoldTime, so a hold is reported once and not in each frame.
  if (_held < 0 || _held >= kHoldTime) return;
  _held += seconds;
  if (_held >= kHoldTime) _roleHeld(_touched);
}

}  // namespace qel
