#pragma once

#include "engine/Node.h"

namespace qel {

/// A view of content that is larger than itself. The content is dragged, thrown or turned by the wheel, and springs
/// back at its ends. It consists of the children of content(); a column or row in the layout lines them up and decides
/// how large the content is.
class ScrollView : public Node {
 public:
  enum class Toward : std::uint8_t { Down, Right, Both };

  explicit ScrollView(Toward toward = Toward::Down);

  Node& content() { return *_content; }
  /// Sets the size of the content when no layout decides it.
  void setContentSize(Size size);
  Toward toward() const { return _toward; }

  /// How far the content has moved from its beginning, right and down positive.
  Vec2 offset() const { return _offset; }
  /// The largest offset; 0 when everything fits.
  Vec2 range() const;
  void scrollTo(Vec2 offset, bool animated = false);
  /// Scrolls just far enough that a node somewhere in the content can be seen.
  void reveal(const Node& node, bool animated = true);
  void stop();
  /// Stops all lists that can be seen in a node which is about to leave the screen. What they show may have ended, so
  /// they must not go on to rows that are no longer there.
  static void stopAllIn(Node& node);
  bool moving() const { return _dragging || _gliding || _steering; }
  Signal<>& scrolled() { return _scrolled; }

  void setScrollable(bool scrollable) { _scrollable = scrollable; }
  void setBar(bool shown) { _bar = shown; }

  bool onTouch(const Touch& touch) override;
  bool watchesChildTouches() const override { return true; }
  bool onWheel(Vec2 steps) override;
  bool showsChildrenAt(Vec2 point) const override { return Node::hits(point); }
  Node& setSize(Size size) override;
  void laidOut() override;
  void update(float seconds) override;
  void drawTree(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 protected:
  /// Chooses the constructor for clone(), which makes no children, because those of the original are copied.
  struct ForClone {};
  ScrollView(ForClone, Toward toward) : _toward(toward) {}
  void copyScrollTo(ScrollView& copy) const;
  /// The offset at which the content stops after a throw that would end at `offset`. A PageView rounds that to a page.
  virtual Vec2 restFor(Vec2 offset, Vec2 /*speed*/) const { return offset; }
  /// True when the content may only stop where restFor() says.
  virtual bool rests() const { return false; }
  /// Called after every movement of the content, before scrolled() signals it.
  virtual void offsetChanged() {}
  bool goesDown() const { return _toward != Toward::Right; }
  bool goesRight() const { return _toward != Toward::Down; }

 private:
  Vec2 clamped(Vec2 offset) const;
  void setOffset(Vec2 offset);
  /// Moves the content to an offset, over some frames.
  void steerTo(Vec2 offset);
  void endDrag();

  Toward _toward;
  Node* _content = nullptr;
  bool _scrollable = true, _bar = true;
  bool _dragging = false;
  // The content was thrown, or springs back.
  bool _gliding = false;
  // The content is on the way to _target.
  bool _steering = false;
  // The finger that drags the content
  int _finger = 0;
  Vec2 _offset, _target;
  // The offset when the drag began.
  Vec2 _dragFrom;
  // Design pixels a second.
  Vec2 _speed;
  // How far a drag has moved the content since the last frame, to find the speed of a throw
  Vec2 _moved;
  // Seconds for which the view was hidden since its last movement.
  float _hidden = 0;
  // How bright the scroll bar is, from 0 to 1. It is brighter while the content moves.
  float _barLight = 0;
  Signal<> _scrolled;
};

}  // namespace qel
