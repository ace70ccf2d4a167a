#include "engine/Figure.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "common/Number.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"
#include "engine/Tempo.h"
#include "engine/art/Art.h"
#include "engine/art/Portrait.h"
#include "engine/art/Puppet.h"
#include "engine/widgets/Sprite.h"

namespace qel {

namespace {

using art::Movement;
using art::Pose;
using art::Puppet;
using Layer = Puppet::Layer;

constexpr float kDegrees = 180 / std::numbers::pi_v<float>;
constexpr float kFlightSeconds = 0.26f;
constexpr float kBlinkSeconds = 0.12f;
// No screen shows larger figures; only a wrong layout has them. Their many papers would fill the memory.
constexpr float kLargestScale = 6;

/// Art data counts y downwards, nodes count it upwards.
Transform flipped(const Transform& t) { return {t.a, -t.b, -t.c, t.d, t.tx, -t.ty}; }

Transform turned(Vec2 at, float degrees) {
  const float c = std::cos(degrees / kDegrees), s = std::sin(degrees / kDegrees);
  return {c, s, -s, c, at.x, at.y};
}

float angleOf(const Transform& t) { return std::atan2(t.b, t.a) * kDegrees; }

/// Movements under the names that rules and tables use for them.
std::string_view movementOf(const Puppet& puppet, std::string_view name) {
  static const std::map<std::string_view, std::string_view> kSame = {
      {"idle", "stand"}, {"wait", "stand"},   {"walk", "run"},    {"move", "run"},  {"attack", "skill1"},
      {"atk", "skill1"}, {"skill", "skill1"}, {"cast", "skill2"}, {"hit", "hurt"},  {"die", "down"},
      {"dead", "down"},  {"death", "down"},   {"victory", "win"}, {"cheer", "win"}, {"super", "unique"}};
  if (puppet.movement(name)) return name;
  while (!name.empty() && name.back() >= '0' && name.back() <= '9') name.remove_suffix(1);
  if (const auto same = kSame.find(name); same != kSame.end()) return same->second;
  return puppet.movement(name) ? name : "stand";
}

Rect turnedBounds(const Rect& area, const Transform& t) {
  float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
  for (const Vec2 corner :
       {Vec2{area.x, area.y}, {area.right(), area.y}, {area.x, area.top()}, {area.right(), area.top()}}) {
    const Vec2 at = t(corner);
    left = std::min(left, at.x);
    right = std::max(right, at.x);
    top = std::min(top, at.y);
    bottom = std::max(bottom, at.y);
  }
  return {left, top, right - left, bottom - top};
}

}  // namespace

/// A layer of the puppet as it was painted: its pictures, where they lie and how the layer was turned then. Lit edges
/// point upwards, so every layer is painted at the angle that it has while the figure stands.
struct PaintedLayer {
  Picture under, face;
  // In design pixels, y downwards.
  Rect area;
  float angle = 0;
};

struct Figure::State {
  std::shared_ptr<const Puppet> puppet;
  float scale;
  // The pose in which all layers are painted.
  Pose standing;
  // The joints in the pose `standing`
  std::vector<Transform> standingJoints;
  // One for each layer of the puppet
  std::vector<PaintedLayer> papers;
  Picture rod;
  std::map<std::string, PaintedLayer, std::less<>> faces;

  // --- the present movement
  std::string name = "stand";
  // Null while the figure holds a still pose.
  const Movement* movement = nullptr;
  bool loops = false;
  // Code has asked for this movement. False for the standing after it, whose end is not signalled.
  bool asked = false;
  std::size_t step = 0;
  // Seconds since the present step began, and since the movement did.
  float inStep = 0, elapsed = 0;
  float speed = 1;
  std::shared_ptr<const Tempo> tempo;
  // Grows with each movement, which tells whether a callback has started another one.
  int played = 0;
  // The pose in which the present step began, and the one that the figure has now.
  Pose from, pose;
  // The face that the movement asks for.
  std::string_view eyes, mouth;
  // The face that setFace() asks for; empty for none.
  std::string ownEyes, ownMouth;
  std::vector<Transform> joints;

