/*
 * Keeps a tree of nodes in which each parent owns its children, sorted by z, and works out where
 * and how they are drawn. Entering and leaving a stage spread from a node to its children. A
 * removed node is unhooked at once but handed to a list that is freed later, so code still running
 * inside it keeps a living object. Setters of place only mark the transform as stale until it is
 * next asked for, and changed layouts are queued on the stage. Nodes with actions or updates are
 * kept on a stage list of their own.
 */
#include "engine/Node.h"

#include <cxxabi.h>

#include <algorithm>
#include <numbers>
#include <stdexcept>

#include "engine/Action.h"
#include "engine/Renderer.h"
#include "engine/Stage.h"

namespace qel {
namespace {

// The tag of the action that showPressed() runs
constexpr int kPressTag = 7302;

/// Nodes that were removed while they stood on no stage. Whichever stage ends its frame next frees them.
std::vector<std::unique_ptr<Node>>& removedOffStage() {
  static std::vector<std::unique_ptr<Node>> nodes;
  return nodes;
}

/// The sine and cosine of an angle in degrees. Exact at right angles, so that turned papers stay as sharp as upright
/// ones, and much quicker than the general functions.
inline void sineAndCosine(float degrees, float& sine, float& cosine) {
  // Rounds to the nearest quarter turn, so that the rest lies within 45 degrees, where the short
  // series below are close enough. At a right angle the rest is 0, and the series give exactly 0
  // and 1.
  const int quarters = static_cast<int>(degrees * (1 / 90.0f) + (degrees < 0 ? -0.5f : 0.5f));
  const float x = (degrees - static_cast<float>(quarters) * 90) * (std::numbers::pi_v<float> / 180);
  const float x2 = x * x, x4 = x2 * x2;
  const float s = x * ((1 - x2 * (1 / 6.0f)) + x4 * (1 / 120.0f - x2 * (1 / 5040.0f)));
  const float c = (1 - x2 * 0.5f) + x4 * ((1 / 24.0f - x2 * (1 / 720.0f)) + x4 * (1 / 40320.0f));
  // Each quarter turn swaps sine and cosine and changes a sign. For 100 degrees there is one
  // quarter and a rest of 10: the sine is the cosine of 10, 0.985, and the cosine is minus the
  // sine of 10, -0.174.
  const bool odd = quarters & 1;
  const float first = odd ? c : s, second = odd ? s : c;
  sine = quarters & 2 ? -first : first;
  cosine = (quarters + 1) & 2 ? -second : second;
}

}  // namespace

// One started action. The run lies behind a pointer, so it stays where it is when the list grows
// while the run is at work.
struct Node::Running {
  std::unique_ptr<Action::Run> run;
  int tag = 0;
  // The frame in which the action was started. It begins to move in the next one.
  std::uint64_t startedIn = 0;
  // The action has ended and is removed at the end of the step.
  bool over = false;
};

Node::Node() = default;

Node::~Node() = default;

// --- the tree

Node::Extras& Node::extras() {
  if (!_extras) _extras = std::make_unique<Extras>();
  return *_extras;
}

Node& Node::insert(std::unique_ptr<Node> child) {
  Node& added = *child;
  // The new child goes in front of the first one with a greater z, so behind its equals. Its _z
  // must therefore be set before this call.
  const auto place = std::upper_bound(_children.begin(), _children.end(), added._z,
                                      [](int z, const std::unique_ptr<Node>& other) { return z < other->_z; });
  _children.insert(place, std::move(child));
  added._parent = this;
  layoutChanged();
  return added;
}

Node& Node::add(std::unique_ptr<Node> child, int z, int tag) {
  if (!child) throw std::invalid_argument("Node::add: no child was given to \"" + _name + "\"");
  child->_z = z;
  if (tag) child->_tag = tag;
  Node& added = insert(std::move(child));
  if (_stage) added.enter(*_stage);
  return added;
}

// Needs a parent. Ownership goes to the caller and _stage is left as it is, which lets setZ() and
// moveTo() shift a node within its stage without onExit() and onEnter().
std::unique_ptr<Node> Node::takeOut() {
  auto& siblings = _parent->_children;
  const auto place = std::ranges::find_if(siblings, [this](const auto& node) { return node.get() == this; });
  std::unique_ptr<Node> self = std::move(*place);
  siblings.erase(place);
  if (_visible) _parent->layoutChanged();
  _parent = nullptr;
  return self;
}

void Node::refuseIfPart() const {
  if (_isPart)
    throw std::logic_error("Node: \"" + _name + "\" is a part of \"" + _parent->_name + "\" and can't leave it");
}

void Node::remove() {
  if (!_parent) return;
  refuseIfPart();
  Stage* stage = _stage;
  std::unique_ptr<Node> self = takeOut();
  // Callbacks are gathered first and called once the whole subtree has left, so none of them meets
  // a tree that is half on the stage.
  std::vector<std::function<void()>> callbacks;
  leave(callbacks);
  for (const auto& callback : callbacks) callback();
  silenceAll();
  (stage ? stage->_removed : removedOffStage()).push_back(std::move(self));
}

void Node::removeChildren() {
  const auto last = [this] {
    return std::find_if(_children.rbegin(), _children.rend(), [](const auto& child) { return !child->_isPart; });
  };
  // The last child is searched anew each time, because a node that leaves may take others with it.
  for (auto child = last(); child != _children.rend(); child = last()) (*child)->remove();
}

std::unique_ptr<Node> Node::detach() {
  if (!_parent) throw std::logic_error("Node::detach: \"" + _name + "\" has no parent");
  refuseIfPart();
  std::unique_ptr<Node> self = takeOut();
  std::vector<std::function<void()>> callbacks;
  leave(callbacks);
  for (const auto& callback : callbacks) callback();
  return self;
}

void Node::moveTo(Node& parent, int z) {
  if (parent.standsIn(*this)) throw std::logic_error("Node::moveTo: \"" + _name + "\" can't become a child of itself");
  if (!_parent) throw std::logic_error("Node::moveTo: \"" + _name + "\" has no parent that owns it");
  refuseIfPart();
  // Only a change of stage needs the full way out and in. Otherwise the node just changes its
  // parent and keeps its exit callbacks.
  if (_stage != parent._stage) {
    parent.add(detach(), z);
    return;
  }
  std::unique_ptr<Node> self = takeOut();
  _z = z;
  parent.insert(std::move(self));
}

void Node::enter(Stage& stage) {
  _stage = &stage;
  // Without a stage layoutChanged() can only set the flag. It is cleared and the call repeated
  // here, because a flag still set would make layoutChanged() return before it puts the layout on
  // the stage's list.
  if (std::exchange(_layoutDirty, false)) layoutChanged();
  updateActive();
  onEnter();
  // onEnter() may add children, and those have entered already through add(). So the loop goes by
  // index and passes over children that are on this stage.
  for (std::size_t i = 0; i < _children.size(); ++i)
    if (_children[i]->_stage != &stage) _children[i]->enter(stage);
}

void Node::leave(std::vector<std::function<void()>>& callbacks) {
  if (!_stage) return;
  // Needs _stage, so it comes before that is cleared. The children leave before onExit(), and
  // their callbacks are gathered before this node's.
  _stage->forget(*this);
  _stage = nullptr;
  for (std::size_t i = 0; i < _children.size(); ++i) _children[i]->leave(callbacks);
  onExit();
  if (_extras) {
    std::move(_extras->exitCallbacks.begin(), _extras->exitCallbacks.end(), std::back_inserter(callbacks));
    _extras->exitCallbacks.clear();
  }
}

void Node::silenceAll() {
  silence();
  for (const auto& child : _children) child->silenceAll();
}

Node& Node::setName(std::string_view name) {
  _name = name;
  return *this;
}

Node& Node::setTag(int tag) {
  _tag = tag;
  return *this;
}

Node& Node::setZ(int z) {
  if (z == _z) return *this;
  if (Node* parent = _parent) {
    std::unique_ptr<Node> self = takeOut();
    _z = z;
    parent->insert(std::move(self));
  }
  _z = z;
  return *this;
}

// A direct child of that name wins over one inside a nameless child, even when the nameless one
// comes first.
Node* Node::childNamed(std::string_view name) {
  for (const auto& child : _children)
    if (child->_name == name) return child.get();
  for (const auto& child : _children)
    if (child->_name.empty())
      if (Node* found = child->childNamed(name)) return found;
  return nullptr;
}

// "main.btn_ok" looks up "main" here, then "btn_ok" in what was found. An empty path gives this
// node itself, which is why find() turns it away first.
Node* Node::followPath(std::string_view path) {
  Node* at = this;
  while (at && !path.empty()) {
    const std::size_t dot = path.find('.');
    at = at->childNamed(path.substr(0, dot));
    path = dot == std::string_view::npos ? std::string_view() : path.substr(dot + 1);
  }
  return at;
}

// Goes down level by level, so the match nearest to this node wins.
Node* Node::searchDeeper(std::string_view path) {
  std::vector<Node*> level{this};
  while (!level.empty()) {
    std::vector<Node*> next;
    for (Node* node : level)
      for (const auto& child : node->_children) {
        if (Node* found = child->followPath(path)) return found;
        next.push_back(child.get());
      }
    level = std::move(next);
  }
  return nullptr;
}

Node* Node::find(std::string_view path) {
  if (path.empty()) return nullptr;
  if (Node* found = followPath(path)) return found;
  // A child of the first name is here, so the rest of the path is missing. A node elsewhere would be a wrong answer.
  if (followPath(path.substr(0, path.find('.')))) return nullptr;
  return searchDeeper(path);
}

Node* Node::findByTag(int tag) {
  for (const auto& child : _children)
    if (child->_tag == tag) return child.get();
  return nullptr;
}

Node& Node::child(std::string_view path) {
  Node* found = find(path);
  if (!found) throwMissingNode(*this, path, nullptr);
  return *found;
}

bool Node::standsIn(const Node& above) const {
  const Node* at = this;
  while (at && at != &above) at = at->_parent;
  return at != nullptr;
}

std::string pathOf(const Node& node) {
  std::string path;
  for (const Node* at = &node; at; at = at->parent())
    if (!at->name().empty() && at->name() != "root") path = at->name() + (path.empty() ? "" : "." + path);
  return path;
}

void throwMissingNode(const Node& from, std::string_view path, const char* expected) {
  std::string message = path.empty() ? "\"" + pathOf(from) + "\" is no node"
                                     : "No node \"" + std::string(path) + "\" below \"" + from.name() + "\"";
  if (expected) {
    int status = 0;
    // The readable name is allocated with malloc, so it must go to free(). On failure it is null
    // and the raw name is used.
    char* readable = abi::__cxa_demangle(expected, nullptr, nullptr, &status);
    message += std::string(" that is a ") + (readable ? readable : expected);
    std::free(readable);
  }
  for (const Node* node = &from; node; node = node->parent())
    if (!node->origin().empty()) {
      message += " in " + std::string(node->origin());
      break;
    }
  throw std::runtime_error(message);
}

// --- place

void Node::setLayoutRules(std::shared_ptr<const LayoutRules> rules) { extras().rules = std::move(rules); }

void Node::setLaidSize(Size size) {
  // setSize() marks the size as given by code, so the former mark is restored for a size that
  // comes from a layout.
  const bool before = _isSizedByCode;
  setSize(size);
  _isSizedByCode = before;
}

void Node::setLaidPosition(Vec2 position, bool always) {
  // A position that differs from the last laid one was set by code. Laid at (10, 0) and then moved
  // to (12, 0), the node ignores a new (20, 0) until returnToLayout() clears `laid`.
  if (!always && extras().laid && _position != extras().laidAt) return;
  setPosition(position);
  extras().laid = true;
  extras().laidAt = position;
}

void Node::returnToLayout() {
  if (!_extras) return;
  _extras->laid = false;
  layoutChanged();
}

void Node::layoutChanged() {
  if (LayoutPause::on) return;
  Node* top = nullptr;
  // Climbs as long as there are layout rules, because a change inside may shift everything up to
  // the outermost layout. Only that top node is marked, once until the mark is cleared.
  for (Node* node = layoutRules() ? this : _parent; node && node->layoutRules(); node = node->_parent) top = node;
  if (!top || top->_layoutDirty) return;
  top->_layoutDirty = true;
  if (top->_stage) top->_stage->_changedLayouts.push_back(top);
}

Node& Node::setPosition(Vec2 position) {
  _position = position;
  _transformDirty = true;
  return *this;
}

Node& Node::setAnchor(Vec2 anchor) {
  _anchor = anchor;
  _transformDirty = true;
  return *this;
}

Node& Node::setSize(Size size) {
  // Set even when the size stays the same, because from now on layouts must leave it alone.
  _isSizedByCode = true;
  if (size == _size) return *this;
  _size = size;
  _transformDirty = true;
  layoutChanged();
  return *this;
}

Node& Node::setScale(Vec2 scale) {
  _scale = scale;
  _transformDirty = true;
  return *this;
}

Node& Node::setSkew(Vec2 degrees) {
  _skew = degrees;
  _transformDirty = true;
  return *this;
}

void Node::setFlippedX(bool flipped) {
  _flippedX = flipped;
  _transformDirty = true;
}

const Transform& Node::transform() const {
  if (!_transformDirty) return _transform;
  float sine = 0, cosine = 1, upSine = 0, upCosine = 1;
  if (_rotation != 0 || _skew != Vec2{}) {
    // The skew turns the two axes apart: the x axis by skew.y, the y axis by skew.x.
    sineAndCosine(_rotation + _skew.y, sine, cosine);
    sineAndCosine(_rotation + _skew.x, upSine, upCosine);
  }
  _transformDirty = false;
  const float a = cosine * _scale.x, b = -sine * _scale.x, c = upSine * _scale.y, d = upCosine * _scale.y;
  const float x = _anchor.x * _size.width, y = _anchor.y * _size.height;
  // Moves the anchor onto the position. A node of 100 by 40 with anchor (0.5, 0.5) at (200, 100)
  // starts at (150, 80) when it isn't turned or scaled.
  _transform = {a, b, c, d, _position.x - a * x - c * y, _position.y - b * x - d * y};
  if (_flippedX) _transform = _transform * Transform{-1, 0, 0, 1, _size.width, 0};
  return _transform;
}

Transform Node::worldTransform() const {
  Transform world = transform();
  for (const Node* above = _parent; above; above = above->_parent) world = above->transform() * world;
  return world;
}

Rect Node::bounds() const { return transform().bounds({0, 0, _size.width, _size.height}); }

Rect Node::worldBounds() const { return worldTransform().bounds({0, 0, _size.width, _size.height}); }

// --- looks

Node& Node::setVisible(bool visible) {
  if (visible == _visible) return *this;
  _visible = visible;
  layoutChanged();
  return *this;
}

bool Node::shown() const {
  for (const Node* node = this; node; node = node->_parent)
    if (!node->_visible) return false;
  return _stage != nullptr;
}

void Node::looksChanged() {
  // Must cover everything that drawInParent() puts into a look, and each setter of such a value
  // has to call this; otherwise drawing takes the short way and leaves the change out.
  _plainLook = _opacity >= 255 && _brightness == 0 && !_gray && _blend == Blend::Normal && _color == Color{} &&
               _colorTransform.isIdentity();
}

Node& Node::setOpacity(float opacity) {
  _opacity = std::clamp(opacity, 0.0f, 255.0f);
  looksChanged();
  return *this;
}

Node& Node::setColor(Color color) {
  _color = color;
  looksChanged();
  return *this;
}

Node& Node::setColorTransform(const ColorTransform& transform) {
  _colorTransform = transform;
  looksChanged();
  return *this;
}

Node& Node::setGray(bool gray) {
  _gray = gray;
  looksChanged();
  return *this;
}

Node& Node::setBrightness(float offset) {
  _brightness = offset;
  looksChanged();
  return *this;
}

Node& Node::setBlend(Blend blend) {
  _blend = blend;
  looksChanged();
  return *this;
}

void Node::drawInParent(Renderer& renderer, const Transform& parent, const Look& look) {
  if (!_visible) return;
  if (_plainLook) return drawTree(renderer, parent * transform(), look);
  const float light = _brightness / 255;
  // Brightness is added to the colours but not to alpha: -26 gives about -0.1. Opacity multiplies
  // alpha: 51 leaves 0.2 of it.
  const ColorTransform tint{{_color.r / 255, _color.g / 255, _color.b / 255, _color.a / 255 * _opacity / 255},
                            {light, light, light, 0}};
  const Look own{look.colors * _colorTransform * tint, _gray ? 1 : look.gray,
                 _blend == Blend::Normal ? look.blend : _blend};
  if (own.colors.mults.w <= 0 && own.colors.offsets.w <= 0) return;
  drawTree(renderer, parent * transform(), own);
}

void Node::drawTree(Renderer& renderer, const Transform& world, const Look& look) {
  std::size_t next = 0;
  for (; next < _children.size() && _children[next]->_z < 0; ++next)
    _children[next]->drawInParent(renderer, world, look);
  draw(renderer, world, look);
  for (; next < _children.size(); ++next) _children[next]->drawInParent(renderer, world, look);
}

// --- life

void Node::run(Action action) {
  // An action started while the stage is stepping carries the present frame, which stepActions()
  // passes over, so it makes its first step in a later one.
  const std::uint64_t now = _stage && _stage->_stepping ? _stage->_frame : 0;
  auto run = action.start(*this);
  _running.push_back({std::move(run), action.tag(), now});
  updateActive();
}

void Node::stopActions() {
  // Whoever stops the movements of a node that was just tapped doesn't mean to leave it dark.
  if (std::ranges::any_of(_running, [](const Running& running) { return running.tag == kPressTag; })) setBrightness(0);
  // An action may stop all others and itself from within, so the run that is at work stays until it returns.
  if (_stepping) {
    for (Running& running : _running) running.over = true;
    return;
  }
  _running.clear();
  updateActive();
}

void Node::stopActionsByTag(int tag) {
  if (_stepping) {
    for (Running& running : _running)
      if (running.tag == tag) running.over = true;
    return;
  }
  std::erase_if(_running, [tag](const Running& running) { return running.tag == tag; });
  updateActive();
}

bool Node::hasActions() const {
  return std::ranges::any_of(_running, [](const Running& running) { return !running.over; });
}

void Node::stepActions(float seconds) {
  if (_running.empty()) return;
  _stepping = true;
  // Actions that are started meanwhile wait for the next frame.
  const std::size_t count = _running.size();
  // A step may start actions, which can move the list, or take the node off its stage. So the loop
  // goes by index and ends as soon as _stage is null.
  for (std::size_t i = 0; i < count && _stage; ++i) {
    if (_running[i].over || _running[i].startedIn == _stage->_frame) continue;
    Action::Run& run = *_running[i].run;
    if (run.step(*this, seconds) >= 0) _running[i].over = true;
  }
  _stepping = false;
  std::erase_if(_running, [](const Running& running) { return running.over; });
}

void Node::setPaused(bool paused) { _paused = paused; }

bool Node::isPaused() const {
  for (const Node* node = this; node; node = node->_parent)
    if (node->_paused) return true;
  return false;
}

void Node::atExit(std::function<void()> callback) { extras().exitCallbacks.push_back(std::move(callback)); }

Stage* Node::stage() const { return _stage; }

void Node::needUpdates(bool needed) {
  _needsUpdates = needed;
  updateActive();
}

void Node::updateActive() {
  // Without a stage there is no list to join; enter() calls this again. _activeAt keeps repeated
  // calls from adding the node twice.
  if (!_stage) return;
  const bool active = _needsUpdates || !_running.empty();
  if (active && _activeAt < 0) _stage->activate(*this);
  if (!active && _activeAt >= 0) _stage->deactivate(*this);
}

namespace {

/// Darkens a node that can be tapped while a finger lies on it. Nodes that take most of the screen's width stay as they
/// are, because they only catch taps.
void showPressed(Node& node, Touch::Phase phase) {
  if (phase == Touch::Phase::Moved || !node.stage() || node.size().width > node.stage()->size().width * 0.7f) return;
  // Stops a fade that is still running, or it would brighten the node under the finger.
  node.stopActionsByTag(kPressTag);
  if (phase == Touch::Phase::Began)
    node.setBrightness(-26);
  else
    node.run(brightnessTo(0.12f, 0).tagWith(kPressTag));
}

}  // namespace

bool Node::onTouch(const Touch& touch) {
  if (!hasTouchListeners()) return false;
  if (touch.phase == Touch::Phase::Began) _extras->isTapCanceled = false;
  if (_extras->tapped.hasListeners()) showPressed(*this, touch.phase);
  // Found out before the listeners run, because they may move or resize the node. They may also
  // silence it or cancel the tap, which is checked after them.
  const bool released = touch.phase == Touch::Phase::Ended && hits(fromWorld(touch.at));
  _extras->touched(*this, touch);
  if (released && !silenced() && !isTapCanceled()) _extras->tapped();
  return true;
}

void Node::tap() {
  const Rect area = worldBounds();
  Touch touch{-1, Touch::Phase::Began, area.center(), area.center(), area.center()};
  // Calls the listeners directly, without onTouch(), so nothing darkens and cancelTap() has no
  // say. A listener may remove the node, hence the checks between the calls.
  touched()(*this, touch);
  touch.phase = Touch::Phase::Ended;
  if (!silenced()) touched()(*this, touch);
  if (!silenced()) tapped()();
}

bool Node::hits(Vec2 point) const { return Rect{0, 0, _size.width, _size.height}.contains(point); }

std::unique_ptr<Node> Node::clone() const {
  // Makes a plain Node; a derived class has to override this, or its copies lose their kind.
  auto copy = std::make_unique<Node>();
  copyTo(*copy);
  return copy;
}

// Values are copied one by one, so a new member has to be added here. Listeners, exit callbacks
// and the pause are left out, and so is the laid position: the next layout places the copy even
// where code had moved the original.
void Node::copyTo(Node& copy) const {
  copy._name = _name;
  copy._tag = _tag;
  copy._z = _z;
  copy._position = _position;
  copy._anchor = _anchor;
  copy._size = _size;
  copy._scale = _scale;
  copy._skew = _skew;
  copy._rotation = _rotation;
  copy._flippedX = _flippedX;
  copy._transformDirty = true;
  copy._visible = _visible;
  copy._touchable = _touchable;
  copy._swallows = _swallows;
  copy._costly = _costly;
  copy._isSizedByCode = _isSizedByCode;
  copy._opacity = _opacity;
  copy._brightness = _brightness;
  copy._gray = _gray;
  copy._color = _color;
  copy._colorTransform = _colorTransform;
  copy._blend = _blend;
  copy._plainLook = _plainLook;
  if (_extras) {
    copy.setOrigin(_extras->origin);
    copy.setCustomProperty(_extras->customProperty);
    copy._extras->rules = _extras->rules;
  }
  // The copied children are already in their places.
  const LayoutPause pause;
  copy._layoutDirty = _layoutDirty;
  for (const auto& child : _children) copy.add(child->clone(), child->_z)._isPart = child->_isPart;
}

void Node::freeRemovedOffStage() {
  // A destructor may remove further nodes.
  while (!removedOffStage().empty()) {
    // The nodes are freed from a list of their own, so that what their destructors remove goes
    // into the emptied one and is freed in the next round.
    const auto freed = std::move(removedOffStage());
    removedOffStage().clear();
  }
}

}  // namespace qel
