/*
 * Draws a fighter and moves it. Calls from outside set its way, its forces, its performance or its
 * animation, and advance() turns these into a picture: it starts the steps that are due, moves the
 * fighter on, lets particles and forces run, and has arrange() add everything up for body, shadow
 * and plate. refresh() takes the look from the model instead: bars, buff icons, particles, ice and
 * growth. Two states steer much of this: _live ends with a fall or a flight, and a performance
 * with steps makes the fighter busy, so that flinch() doesn't break into its animation.
 */
#include "qel/battle/view/BattleRoleObject.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Canvas.h"
#include "engine/Clip.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/core/ScriptRecords.h"
#include "qel/battle/view/BuffParticles.h"

namespace qel {

namespace {

// The greatest height of a figure in pixels, and its greatest scale.
constexpr float kTallest = 124, kLargest = 0.76f;
// Pixels from a fighter's cell to where it begins to run in, behind the curtain.
constexpr float kOffStage = 250;
// Milliseconds for the way home and for folding flat; the height of a hop in pixels.
constexpr double kWayHome = 240;
// Folding begins 250 ms after the fall, so the figure is flat and hidden after 570 ms, see
// arrange().
constexpr double kFoldTime = 320;
constexpr float kHop = 26;
// The speed upwards after a heavy hit, in pixels a second.
constexpr float kToss = 330;
// Pixels of the steps in which animations give distances.
constexpr float kStepWide = 52, kStepHigh = 36;
// The speed upwards that a force of 1 gives, in pixels a second.
constexpr float kThrow = 34;
// The z order of shadows: above the cells, below all figures.
constexpr int kShadows = -5;
// The height from which reinforcements are let down, in pixels.
constexpr float kDropHeight = 420;
// How much further back darkened figures are drawn during a unique skill, so that they cover no lit one.
constexpr int kBehindLight = 500;

/// The figure's animation for a name in the record. "skill4" and all higher numbers are unique skills. After a colon
/// the name may say whose skill it is: "skill5:H015_skill4" is that of an awakened hero.
std::string movementOf(const std::string& name) {
  constexpr std::string_view kSkill = "skill";
  if (name.starts_with(kSkill) && name.size() > kSkill.size() && name[kSkill.size()] >= '4') return "unique";
  return name.substr(0, name.find(':'));
}

Picture shadowPicture() {
  constexpr Size kSize{88, 26};
  return Pictures::bake("battle/shadow", kSize, [=](float scale) {
    Canvas canvas({-kSize.width / 2, -kSize.height / 2, kSize.width, kSize.height}, scale);
    canvas.blur(Outline::oval({0, 0}, 36, 8), 4, Color::hex(0x0D0626, 120));
    return canvas.take();
  });
}

}  // namespace

// Keeps a reference to the surroundings, which must therefore outlive the fighter. arrange() comes
// last because it places body, shadow and plate together and needs the height and the home.
BattleRoleObject::BattleRoleObject(const BattleRoleModel& model, const Surroundings& surroundings)
    : _id(model.id), _around(surroundings), _left(surroundings.mapper.isLeft(model.home.side)) {
  const float scale = scaleOf(surroundings.config, model.figure);
  _shadow = &_around.ground.make<Sprite>(shadowPicture());
  _shadow->setZ(kShadows).setTouchable(false);
  _body = &_around.ground.make<Node>();
  _body->setName(model.id);
  _figure = &_body->make<Figure>(model.figure, scale);
  setForward(true);
  _figure->setTempo(_around.tempo);
  _height = _figure->height();
  _particles = &_body->make<BuffParticles>(_height);
  _particles->setZ(1);
  _plate = &_around.plates.make<RolePlate>(_left);
  _home = _around.mapper.view(model.home);
  _motion.jumpTo(_home);
  arrange();
}

// These three hang under parents that outlast the fighter, so they would stay on the screen.
// Figure, particles and clips are children of the body.
BattleRoleObject::~BattleRoleObject() {
  _shadow->remove();
  _body->remove();
  _plate->remove();
}

// A figure 200 pixels high gets 124 / 200 = 0.62; one of 100 would get 1.24 and is held at 0.76.
// "Zoom" is multiplied afterwards, so it can lead beyond both limits. A figure without a height
// gets the greatest scale.
float BattleRoleObject::scaleOf(ConfigReader& config, std::string_view figure) {
  const float height = Figure(figure).height();
  const auto zoom = static_cast<float>(config.row<"BattleModel">(figure)["Zoom"].number(1));
  return zoom * (height > 0 ? std::min(kLargest, kTallest / height) : kLargest);
}

// --- coming and going

void BattleRoleObject::appear(const record::SpawnAnimation& style) {
  if (style.name != "reinforce") return enter(style.dur);
  _motion.jumpTo(_home);
  _forces.letDown(kDropHeight, static_cast<float>(std::max(250.0, style.dur) / 1000));
  _figure->play("run", true);
  arrange();
}

void BattleRoleObject::enter(double duration) {
  const float out = _left ? -kOffStage : kOffStage;
  _motion.jumpTo({_home.x + out, _home.y});
  _motion.go(_home, std::max(300.0, duration));
  _figure->play("run", true);
  // Counts as away though it is already going home; advance() clears this on arrival.
  _away = true;
  arrange();
}

void BattleRoleObject::followFrom(Vec2 place) {
  _motion.jumpTo(place);
  _motion.go(_home, kWayHome, kHop);
  arrange();
}

void BattleRoleObject::perform(const record::Animation& animation) {
  if (!_live) return;
  // The plan is in milliseconds, the figure's durations are in seconds. Names are translated as in
  // begin(), so that the planned time belongs to the animation that is really played.
  _performance = planPerformance(
      animation, [this](const std::string& name) { return 1000.0 * _figure->duration(movementOf(name)); });
  // Starts the steps that are due at time 0 now instead of a frame later.
  advance(0);
}

// Reports the new animation to the surroundings. switchState() and the changes to "stand" or "run"
// go to the figure directly and report nothing.
void BattleRoleObject::play(std::string_view movement, bool loop) {
  _frozen = false;
  _figure->play(movement, loop);
  _around.animationBegan(*this);
}

void BattleRoleObject::begin(const PerformStep& step) {
  if (!step.animation.empty()) play(movementOf(step.animation), step.loop);
  if (!step.move) return;
  _motion.go(_around.findRoom(*this, _around.mapper.view(step.move->dst)), step.move->dur);
  _away = true;
}

void BattleRoleObject::endPerformance(bool aborted) {
  _performance.isSkillOver = true;
  // Without steps the fighter is no longer busy, so the next line sends it home at once. Otherwise
  // playSteps() does that when the performance is over.
  if (aborted) _performance = {};
  if (!isBusy()) goHome();
}

void BattleRoleObject::goHome() {
  if (!_live || !_away) return;
  _motion.go(_home, kWayHome, kHop);
  _away = false;
}

void BattleRoleObject::fall() {
  _live = false;
  _performance = {};
  _sinceFall = 0;
  // A deadly hit may have started "down" already in flinch(); starting it again would make the
  // figure fall twice.
  if (_figure->animation() != "down") _figure->play("down");
  _plate->setVisible(false);
}

void BattleRoleObject::flee(double duration) {
  _live = false;
  _performance = {};
  _plate->setVisible(false);
  setForward(false);
  _figure->play("run", true);
  // Twice the distance of kOffStage, so 500 pixels towards its own side from where it stands now.
  // _sinceFall stays empty, so the figure doesn't fold.
  _motion.go({_motion.place().x + (_left ? -2 : 2) * kOffStage, _home.y}, std::max(300.0, duration));
}

void BattleRoleObject::revive() {
  _live = true;
  _sinceFall.reset();
  // Folding has pressed the height flat and hidden the body. The width was left alone, so its
  // scale serves for both directions again.
  _body->setVisible(true).setScale(_body->scale().x);
  _plate->setVisible(true);
  _motion.jumpTo(_home);
  _figure->play("getup");
}

void BattleRoleObject::win() {
  if (!_live) return;
  // goHome() changes no animation, and on arrival advance() replaces nothing but "run", so the
  // figure goes on cheering.
  goHome();
  _figure->play("win", true);
}

// --- in scripted battles

void BattleRoleObject::runTo(Vec2 place, double duration) {
  _motion.go(place, duration);
  _figure->play("run", true);
}

void BattleRoleObject::standAt(Vec2 place) {
  _motion.jumpTo(place);
  arrange();
}

// Figures are drawn for the left side. A right one is mirrored to face the enemy, and unmirrored
// when it turns its back.
void BattleRoleObject::setForward(bool forward) { _figure->setScale({forward == _left ? 1.0f : -1.0f, 1}); }

void BattleRoleObject::addEffect(const record::AddEffect& effect) {
  // A name stands for one effect at a time, so a repeated event replaces the clip instead of
  // adding a second one.
  removeEffect(effect.name);
  Clip& clip = _body->make<Clip>(effect.animName);
  clip.setTempo(_around.tempo);
  clip.setName(effect.name).setTouchable(false).setZ(effect.zorder == "behind" ? -1 : 1);
  clip.setPosition(static_cast<float>(effect.offset.x), static_cast<float>(effect.offset.y));
  clip.setScale({static_cast<float>(effect.scaleX), 1});
  // Plays once and removes itself. With any other value the clip stays until removeEffect() is
  // called with its name.
  if (effect.time != 1) return;
  clip.playOnce();
  clip.atEnd([&clip] { clip.remove(); });
}

void BattleRoleObject::removeEffect(std::string_view name) {
  if (Node* effect = name.empty() ? nullptr : _body->find(name)) effect->remove();
}

Clip& BattleRoleObject::addSolidEffect(std::string_view anim, int loop, Vec2 point, bool front) {
  Clip& clip = _body->make<Clip>(anim);
  clip.setTempo(_around.tempo);
  clip.setTouchable(false).setZ(front ? 2 : -2);
  // x = 0.5 is the middle of the figure and y = 1 its top; x = 1 lies 0.5 * 52 * 1.6 = 41.6 pixels
  // to the right.
  clip.setPosition((point.x - 0.5f) * kStepWide * 1.6f, point.y * _height);
  if (!_left) clip.setScale({-1, 1});
  clip.removeAfter(loop);
  return clip;
}

// --- what an attacker's animation does to those whom it hits

Vec2 BattleRoleObject::inPixels(Vec2 steps) const {
  return {steps.x * (_left ? kStepWide : -kStepWide), steps.y * kStepHigh};
}

void BattleRoleObject::switchState(std::string_view movement) {
  if (movement.empty()) return;
  _frozen = false;
  _figure->play(movement);
}

void BattleRoleObject::thrown(Vec2 force) {
  // The faster of both speeds counts, so a weak hit can't slow down a figure that is still rising.
  // A force of 10 gives 340 pixels a second.
  _forces.toss(std::max(_forces.rising(), force.y * kThrow));
  _forces.knock(std::abs(force.x) * 4, 60);
}

void BattleRoleObject::shiftPosition(Vec2 speed, Vec2 acceleration, float seconds) {
  _forces.shift(inPixels(speed), inPixels(acceleration), seconds);
}

void BattleRoleObject::freezeFrame(std::string_view movement, float seconds) {
  _figure->freezeAt(movement, seconds);
  _frozen = true;
}

void BattleRoleObject::setFilmed(bool filmed) {
  _filmed = filmed;
  stiffen();
}

// Both reasons are looked at together, so that the end of a film doesn't thaw a frozen figure.
// Just the factors are replaced, because the offsets belong to a flash that may still run.
void BattleRoleObject::stiffen() {
  _figure->setSpeed(_filmed || _icy ? 0.0f : 1.0f);
  _figure->setGray(_filmed || _icy);
  ColorTransform look = _figure->colorTransform();
  look.mults = _icy ? ColorTransform::Channels{0.68f, 0.88f, 1, 1} : ColorTransform::Channels{1, 1, 1, 1};
  _figure->setColorTransform(look);
}

void BattleRoleObject::tryResetState() {
  if (_filmed) setFilmed(false);
  _shadow->setVisible(true);
  _carried.reset();
  // The mark is cleared for a fallen fighter too, but such a figure keeps lying instead of
  // standing up.
  if (std::exchange(_frozen, false) && _live) _figure->play("stand", true);
}

// --- blows

void BattleRoleObject::blow(Vec2 at) {
  if (!_live) return;
  // The animation of a unique skill strikes by itself in its first half second.
  if (_figure->animation() == "unique" && _figure->elapsed() < 0.5f) return;
  const Vec2 way = at - feet();
  // The figure is mirrored on the right side, so the target is given as a distance forwards,
  // without a sign.
  _figure->setTarget({std::abs(way.x), way.y});
  play("blow");
}

void BattleRoleObject::flinch(float strength, bool critical, bool deadly) {
  flash(critical ? Color::hex(0xFFD268) : Color::hex(0xFFFFFF));
  // Flash and knock also reach a busy or fallen fighter; toss and animation don't. A strength of
  // 0.5 knocks by 8 + 13 = 21 and tosses with 330 * 0.8 = 264 pixels a second.
  _forces.knock(8 + 26 * strength, 40);
  if (!_live || isBusy()) return;
  if (strength > 0.45f || deadly) _forces.toss(kToss * (0.6f + 0.4f * strength));
  _figure->play(deadly ? "down" : "hurt");
}

void BattleRoleObject::flash(Color color) {
  // At most twice a second, because flickering figures make some players ill. The flash is the figure's only action, so
  // hasActions() tells whether one still runs.
  if (_figure->hasActions()) return;
  const ColorTransform::Channels bright{color.r / 255 * 0.55f, color.g / 255 * 0.55f, color.b / 255 * 0.55f, 0};
  const Action shine = progress(0.16f, [bright](Node& node, float share) {
    const float left = 1 - share;
    ColorTransform look = node.colorTransform();
    look.offsets = {bright.x * left, bright.y * left, bright.z * left, 0};
    node.setColorTransform(look);
  });
  // The delay does nothing visible, but it keeps the action running: 0.16 + 0.34 s make the half
  // second in which no new flash begins.
  _figure->run(sequence({shine, delay(0.34f)}));
}

void BattleRoleObject::setDimmed(bool dimmed) {
  _dimmed = dimmed;
  const float light = dimmed ? 0.42f : 1;
  // Set on the body, not on the figure, so it doesn't overwrite the colours of ice and flashes.
  // Blue fades a little less: 0.48 instead of 0.42.
  _body->setColorTransform({{light, light, std::min(1.0f, light * 1.15f), 1}, {}});
  _plate->setOpacity(dimmed ? 90 : 255);
}

// --- every frame

void BattleRoleObject::refresh(const BattleRoleModel& model, double time) {
  _plate->show(static_cast<float>(model.health()), static_cast<float>(model.rage()),
               model.hpMax > 0 ? static_cast<float>(model.shield / model.hpMax) : 0);
  std::vector<RolePlate::State> states;
  const std::vector<BuffSign> signs = buffSigns(model, time);
  for (const BuffSign& sign : signs)
    states.push_back({Pictures::icon(sign.look.icon, 24), static_cast<float>(sign.share), sign.count});
  _plate->showStates(std::move(states));
  // Must come before the questions about ice and stars, which ask the particles. A fallen fighter
  // gets an empty list, and so thaws as well.
  _particles->show(_live ? signs : std::vector<BuffSign>());
  if (const bool icy = _particles->has(BuffLook::Particles::Ice); icy != _icy) {
    _icy = icy;
    stiffen();
  }
  const bool dizzy = _particles->has(BuffLook::Particles::Stars);
  // The face is set just when the state changes, not in every frame.
  if (std::exchange(_dazed, dizzy) != dizzy) _figure->setFace(dizzy ? "closed" : "", dizzy ? "wobble" : "");
  _growth = static_cast<float>(std::clamp(1 + model.growth(), 0.4, 1.8));
}

void BattleRoleObject::advance(double milliseconds) {
  if (_sinceFall) *_sinceFall += milliseconds;
  if (isBusy()) playSteps(milliseconds);
  // Read after playSteps(), which may start a move, and before the motion advances. The two values
  // together tell the one frame in which the fighter arrives.
  const bool moved = _motion.moving();
  _motion.advance(milliseconds);
  if (moved && !_motion.moving() && !isBusy() && _live) {
    _away = false;
    if (_figure->animation() == "run") _figure->play("stand", true);
  }
  const float seconds = static_cast<float>(milliseconds / 1000);
  _particles->advance(seconds);
  if (_forces.advance(seconds, _frozen)) _figure->play("stand", true);
  arrange();
}

/// Plays the steps of the performance whose time has come.
void BattleRoleObject::playSteps(double milliseconds) {
  // One long frame may contain several steps; the loop begins all that are due, in turn.
  _performance.elapsed += milliseconds;
  while (const PerformStep* step = _performance.beginNext()) begin(*step);
  if (!_performance.isOver()) return;
  _performance = {};
  goHome();
}

void BattleRoleObject::arrange() {
  const Vec2 ground = _motion.place() + _forces.pushed();
  const float scale = _around.mapper.scaleAt(ground.y) * _growth;
  const float knock = _left ? -_forces.knocked() : _forces.knocked();
  // Height lifts the body but not the ground point, from which depth and size are taken. So a
  // figure in the air keeps its place in the drawing order.
  const float height = _motion.height() + _forces.air();
  _body->setPosition(ground.x + knock + _forces.trembling(), ground.y + height);
  // Just the body goes to the one who holds it; shadow and plate stay at the fighter's own place.
  if (_carried) _body->setPosition(*_carried);
  _body->setZ(depthAt(ground.y) - (_dimmed ? kBehindLight : 0));
  // The shadow shrinks with the height: at 100 pixels it has 100 / 150, two thirds of its size.
  _shadow->setPosition(ground.x + knock, ground.y - 2).setScale(scale * 100 / (100 + height * 0.5f));
  // A fallen figure folds flat, and is hidden then.
  const float flat = _sinceFall ? std::clamp(static_cast<float>((*_sinceFall - 250) / kFoldTime), 0.0f, 1.0f) : 0;
  _body->setScale({scale, scale * (1 - Ease::inQuad(flat))});
  if (flat >= 1) _body->setVisible(false);
  _shadow->setOpacity(255 * (1 - flat));
  _plate->setPosition(ground.x + knock * 0.4f, ground.y + _height * scale + 4 + _motion.height() * 0.5f);
}

Vec2 BattleRoleObject::joint(std::string_view name) const {
  return _around.ground.fromWorld(_figure->toWorld(_figure->joint(name)));
}

Vec2 BattleRoleObject::head() const { return feet() + Vec2{0, _height * _body->scale().x}; }
Vec2 BattleRoleObject::middle() const { return feet() + Vec2{0, _height * 0.45f * _body->scale().x}; }

// `point` is in the coordinates of the ground. The area reaches 46 pixels to each side and from 16
// below the feet to 22 above the figure's height.
bool BattleRoleObject::hits(Vec2 point) const {
  const Vec2 at = point - feet();
  return _live && std::abs(at.x) < 46 && at.y > -16 && at.y < _height + 22;
}

Rect BattleRoleObject::plateArea() const { return _plate->area(); }

Rect BattleRoleObject::faceArea() const {
  constexpr float kFace = 60;
  const Size plate = _plate->size();
  return {_plate->position().x - plate.width / 2, _plate->position().y - kFace, plate.width, plate.height + kFace};
}

}  // namespace qel