  float untilBlink = 0;
  // The state of random(), which begins with the figure's id.
  std::uint32_t randomState;
  bool weaponThrown = false;
  Vec2 target;
  // A thrown weapon on its way to `target`.
  struct Flight {
    Transform from;
    float seconds = 0;
  };
  std::vector<Flight> flights;

  Signal<> ended;
  Signal<std::string_view> cued;
  // A callback that atMoment() was given.
  struct Moment {
    float seconds;
    std::function<void()> callback;
  };
  std::vector<Moment> moments;
  // See setShown().
  bool withoutWeapon = false, withoutOffHand = false;

  State(std::string_view id, float size)
      : puppet(Puppet::of(id)), scale(std::min(size, kLargestScale)), randomState(art::hash(id)) {
    pose = from = standing = puppet->pose("stand").pose;
    puppet->place(standing, standingJoints);
    joints = standingJoints;
    for (std::size_t i = 0; i < puppet->layers().size(); ++i) papers.push_back(paintLater(i, {}, true));
    rod = Pictures::bake("figure/rod", {Puppet::kRodEdge, 16}, [](float density) {
      Canvas canvas({0, 0, Puppet::kRodEdge, 16}, density);
      canvas.fill(Outline::rectangle({0, 0, Puppet::kRodEdge, 16}, 0), Puppet::kRodDark);
      canvas.fill(Outline::rectangle({(Puppet::kRodEdge - Puppet::kRodWidth) / 2, 0, Puppet::kRodWidth, 16}, 0),
                  Puppet::kRodLight);
      return canvas.take();
    });
    target = {190 * scale, 60 * scale};
    untilBlink = 1 + 4 * random();
  }

  float random() {
    randomState = randomState * 1664525u + 1013904223u;
    return static_cast<float>(randomState >> 8) / 16777216.0f;
  }

  /// Prepares the pictures of a layer as it looks while the figure stands. `set` names another pair of eyes or another
  /// mouth; it is empty for the layer's own pieces.
  PaintedLayer paintLater(std::size_t index, std::string_view set, bool withUnder) const {
    const Layer& layer = puppet->layers()[index];
    PaintedLayer painted;
    painted.angle = angleOf(puppet->placeOf(layer, standingJoints, standing));
    const Transform upright = turned({}, painted.angle) * Transform{scale, 0, 0, scale, 0, 0};
    const Puppet::Pieces* pieces = set.empty() ? nullptr : puppet->face(layer.part, set);
    Layer shown{layer.part, layer.joint, {}};
    if (pieces) shown.pieces = *pieces;
    const Rect area = turnedBounds(puppet->bounds(pieces ? shown : layer), upright);
    const float margin = 2 + 2.5f * std::clamp(scale, 0.7f, 1.7f);
    const float shadow = 4 * scale;
    painted.area = {static_cast<float>(floorFixed(area.x - margin)), static_cast<float>(floorFixed(area.y - margin)),
                    std::ceil(area.width + 2 * margin + shadow), std::ceil(area.height + 2 * margin + shadow)};

    const std::string key =
        "figure/" + puppet->id() + "/" + numberText(scale) + "/" + numberText(static_cast<double>(index));
    const auto canvasFor = [at = painted.area](float density) { return Canvas(at, density); };
    painted.face = Pictures::bake(key + "/" + std::string(set), painted.area.size(),
                                  [=, puppet = puppet, scale = scale, set = std::string(set)](float density) {
                                    Canvas canvas = canvasFor(density);
                                    const Layer& own = puppet->layers()[index];
                                    const Puppet::Pieces* other = set.empty() ? nullptr : puppet->face(own.part, set);
                                    puppet->paint(canvas, own, other ? *other : own.pieces, upright, scale);
                                    return canvas.take();
                                  });
    if (withUnder && layer.part != Layer::Part::Eyes && layer.part != Layer::Part::Mouth) {
      painted.under =
          Pictures::bake(key + "/under", painted.area.size(), [=, puppet = puppet, scale = scale](float density) {
            Canvas canvas = canvasFor(density);
            puppet->paintUnder(canvas, puppet->layers()[index], upright, scale);
            return canvas.take();
          });
    }
    return painted;
  }

