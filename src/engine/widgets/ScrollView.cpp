#include "engine/widgets/ScrollView.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "common/Number.h"
#include "engine/Layout.h"
#include "engine/Renderer.h"
#include "engine/Skin.h"
#include "engine/Stage.h"

namespace qel {
namespace {

// A finger must move this far before a tap becomes a drag.
constexpr float kDragStart = 9;
// How quickly a throw loses its speed: by the factor exp(-kFriction) a second
constexpr float kFriction = 2.6f;
// How quickly the content springs back: its distance shrinks by the factor exp(-kSpring) a second
constexpr float kSpring = 14;
// A throw ends below this speed.
constexpr float kSlowest = 12;
constexpr float kFastest = 6000;
constexpr float kWheelStep = 72;
// Pixels beside the view where shadows and glows of the content can be seen
constexpr float kGlowRoom = 10;
// Pixels beside the view that can be seen where the content ends there, for hats and red points
constexpr float kOpenRoom = 24;

float roomAt(float hidden) { return std::max(kGlowRoom / 2, kOpenRoom - std::max(0.0f, hidden)); }

float approach(float from, float to, float rate, float seconds) { return to + (from - to) * std::exp(-rate * seconds); }

}  // namespace

ScrollView::ScrollView(Toward toward) : _toward(toward) {
  _content = &makePart<Node>();
  _content->setAnchor({0, 0});
}

void ScrollView::setContentSize(Size size) {
  _content->setSize(size);
  setOffset(clamped(_offset));
}

Vec2 ScrollView::range() const {
  const Size inner = _content->size();
  return {goesRight() ? std::max(0.0f, inner.width - size().width) : 0,
          goesDown() ? std::max(0.0f, inner.height - size().height) : 0};
}

Vec2 ScrollView::clamped(Vec2 offset) const {
  const Vec2 most = range();
  return {std::clamp(offset.x, 0.0f, most.x), std::clamp(offset.y, 0.0f, most.y)};
}

void ScrollView::setOffset(Vec2 offset) {
  const bool changed = offset != _offset;
  _offset = offset;
  _content->setPosition({-offset.x, size().height - _content->size().height + offset.y});
  if (!changed) return;
  offsetChanged();
  _scrolled();
}

void ScrollView::steerTo(Vec2 offset) {
  _target = clamped(offset);
  _gliding = false;
  _steering = true;
  needUpdates(true);
}

void ScrollView::scrollTo(Vec2 offset, bool animated) {
  if (animated && stage()) return steerTo(offset);
  stop();
  setOffset(clamped(offset));
}

void ScrollView::reveal(const Node& node, bool animated) {
  Rect area{0, 0, node.size().width, node.size().height};
  Transform place = node.transform();
  for (const Node* above = node.parent(); above != _content; above = above->parent()) {
    if (!above) return;
    place = above->transform() * place;
  }
  const Vec2 low = place({area.x, area.y}), high = place({area.width, area.height});
  const float top = _content->size().height - high.y, bottom = _content->size().height - low.y;
  Vec2 offset = _steering ? _target : _offset;
  offset.x = std::clamp(offset.x, high.x - size().width, std::max(high.x - size().width, low.x));
  offset.y = std::clamp(offset.y, bottom - size().height, std::max(bottom - size().height, top));
  scrollTo(offset, animated);
}

void ScrollView::stop() {
  _gliding = _steering = false;
  _speed = {};
}

void ScrollView::stopAllIn(Node& node) {
  if (!node.visible()) return;
  if (auto* list = dynamic_cast<ScrollView*>(&node)) list->stop();
  for (const auto& child : node.children()) stopAllIn(*child);
}

// --- touch

bool ScrollView::onTouch(const Touch& touch) {
  Node::onTouch(touch);
  // A view that became unscrollable during a drag still handles its end. Otherwise it would take no other finger.
  const bool over = touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Canceled;
  if (!_scrollable && !over) return false;
  // Fingers that only rest on the view, as the edge of a hand does, leave it to the one that drags.
  if (_dragging && touch.id != _finger) return false;
  if (touch.phase == Touch::Phase::Began) {
    stop();
    return true;
  }
  if (touch.phase == Touch::Phase::Moved) {
    const Vec2 way = touch.at - touch.start;
    if (!_dragging) {
      const bool down =
          goesDown() && std::abs(way.y) > kDragStart && (goesRight() || std::abs(way.y) >= std::abs(way.x));
      const bool right =
          goesRight() && std::abs(way.x) > kDragStart && (goesDown() || std::abs(way.x) >= std::abs(way.y));
      if (!down && !right) return true;
      // Another finger may have thrown the content since this one came down.
      stop();
      _dragging = true;
      _finger = touch.id;
      _dragFrom = _offset;
      // What the finger has moved before the drag began doesn't count, so that the content doesn't jump.
      _dragFrom.x += way.x;
      _dragFrom.y -= way.y;
      _moved = {};
      needUpdates(true);
      if (stage()) stage()->claim(touch.id, *this);
    }
    Vec2 offset{_dragFrom.x - (goesRight() ? way.x : 0), _dragFrom.y + (goesDown() ? way.y : 0)};
    const Vec2 inside = clamped(offset);
    // Beyond its ends the content follows half as far.
    offset = inside + (offset - inside) * 0.45f;
    _moved = _moved + (offset - _offset);
    setOffset(offset);
    return true;
  }
  if (_dragging)
    endDrag();
  else if (_offset != clamped(_offset)) {
    _gliding = true;
    needUpdates(true);
  }
  return true;
}

void ScrollView::endDrag() {
  _dragging = false;
  if (!rests()) {
    _gliding = true;
    return;
  }
  steerTo(restFor(_offset, _speed));
}

bool ScrollView::onWheel(Vec2 steps) {
  if (!_scrollable) return false;
  const float along = steps.y != 0 ? steps.y : -steps.x;
  Vec2 target = _steering ? _target : _offset;
  if (goesDown()) target.y -= steps.y * kWheelStep;
  if (goesRight()) target.x -= (goesDown() ? -steps.x : along) * kWheelStep;
  if (clamped(target) == clamped(_steering ? _target : _offset))
    // At its end the view leaves the wheel to the list around it.
    return false;
  steerTo(rests() ? restFor(target, {along < 0 ? 1000.0f : -1000.0f, along < 0 ? 1000.0f : -1000.0f}) : target);
  return true;
}

// --- movement

void ScrollView::update(float seconds) {
  if (seconds <= 0) return;
  // A screen that has hidden its list may no longer have what the next rows would show. A throw ends then; a list that
  // code has sent to a row, or that was pulled beyond its end, gets there once it is shown again.
  if (!shown()) {
    _speed = {};
    _hidden += seconds;
    return;
  }
  seconds += std::exchange(_hidden, 0.0f);
  _barLight = approach(_barLight, moving() ? 1.0f : 0.0f, moving() ? 12.0f : 3.0f, seconds);
  if (_dragging) {
    const Vec2 now = _moved * (1 / seconds);
    _speed = _speed * 0.4f + now * 0.6f;
    _moved = {};
    return;
  }
  if (_steering) {
    // Rows may have gone meanwhile.
    _target = clamped(_target);
    const Vec2 next{approach(_offset.x, _target.x, kSpring, seconds), approach(_offset.y, _target.y, kSpring, seconds)};
    if ((next - _target).length() < 0.5f) _steering = false;
    setOffset(_steering ? next : _target);
  } else if (_gliding) {
    const Vec2 inside = clamped(_offset);
    const auto glide = [&](float at, float in, float& speed) {
      // Beyond an end: the throw dies quickly, then it springs back.
      if (at != in) {
        speed *= std::exp(-18 * seconds);
        at = approach(at, in, kSpring, seconds) + speed * seconds * 0.4f;
        return std::abs(at - in) < 0.4f && std::abs(speed) < kSlowest ? in : at;
      }
      speed = std::clamp(speed * std::exp(-kFriction * seconds), -kFastest, kFastest);
      if (std::abs(speed) < kSlowest) speed = 0;
      at += speed * seconds;
      return at;
    };
    const Vec2 next{glide(_offset.x, inside.x, _speed.x), glide(_offset.y, inside.y, _speed.y)};
    setOffset(next);
    _gliding = _speed != Vec2{} || next != clamped(next);
  } else if (_barLight < 0.01f) {
    _barLight = 0;
    needUpdates(false);
  }
}

// --- place and looks

Node& ScrollView::setSize(Size size) {
  Node::setSize(size);
  if (_content) setOffset(clamped(_offset));
  return *this;
}

void ScrollView::laidOut() {
  if (!moving())
    setOffset(clamped(_offset));
  else
    setOffset(_offset);
}

void ScrollView::drawTree(Renderer& renderer, const Transform& world, const Look& look) {
  const Vec2 most = range();
  float left = kGlowRoom, right = kGlowRoom, top = kGlowRoom, bottom = kGlowRoom;
  if (_toward == Toward::Both) {
    left = right = top = bottom = kGlowRoom / 2;
  } else if (goesDown()) {
    top = roomAt(_offset.y), bottom = roomAt(most.y - _offset.y);
  } else {
    left = roomAt(_offset.x), right = roomAt(most.x - _offset.x);
  }
  renderer.pushClip({-left, -bottom, size().width + left + right, size().height + bottom + top}, world);
  Node::drawTree(renderer, world, look);
  renderer.popClip();

  if (!_bar || _toward == Toward::Both || (most.x <= 0 && most.y <= 0)) return;
  const bool down = goesDown();
  const float view = down ? size().height : size().width, whole = view + (down ? most.y : most.x);
  if (view <= 0) return;
  const float length = std::max(24.0f, view * view / whole), share = (down ? _offset.y / most.y : _offset.x / most.x);
  const float from = std::clamp(share, 0.0f, 1.0f) * (view - length);
  const Color color = Color::hex(0xFFDD8C, 70 + 140 * _barLight);
  PaperBrush brush(renderer, world, look);
  const Rect bar = down ? Rect{size().width + 3, size().height - from - length, 5, length} : Rect{from, -8, length, 5};
  // The bar has a dark border, because gold alone can't be seen on lit paper.
  brush.fill({bar.x - 1, bar.y - 1, bar.width + 2, bar.height + 2}, 3.5f, Color::hex(0x2E1840, 110));
  brush.fill(bar, 2.5f, color);
}

void ScrollView::copyScrollTo(ScrollView& copy) const {
  copyTo(copy);
  copy._content = copy.children().front().get();
  copy._scrollable = _scrollable;
  copy._bar = _bar;
  copy._offset = _offset;
}

std::unique_ptr<Node> ScrollView::clone() const {
  std::unique_ptr<ScrollView> copy(new ScrollView(ForClone{}, _toward));
  copyScrollTo(*copy);
  return copy;
}

}  // namespace qel
