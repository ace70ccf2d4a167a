#pragma once

#include <memory>
#include <vector>

#include "engine/Node.h"
#include "engine/Scheduler.h"

namespace qel {

struct Touch {
  enum class Phase { Began, Moved, Ended, Canceled };
  int id = 0;
  Phase phase = Phase::Began;
  Vec2 at;  // on the screen, in design pixels
};

/// One client's screen: the root of its scene tree, its time, its touches. Two stages know nothing of each other.
class Stage {
 public:
  /// `visible` is the design area that the window shows; `safe` leaves out what a camera or a rounded corner covers.
  explicit Stage(Size visible = {1136, 640});
  ~Stage();

  Node& root() { return *_root; }
  Scheduler& scheduler() { return _scheduler; }

  Size size() const { return _size; }
  Rect safeArea() const { return _safeArea; }
  void resize(Size visible, Rect safeArea);
  Signal<>& resized() { return _resized; }

  /// One frame: scheduler, updates, actions, then the freeing of all that was removed meanwhile.
  void step(float seconds);
  void draw(Renderer& renderer);

  /// Brings a touch to the node under it. True when one took it.
  bool touch(const Touch& touch);
  /// Text and keys, for the edit box that has the keyboard; Escape and the like for whoever asked.
  void text(std::string_view characters);
  enum class Key { Back, Enter, Backspace, Delete, Left, Right, Home, End, Paste, Copy };
  void key(Key key);
  Signal<Key>& keyPressed() { return _keyPressed; }

  /// Runs at the end of this frame, after what was removed is freed: scene switches and reboots wait for it.
  void atFrameEnd(std::function<void()> callback);
  /// Keeps a removed node until the end of the frame.
  void dispose(std::unique_ptr<Node> node);

 private:
  friend class Node;
  Size _size;
  Rect _safeArea;
  Scheduler _scheduler;
  Signal<> _resized;
  Signal<Key> _keyPressed;
  std::vector<std::unique_ptr<Node>> _removed;
  std::vector<std::function<void()>> _frameEnd;
  std::unique_ptr<Node> _root;
};

}  // namespace qel