  /// The pictures of a layer as it looks now: eyes and mouth change with the movement, and eyes blink.
  const PaintedLayer& shownLayer(std::size_t index) {
    const Layer& layer = puppet->layers()[index];
    std::string_view set;
    if (layer.part == Layer::Part::Eyes) {
      set = !ownEyes.empty() ? std::string_view(ownEyes) : eyes;
      if (set.empty() && untilBlink < kBlinkSeconds) set = "closed";
    } else if (layer.part == Layer::Part::Mouth) {
      set = !ownMouth.empty() ? std::string_view(ownMouth) : mouth;
    }
    if (set.empty() || !puppet->face(layer.part, set)) return papers[index];
    const auto found = faces.find(set);
    if (found != faces.end()) return found->second;
    return faces.emplace(set, paintLater(index, set, false)).first->second;
  }

  /// Begins a movement, or a still pose when it is null. `wanted` is false for the standing after another movement.
  void begin(const Movement* next, bool loop, bool wanted = true) {
    ++played;
    asked = wanted;
    movement = next;
    loops = loop || (next && next->loops);
    step = 0;
    inStep = elapsed = 0;
    from = pose;
    weaponThrown = false;
    moments.clear();
    if (next) setFaceOf(next->steps.front());
  }

  /// Calls back for the moments since `before`. A callback may play another movement, which cancels the others.
  void tellMoments(float before) {
    std::vector<std::function<void()>> due;
    for (const Moment& moment : moments)
      if (moment.seconds > before && moment.seconds <= elapsed) due.push_back(moment.callback);
    const int now = played;
    for (const auto& callback : due)
      if (played == now) callback();
  }

  /// Goes on within the present step. `seconds` must be less than the step still takes.
  void moveOn(float seconds) {
    const Movement::Step& now = movement->steps[step];
    const float before = elapsed;
    inStep += seconds;
    elapsed += seconds;
    pose = from.blended(now.pose, now.ease(inStep / now.seconds));
    tellMoments(before);
  }

  /// Ends the present step and goes to the next one. A callback may play another movement; then nothing more is told of
  /// this one.
  void endStep() {
    const Movement::Step& done = movement->steps[step];
    const int now = played;
    const float before = elapsed;
    elapsed += done.seconds - inStep;
    inStep = 0;
    pose = from = done.pose;
    puppet->place(pose, joints);
    tellMoments(before);
    if (played != now) return;
    throwWeapon(done);
    const bool last = ++step == movement->steps.size();
    if (last) step = 0;
    if (last && loops) elapsed = 0;
    if (!last || loops) setFaceOf(movement->steps[step]);
    if (!done.cue.empty()) cued(done.cue);
    if (played == now && last && asked) end();
  }

  void throwWeapon(const Movement::Step& done) {
    weaponThrown = done.cue == "act" && puppet->throws();
    if (!weaponThrown) return;
    for (const Layer& layer : puppet->layers())
      if (layer.part == Layer::Part::Weapon) flights.push_back({placed(layer)});
  }

  void end() {
    if (!loops) {
      const bool upright = movement != puppet->movement("down");
      begin(upright ? puppet->movement("stand") : nullptr, upright, false);
    }
    ended();
  }

  bool shows(const Layer& layer) const {
    if (layer.part == Layer::Part::Weapon) return !weaponThrown && !withoutWeapon;
    return layer.part != Layer::Part::OffHand || !withoutOffHand;
  }

  void setFaceOf(const Movement::Step& now) {
    eyes = now.eyes;
    mouth = now.mouth;
  }

