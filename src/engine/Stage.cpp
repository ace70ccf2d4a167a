/*
 * Runs the frames of a scene tree and brings touches, mouse and keys to its nodes. step() advances
 * ages, scheduler and active nodes, then places changed layouts, frees removed nodes and runs the
 * frame-end callbacks. touch() notes a press, finds the nodes under it and remembers in _held who
 * took it, so that later phases go straight to them. Presses also feed _protections and the burst,
 * which decide whether a node that has just appeared may answer. As handlers can remove nodes or
 * change these lists, the code walks copies or looks entries up again after each call, and
 * forget() clears the stage's pointers to a leaving node.
 */
#include "engine/Stage.h"

#include <algorithm>
#include <utility>

#include "engine/Action.h"
#include "engine/Device.h"
#include "engine/Fonts.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"

namespace qel {

namespace {
// In design pixels. A finger that moves further drags, and doesn't tap.
constexpr float kTapReach = 24;
// Seconds without a tap that end a burst of taps.
constexpr float kMoment = 0.35f;
// Seconds after which a new burst begins even when the taps go on without a pause.
constexpr float kLongestBurst = 2;
}  // namespace

Stage::Stage(Size visible)
    : _size(visible), _safeArea{0, 0, visible.width, visible.height}, _root(std::make_unique<Node>()) {
  _root->setName("root").setAnchor({0, 0}).setSize(visible);
  // The root enters in the body, when all members exist, because entering may already use the
  // stage.
  _root->enter(*this);
}

Stage::~Stage() {
  // The tree is taken down while the other members still live. Callbacks from leaving run after
  // the root has left, whereas those waiting for the frame's end are dropped.
  _root->removeChildren();
  std::vector<std::function<void()>> callbacks;
  _root->leave(callbacks);
  for (const auto& callback : callbacks) callback();
  _frameEndCallbacks.clear();
  while (!_removed.empty()) {
    const auto freed = std::move(_removed);
    _removed.clear();
  }
  Node::freeRemovedOffStage();
}

void Stage::resize(Size visible, Rect safeArea) {
  if (visible == _size && safeArea == _safeArea) return;
  _size = visible;
  _safeArea = safeArea;
  // The root has its new size before the signal, so listeners can measure by it.
  _root->setSize(visible);
  _resized();
}

void Stage::step(float seconds) {
  Pictures::deliver();
  Fonts::freeUnusedIfMany();
  cancelHidden();
  ++_frame;
  _stepping = true;
  _lastTap.age += seconds;
  _tapBefore.age += seconds;
  for (Finger& finger : _fingers) finger.held += seconds;
  _still += seconds;
  // An input method repeats taken text at once, so text that comes later is new.
  if (_still >= kMoment) _taken.clear();
  _burstAge += seconds;
  // Only stillness since the protection began counts. If the player has rested for 5 seconds and
  // the node appeared 0.1 seconds ago, the pause is 0.1.
  for (Protection& one : _protections) {
    one.age += seconds;
    one.longestStill = std::max(one.longestStill, std::min(_still, one.age));
  }
  // A node that was just pressed needs a pause of only 0.35 seconds, but its entry still stays
  // until the glance of 0.4 is over.
  std::erase_if(_protections,
                [](const Protection& one) { return one.longestStill >= one.reading() && one.age >= one.glance; });
  _scheduler.step(seconds);
  // A node that begins to move now does so from the next frame on.
  const std::size_t count = _active.size();
  for (std::size_t i = 0; i < count; ++i) {
    if (!_active[i] || _active[i]->isPaused()) continue;
    // Each call may take the node off the stage, and deactivate() then empties its slot, so the
    // slot is read anew before the next call. Indexes are used because activate() may move the
    // vector's storage.
    if (_active[i]->_needsUpdates) _active[i]->update(seconds);
    if (_active[i]) _active[i]->stepActions(seconds);
    if (_active[i]) _active[i]->updateActive();
  }
  _stepping = false;
  // Layouts follow the updates, so that draw() shows this frame's changes, and come before the
  // freeing, so that the pointers in the list still hold.
  adjustLayouts();
  endFrame();
}

void Stage::adjustLayouts() {
  // Placing nodes may tell others that they changed; those wait for the next frame.
  const auto changed = std::exchange(_changedLayouts, {});
  for (Node* node : changed) {
    // The mark goes first, so that the node can be marked again while it is being placed.
    node->_layoutDirty = false;
    adjustLayoutAround(*node);
  }
}

void Stage::endFrame() {
  // Closes the gaps without changing the order: A, null, B becomes A, B, and B's _activeAt goes
  // from 2 to 1. deactivate() would empty a wrong slot if that index weren't renewed.
  std::size_t kept = 0;
  for (Node* node : _active)
    if (node) {
      node->_activeAt = static_cast<int>(kept);
      _active[kept++] = node;
    }
  _active.resize(kept);

  // Freeing a node may remove others, which land in the emptied list and are freed in the next
  // round.
  while (!_removed.empty()) {
    const auto freed = std::move(_removed);
    _removed.clear();
  }
  Node::freeRemovedOffStage();
  if (_frameEndCallbacks.empty()) return;
  // The list is moved out first, so a callback that calls atFrameEnd() is heard at the end of the
  // next frame, not in this loop.
  const auto callbacks = std::move(_frameEndCallbacks);
  _frameEndCallbacks.clear();
  for (const auto& callback : callbacks) callback();
}

void Stage::draw(Renderer& renderer) { _root->drawInParent(renderer, {}, {}); }

void Stage::atFrameEnd(std::function<void()> callback) { _frameEndCallbacks.push_back(std::move(callback)); }

void Stage::activate(Node& node) {
  // The node must not be in the list yet: its older slot would stay, and it would be stepped twice
  // in a frame.
  node._activeAt = static_cast<int>(_active.size());
  _active.push_back(&node);
}

void Stage::deactivate(Node& node) {
  if (node._activeAt < 0) return;
  // The slot is emptied, not erased, so the indexes of the other nodes and the loop in step() stay
  // right. An index of -1 means that the node isn't listed, which makes a second call harmless.
  _active[static_cast<std::size_t>(node._activeAt)] = nullptr;
  node._activeAt = -1;
}

// Has to run before the node is freed, because the stage holds plain pointers. The text receivers
// are cast before comparing, since TextReceiver and Node are separate bases and their addresses in
// one object can differ.
void Stage::forget(Node& node) {
  deactivate(node);
  if (node._layoutDirty) std::erase(_changedLayouts, &node);
  for (TextReceiver** writer : {&_textReceiver, &_lastWriter})
    if (*writer && dynamic_cast<Node*>(*writer) == &node) *writer = nullptr;
  if (_hovered == &node) _hovered = nullptr;
  std::erase_if(_held, [&node](const Held& held) { return held.node == &node; });
  std::erase_if(_protections, [&node](const Protection& one) { return one.node == &node; });
}

// --- touches

void Stage::collectHits(Node& node, Vec2 pointInParent, std::vector<Node*>& hits) const {
  if (!node.visible() || !node.touchable()) return;
  const Transform& place = node.transform();
  // A node scaled to nothing has no inverse transform, and no point can hit it.
  if (std::abs(place.a * place.d - place.b * place.c) < 1e-9f) return;
  const Vec2 point = place.inverse()(pointInParent);
  const auto& children = node.children();
  const bool open = node.showsChildrenAt(point);
  // Both loops share this index and rely on children sorted by z. With children at z -1, 0 and 2
  // the hits come as 2, 0, the node itself, then -1, which is the topmost first.
  std::size_t i = children.size();
  if (open)
    for (; i > 0 && children[i - 1]->z() >= 0; --i) collectHits(*children[i - 1], point, hits);
  if (node.hits(point)) hits.push_back(&node);
  if (open)
    for (; i > 0; --i) collectHits(*children[i - 1], point, hits);
}

float Stage::Protection::reading() const { return wasPressed ? kMoment : kReading; }

// A node may have several entries at once. isProtected() asks whether any of them still holds, so
// the strictest one decides.
void Stage::protect(Node& node, float glance) { _protections.push_back({&node, glance}); }

void Stage::protectPressed(Node& node) {
  _protections.push_back({.node = &node, .glance = kGlance, .wasPressed = true});
}

void Stage::protectWords(Node& words) { _protections.push_back({.node = &words, .glance = kGlance, .areWords = true}); }

bool Stage::isProtected(const Node& node) const { return isProtected(node, node.costly()); }

bool Stage::isProtected(const Node& node, bool isCostly) const {
  // Take a glance of 0.4 and taps every 0.2 seconds. Until 0.4 nothing answers; a plain node
  // answers from 2.4 on, but a costly one waits until a pause has reached 0.35 or notePress() has
  // credited one.
  return std::ranges::any_of(_protections, [&](const Protection& one) {
    if (!node.standsIn(*one.node)) return false;
    if (one.age < one.glance) return true;
    return one.longestStill < kMoment && (isCostly || one.age < one.glance + kLongestBurst);
  });
}

bool Stage::isRead(const Node& node) const {
  // A node without any entry counts as read, as step() drops entries whose pause was long enough.
  return std::ranges::none_of(_protections, [&node](const Protection& one) {
    return one.longestStill < one.reading() && node.standsIn(*one.node);
  });
}

bool Stage::isProtectedAt(Vec2 at) const {
  std::vector<Node*> hits;
  collectHits(*_root, at, hits);
  return std::ranges::any_of(hits, [this](const Node* node) { return isProtected(*node); });
}

// Two taps for one target may each miss by 50 pixels in opposite directions, so only more than 100
// between them means another target.
bool Stage::isElsewhere(Vec2 at, const Tap& tap) { return (at - tap.at).length() > 2 * kTapMiss; }

void Stage::notePress(bool elsewhere, bool inTurn) {
  // A tap elsewhere credits a pause of 0.35 seconds, which lets even costly nodes answer touches,
  // yet Enter still waits for the 1.5 of reading(). A tap in turn only moves the age forward, so
  // costly nodes stay protected.
  for (Protection& one : _protections) {
    // The player hasn't seen the node yet, so neither this tap nor the rest of its burst can be meant for it.
    if (one.age < one.glance)
      one.longestStill = 0;
    else if (elsewhere && inTurn && !one.areWords && !one.wasPressed)
      // As after a long burst, all but costly nodes answer.
      one.age = std::max(one.age, one.glance + kLongestBurst);
    else if (elsewhere && !one.areWords)
      one.longestStill = std::max(one.longestStill, kMoment);
  }
  if (elsewhere || _still >= kMoment || _burstAge >= kLongestBurst) {
    ++_burst;
    _burstAge = 0;
  }
  // Reset last, because the test for a new burst needs the pause before this press.
  _still = 0;
}

bool Stage::beginTouch(const Touch& touch) {
  if (_textReceiver) _textReceiver->onTouchElsewhere(touch.at);
  std::vector<Node*> hits;
  collectHits(*_root, touch.at, hits);
  const Node* taker = nullptr;
  const Node* cover = nullptr;
  bool taken = false;
  for (Node* node : hits) {
    // A node above has removed this one.
    if (node->stage() != this) continue;
    // Once a node has taken the touch, only those around it that watch their children's touches
    // hear of it.
    if (taker && !(node->watchesChildTouches() && taker->standsIn(*node))) continue;
    if (cover && !cover->standsIn(*node)) continue;
    // A protected node counts as the taker without holding the touch. So the touch stops there,
    // and protection alone doesn't make the result true.
    if (isProtected(*node)) {
      if (!taker) taker = node;
      continue;
    }
    // The node holds the touch before it answers, so that it may claim the touch, or leave, while it does.
    _held.push_back({touch.id, node});
    if (node->onTouch(touch)) {
      taken = true;
      if (!taker && node->swallowing()) taker = node;
    } else {
      std::erase_if(_held, [&](const Held& held) { return held.touch == touch.id && held.node == node; });
    }
    // A cover counts even if it refused the touch: after it only nodes that contain it are asked.
    if (!cover && node->coversTouches()) cover = node;
  }
  return taken;
}

void Stage::cancelHidden() {
  const auto fingerOf = [this](const Held& held) { return std::ranges::find(_fingers, held.touch, &Finger::id); };
  const auto next = [&] {
    return std::ranges::find_if(
        _held, [&](const Held& held) { return !held.node->shown() && fingerOf(held) != _fingers.end(); });
  };
  // Searched anew each time, because the node may change the others.
  for (auto held = next(); held != _held.end(); held = next()) {
    // Finger and node are copied and the entry erased before the call, since the handler may
    // change both lists. Each round removes an entry, so the search ends.
    const Finger finger = *fingerOf(*held);
    Node* const node = held->node;
    _held.erase(held);
    node->onTouch({finger.id, Touch::Phase::Canceled, finger.at, finger.start, finger.at});
  }
}

bool Stage::touch(Touch touch) {
  cancelHidden();
  if (touch.phase == Touch::Phase::Began) {
    // For taps at A, B and A again, the third is elsewhere from B but back at the tap before, if
    // that ended less than 0.7 seconds ago. This must be found out before the tap history changes.
    const bool isBack = !isElsewhere(touch.at, _tapBefore) && _tapBefore.age < 2 * kMoment;
    notePress(isElsewhere(touch.at, _lastTap), isBack && touch.id != Touch::kMouse);
  }
  if (touch.phase != Touch::Phase::Moved) _still = 0;
  auto finger = std::ranges::find_if(_fingers, [&](const Finger& known) { return known.id == touch.id; });
  if (touch.phase == Touch::Phase::Began) {
    // The end of this finger's last touch never arrived.
    if (finger != _fingers.end()) {
      Touch lost = touch;
      lost.phase = Touch::Phase::Canceled;
      this->touch(lost);
    }
    // The finger is listed before the nodes hear of the touch, because claim() does nothing for an
    // unknown one.
    _fingers.push_back({touch.id, touch.at, touch.at});
    touch.start = touch.previous = touch.at;
    return beginTouch(touch);
  }
  if (finger == _fingers.end()) return false;
  touch.start = finger->start;
  touch.previous = finger->at;
  finger->at = touch.at;

  std::vector<Node*> nodes;
  for (const Held& held : _held)
    if (held.touch == touch.id) nodes.push_back(held.node);
  // Another finger has tapped elsewhere meanwhile, and may have chosen something else to pay for.
  const bool isOutdated = _lastTap.age < finger->held && isElsewhere(touch.start, _lastTap);
  // If this finger has been down for 1 second and another tapped far away 0.3 seconds ago, lifting
  // it buys nothing. The touch is canceled for all its nodes and doesn't count as a tap.
  if (touch.phase == Touch::Phase::Ended && isOutdated && std::ranges::any_of(nodes, &Node::costly))
    touch.phase = Touch::Phase::Canceled;
  const bool over = touch.phase != Touch::Phase::Moved;
  const bool tapped = touch.phase == Touch::Phase::Ended && (touch.at - touch.start).length() < kTapReach;
  // The finger's time is read before it is erased, and handlers already find this tap in
  // lastTap().
  if (tapped) _tapBefore = std::exchange(_lastTap, {touch.at, 0, finger->held});
  if (over) _fingers.erase(finger);
  for (Node* node : nodes) {
    const auto held =
        std::ranges::find_if(_held, [&](const Held& one) { return one.touch == touch.id && one.node == node; });
    // The node has left, or another node has claimed the touch.
    if (held == _held.end()) continue;
    if (over) _held.erase(held);
    node->onTouch(touch);
  }
  if (tapped) _tapped();
  return !nodes.empty();
}

void Stage::claim(int id, Node& node) {
  const auto finger = std::ranges::find_if(_fingers, [id](const Finger& known) { return known.id == id; });
  if (finger == _fingers.end()) return;
  const Touch canceled{id, Touch::Phase::Canceled, finger->at, finger->start, finger->at};
  std::vector<Node*> others;
  for (const Held& held : _held)
    if (held.touch == id && held.node != &node) others.push_back(held.node);
  // The others lose their entries before they are told, so the loop in touch() skips them if the
  // claim is made there. Once a finger is up, touch() has erased it and a claim has no effect.
  std::erase_if(_held, [id](const Held& held) { return held.touch == id; });
  _held.push_back({id, &node});
  for (Node* other : others)
    if (other->stage() == this) other->onTouch(canceled);
}

bool Stage::isTouched(const Node& node) const {
  // The finger is checked too, because touch() erases it before the entries of all its nodes are
  // gone.
  return std::ranges::any_of(_held, [&](const Held& one) {
    return one.node->standsIn(node) && std::ranges::find(_fingers, one.touch, &Finger::id) != _fingers.end();
  });
}

Node* Stage::holder(int touch) const {
  const auto held = std::ranges::find_if(_held, [touch](const Held& one) { return one.touch == touch; });
  return held == _held.end() ? nullptr : held->node;
}

// Each canceled touch erases its finger, which ends the loop. No tap is noted.
void Stage::cancelTouches() {
  while (!_fingers.empty()) touch({_fingers.back().id, Touch::Phase::Canceled, _fingers.back().at});
}

bool Stage::wheel(Vec2 at, Vec2 steps) {
  std::vector<Node*> hits;
  collectHits(*_root, at, hits);
  return std::ranges::any_of(hits, [&](Node* node) { return node->stage() == this && node->onWheel(steps); });
}

void Stage::hover(Vec2 at) {
  std::vector<Node*> hits;
  collectHits(*_root, at, hits);
  // _hovered is cleared before the call, so the handler already sees the new state. Below, a node
  // that refuses the mouse lets the next one beneath it try.
  if (_hovered && std::ranges::find(hits, _hovered) == hits.end()) std::exchange(_hovered, nullptr)->onHover(false);
  for (Node* node : hits) {
    if (node == _hovered) return;
    if (!node->onHover(true)) continue;
    if (Node* before = std::exchange(_hovered, node)) before->onHover(false);
    return;
  }
}

// --- keyboard

void Stage::setTextReceiver(TextReceiver* receiver, Rect area) {
  _textReceiver = receiver;
  // Losing the keyboard doesn't clear _lastWriter, so passKeyboard() can resume there.
  if (receiver) _lastWriter = receiver;
  _textArea = area;
}

void Stage::text(std::string_view characters) {
  leaveCoveredField();
  // The field has taken this text already. A long one comes in pieces.
  if (_taken.starts_with(characters)) {
    // After "hello" was taken over, the piece "hel" leaves "lo" to wait for. Text that doesn't
    // match drops the rest and is handled as new.
    _taken.erase(0, characters.size());
    return;
  }
  _taken.clear();
  // Writing counts as a press beside costly nodes, because the player looks at no price meanwhile.
  notePress(false);
  // The space bar of a Japanese input method comes without its key.
  if (!_textReceiver && characters == "\u3000") return key(Key::Space);
  // A blank gives the keyboard to no field, because the space bar may only have pressed a button.
  if (!_textReceiver && characters != " ") passKeyboard(false);
  if (_textReceiver) _textReceiver->onText(characters);
}

void Stage::composition(std::string_view characters) {
  // An empty text only says that composing has ended, so it counts as no press and leaves _taken
  // alone.
  if (!characters.empty()) {
    notePress(false);
    _taken.clear();
  }
  leaveCoveredField();
  if (!_textReceiver && !characters.empty()) passKeyboard(false);
  if (_textReceiver) _textReceiver->onComposition(characters);
}

void Stage::endComposing(std::string_view taken) {
  // Stored before the device is told, so that a repetition is recognised even if it comes at once.
  _taken = taken;
  Device::endComposing();
}

Stage::KeyAnswer Stage::offerKey(Node& node, Key key) {
  if (!node.visible() || !node.touchable()) return KeyAnswer::None;
  // Asked as if the node cost nothing, because the check for Enter below has its own, longer pause
  // for costly nodes. The key is stopped, so nothing beneath gets it.
  if (isProtected(node, false)) return KeyAnswer::Stopped;
  // Back costs the player nothing, so it needn't wait until he can have read a price.
  if (key != Key::Back && node.costly() && node.isPressedBy(key) && !isRead(node)) {
    // The unread node rocks instead of being pressed; repeated keys don't start a second movement
    // while one runs.
    if (!node.hasActions()) node.run(rock());
    return KeyAnswer::Stopped;
  }
  for (std::size_t i = node.children().size(); i > 0; --i)
    if (const KeyAnswer answer = offerKey(*node.children()[i - 1], key); answer != KeyAnswer::None) return answer;
  if (node.onKey(key)) return KeyAnswer::Taken;
  return node.stopsKeys() ? KeyAnswer::Stopped : KeyAnswer::None;
}

bool Stage::collectFields(Node& node, std::vector<TextReceiver*>& fields) const {
  if (!node.visible() || !node.touchable()) return false;
  // The walk goes from the topmost down and puts each field in front, so siblings A and B end up
  // as A, B, and a node stands before its children. A node that stops keys ends the walk.
  for (std::size_t i = node.children().size(); i > 0; --i)
    if (collectFields(*node.children()[i - 1], fields)) return true;
  if (auto* field = dynamic_cast<TextReceiver*>(&node)) fields.insert(fields.begin(), field);
  return node.stopsKeys();
}

bool Stage::reaches(const TextReceiver* field) const {
  // The pointer is only compared, so null simply isn't found; passKeyboard() relies on that for
  // _lastWriter.
  std::vector<TextReceiver*> fields;
  collectFields(*_root, fields);
  return std::ranges::find(fields, field) != fields.end();
}

void Stage::leaveCoveredField() {
  if (_textReceiver && !reaches(_textReceiver)) _textReceiver->leave();
}

void Stage::passKeyboard(bool back) {
  if (!_textReceiver && reaches(_lastWriter)) return _lastWriter->resume();
  std::vector<TextReceiver*> fields;
  collectFields(*_root, fields);
  if (fields.empty()) return;
  if (back) std::ranges::reverse(fields);
  // From the last of A, B, C the next is A. Backwards the list is C, B, A, so from A it goes to C.
  // Without a receiver the first of the list is taken.
  const auto now = std::ranges::find(fields, _textReceiver);
  TextReceiver* const next = now == fields.end() || now + 1 == fields.end() ? fields.front() : now[1];
  next->focus();
}

void Stage::key(Key key) {
  notePress(false);
  leaveCoveredField();
  if (key == Key::Tab) return passKeyboard(Device::shiftHeld());
  if (!_textReceiver && key == Key::Paste) passKeyboard(false);
  if (_textReceiver && _textReceiver->onKey(key)) return;
  // Back is used up by the warning, so the popup stays open. A key that a node merely stops
  // doesn't reach the signal below either.
  if (key == Key::Back && warnOfUnfinishedText()) return;
  if (offerKey(*_root, key) == KeyAnswer::None) _keyPressed(key);
}

}  // namespace qel