  /// Where a layer stands now, in the figure's space, y downwards.
  Transform placed(const Layer& layer) const {
    Transform place = puppet->placeOf(layer, joints, pose);
    place.tx *= scale;
    place.ty *= scale;
    return place;
  }
};

Figure::Figure(std::string_view id, float scale) : _state(std::make_unique<State>(id, scale)) {
  _state->begin(_state->puppet->movement("stand"), true, false);
  // Figures begin at different moments, so that a crowd doesn't move in step.
  _state->inStep = _state->random() * 0.8f;
  needUpdates(true);
}

Figure::~Figure() = default;

void Figure::play(std::string_view animation, bool loop) {
  const Movement* movement = _state->puppet->movement(movementOf(*_state->puppet, animation));
  _state->name = animation;
  _state->begin(movement, loop);
}

const std::string& Figure::id() const { return _state->puppet->id(); }
const std::string& Figure::animation() const { return _state->name; }
std::string Figure::movement() const {
  const std::string_view name = movementOf(*_state->puppet, _state->name);
  return std::string(name == "unique" ? _state->puppet->unique() : name);
}
bool Figure::playing() const { return _state->movement != nullptr; }
float Figure::elapsed() const { return _state->elapsed; }
void Figure::setSpeed(float factor) { _state->speed = std::max(0.0f, factor); }
float Figure::speed() const { return _state->speed; }
void Figure::setTempo(std::shared_ptr<const Tempo> tempo) { _state->tempo = std::move(tempo); }
void Figure::setTarget(Vec2 target) { _state->target = target; }
float Figure::height() const { return _state->puppet->height() * _state->scale; }
Connection Figure::onEnd(std::function<void()> callback) { return _state->ended.connect(std::move(callback)); }
Connection Figure::onCue(std::function<void(std::string_view)> callback) {
  return _state->cued.connect(std::move(callback));
}

float Figure::duration(std::string_view animation) const {
  const Movement* movement = _state->puppet->movement(movementOf(*_state->puppet, animation));
  return movement ? movement->duration() : 0;
}

void Figure::setPose(std::string_view pose) {
  const Movement::Step still = _state->puppet->pose(pose);
  _state->begin(nullptr, false);
  _state->name = pose;
  _state->pose = still.pose;
  _state->setFaceOf(still);
  _state->puppet->place(_state->pose, _state->joints);
}

void Figure::freezeAt(std::string_view animation, float seconds) {
  State& state = *_state;
  const Movement* movement = state.puppet->movement(movementOf(*state.puppet, animation));
  state.begin(nullptr, false);
  state.name = animation;
  if (!movement) return;
  for (const Movement::Step& step : movement->steps) {
    state.setFaceOf(step);
    state.pose =
        state.from.blended(step.pose, step.ease(std::clamp(seconds / std::max(step.seconds, 1e-3f), 0.0f, 1.0f)));
    if (seconds < step.seconds) break;
    seconds -= step.seconds;
    state.from = step.pose;
  }
  state.puppet->place(state.pose, state.joints);
}

void Figure::atMoment(float seconds, std::function<void()> callback) {
  _state->moments.push_back({std::max(seconds, 1e-4f), std::move(callback)});
}

void Figure::setShown(std::string_view part, bool shown) {
  if (part == "weapon") _state->withoutWeapon = !shown;
  if (part == "off") _state->withoutOffHand = !shown;
}

void Figure::setFace(std::string_view eyes, std::string_view mouth) {
  _state->ownEyes = eyes;
  _state->ownMouth = mouth;
}

Vec2 Figure::joint(std::string_view name) const {
  const Puppet& puppet = *_state->puppet;
  std::size_t index = puppet.joint(name);
  if (index == puppet.joints().size()) {
    for (const Layer& layer : puppet.layers()) {
      if (name == "weapon" && layer.part == Layer::Part::Weapon) index = layer.joint;
    }
  }
  if (index == puppet.joints().size()) return {};
  const Transform& at = _state->joints[index];
  return {at.tx * _state->scale, -at.ty * _state->scale};
}

std::unique_ptr<Node> Figure::clone() const {
  auto copy = std::make_unique<Figure>(_state->puppet->id(), _state->scale);
  copyTo(*copy);
  copy->setFace(_state->ownEyes, _state->ownMouth);
  copy->_state->withoutWeapon = _state->withoutWeapon;
  copy->_state->withoutOffHand = _state->withoutOffHand;
  if (_state->movement) {
    copy->play(_state->name, _state->loops);
  } else {
    copy->setPose(_state->name);
  }
  return copy;
}

void Figure::update(float seconds) {
  State& state = *_state;
  seconds *= state.speed * (state.tempo ? state.tempo->speed : 1);
  state.untilBlink -= seconds;
  if (state.untilBlink <= 0) state.untilBlink = 3 + 2 * state.random();
  for (State::Flight& flight : state.flights) flight.seconds += seconds;
  std::erase_if(state.flights, [](const State::Flight& flight) { return flight.seconds >= kFlightSeconds; });

  // Several steps may end within one slow frame. Each still calls its listeners.
  for (int guard = 0; state.movement && guard < 64; ++guard) {
    const float left = state.movement->steps[state.step].seconds - state.inStep;
    if (seconds < left) {
      state.moveOn(seconds);
      break;
    }
    seconds -= left;
    state.endStep();
  }
  state.puppet->place(state.pose, state.joints);
}

void Figure::draw(Renderer& renderer, const Transform& world, const Look& look) {
  State& state = *_state;
  const std::vector<Layer>& layers = state.puppet->layers();
  const auto put = [&](const Picture& picture, const PaintedLayer& painted, const Transform& place) {
    const Transform turn = turned({place.tx, place.ty}, angleOf(place) - painted.angle);
    const Rect area{painted.area.x, -painted.area.top(), painted.area.width, painted.area.height};
    renderer.picture(picture, area, world * flipped(turn), look);
  };

  // The rod that holds the figure up, from the hip to the slit in the ground.
  const Transform& hip = state.joints.front();
  const Vec2 rod{hip.tx * state.scale, hip.ty * state.scale};
  const float width = Puppet::kRodEdge * state.scale;
  renderer.picture(state.rod, {-width / 2, 0, width, rod.length()},
                   world * flipped(turned({}, std::atan2(rod.x, -rod.y) * kDegrees)), look);

  for (std::size_t i = 0; i < layers.size(); ++i) {
    if (state.papers[i].under && state.shows(layers[i]))
      put(state.papers[i].under, state.papers[i], state.placed(layers[i]));
  }
  for (std::size_t i = 0; i < layers.size(); ++i) {
    if (!state.shows(layers[i])) continue;
    const PaintedLayer& painted = state.shownLayer(i);
    put(painted.face, painted, state.placed(layers[i]));
  }
  for (const State::Flight& flight : state.flights) {
    const float share = flight.seconds / kFlightSeconds;
    const Vec2 from{flight.from.tx, flight.from.ty}, to{state.target.x, -state.target.y};
    const Vec2 at =
        from + (to - from) * share - Vec2{0, 40 * state.scale * std::sin(share * std::numbers::pi_v<float>)};
    for (std::size_t i = 0; i < layers.size(); ++i) {
      if (layers[i].part == Layer::Part::Weapon)
        put(state.papers[i].face, state.papers[i], turned(at, angleOf(flight.from) + 360 * share));
    }
  }
}

std::unique_ptr<Node> makePortrait(std::string_view id, float diameter, Color ring) {
  const std::string hero(art::Puppet::of(id)->id());
  const std::string key =
      "portrait/" + hero + "/" + numberText(diameter) + "/" + numberText(ring.r * 65536 + ring.g * 256 + ring.b);
  const Size size{diameter * art::kPortraitWidth, diameter * art::kPortraitHeight};
  auto window = std::make_unique<Node>();
  window->setSize({diameter, diameter});
  window
      ->make<Sprite>(
          Pictures::bake(key, size, [=](float scale) { return art::paintPortrait(hero, diameter, ring, scale); }))
      .setAnchor({0.5f, 0})
      .setPosition(diameter / 2, 0);
  return window;
}

}  // namespace qel
