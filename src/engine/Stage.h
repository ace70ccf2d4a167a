#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Node.h"
#include "engine/Scheduler.h"

namespace qel {

struct Touch {
  enum class Phase { Began, Moved, Ended, Canceled };
  // The id of the touch that the mouse makes. Fingers have ids from 0 on.
  static constexpr int kMouse = -1;
  int id = 0;
  Phase phase = Phase::Began;
  // Where the finger is on the screen, in design pixels.
  Vec2 at;
  // Where the touch began. The stage fills in this and `previous`.
  Vec2 start;
  // Where the touch was before this change.
  Vec2 previous;
};

enum class Key { Back, Enter, Space, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, Paste, Copy, SelectAll };

/// Seconds for which something must stand on the screen before the player can have noticed it.
inline constexpr float kGlance = 0.4f;

/// A node that takes text from the keyboard: an edit box, or a node that leads to one.
class TextReceiver {
 public:
  virtual ~TextReceiver() = default;
  virtual void focus() = 0;
  /// Gets the keyboard back, with the caret where it was.
  virtual void resume() = 0;
  virtual void leave() = 0;
  virtual void onText(std::string_view characters) = 0;
  /// Shows a text that an input method is still composing; empty when it has finished.
  virtual void onComposition(std::string_view characters) = 0;
  /// Called before the popup with this field closes. When the player would lose half-written words, the field shakes
  /// and returns true, once, and the popup stays open.
  virtual bool warnOfUnfinishedText() { return false; }
  /// A finger went down anywhere on the screen.
  virtual void onTouchElsewhere(Vec2 /*at*/) {}
  /// Handles a key. False leaves the key to the other nodes.
  virtual bool onKey(Key key) = 0;
};

/// One client's screen: the root of its scene tree, its time, its touches. Two stages know nothing of each other.
class Stage {
 public:
  /// Design pixels by which quick taps may miss their target. What must not be tapped by accident appears further away.
  static constexpr float kTapMiss = 50;

  /// `visible` is the design area that the window shows.
  explicit Stage(Size visible = {1136, 640});
  ~Stage();

  Node& root() { return *_root; }
  Scheduler& scheduler() { return _scheduler; }

  Size size() const { return _size; }
  Rect safeArea() const { return _safeArea; }
  /// `safeArea` leaves out what a camera or a rounded corner covers.
  void resize(Size visible, Rect safeArea);
  Signal<>& resized() { return _resized; }

  /// Runs one frame: the scheduler, updates, actions, then the freeing of all that was removed meanwhile.
  void step(float seconds);
  void draw(Renderer& renderer);

  /// True when a window shows every frame. Otherwise, as in tests, scenery is painted only when a picture is taken.
  bool isWatched() const { return _watched; }
  void setWatched(bool watched) { _watched = watched; }
  /// True while closed curtains hide the whole stage, so that scenery may wait for the worker.
  bool isCovered() const { return _covered; }
  void setCovered(bool covered) { _covered = covered; }

  /// Protects a node that has just appeared, or now means something else, from taps that were meant for what was there
  /// before. Taps that follow each other quickly are one burst. The node, with all that stands in it, ignores taps and
  /// keys for `glance` seconds, and after that the rest of the burst, until the player has paused for a moment or
  /// tapped elsewhere. Somebody who taps without a pause, or with two fingers in turn, is heard before, but never by a
  /// costly node.
  /// Ignored taps don't reach the nodes beneath. Enter presses a costly node only after a pause of kReading seconds.
  void protect(Node& node, float glance = kGlance);
  /// As protect(), for a node that was just pressed. The player knows its price already, so Enter may press it again
  /// after a moment, without the pause for reading.
  void protectPressed(Node& node);
  /// As protect(), for a dialogue text that is followed by the next one at a tap anywhere on the screen. So a tap
  /// elsewhere doesn't end the protection.
  void protectWords(Node& words);
  /// True while the node ignores taps because of protect().
  bool isProtected(const Node& node) const;
  /// True while a node at this point ignores taps because of protect().
  bool isProtectedAt(Vec2 at) const;
  /// The number of the present burst of taps or keys. A new burst begins after a moment of stillness, with a tap
  /// elsewhere, and every two seconds while the player goes on tapping.
  int burst() const { return _burst; }
  /// Brings a touch to the nodes under it, the topmost first. True when one took it.
  bool touch(Touch touch);
  /// Gives a touch to this node alone. For all other nodes that hold it, the touch is canceled.
  void claim(int touch, Node& node);
  void cancelTouches();
  /// Signals every tap on the screen, after the nodes under it have handled it.
  Signal<>& tapped() { return _tapped; }
  struct Tap {
    Vec2 at;
    // Seconds since the finger went up, and seconds for which it was down.
    float age = 60, held = 0;
  };
  const Tap& lastTap() const { return _lastTap; }
  /// Seconds since a finger last went down or up, or a key was pressed. Fingers that only rest on the screen don't
  /// count.
  float secondsStill() const { return _still; }
  /// The node that took this touch first, while the finger is down.
  Node* holder(int touch) const;
  /// True while a finger lies on the node, or on something in it.
  bool isTouched(const Node& node) const;
  /// Hands a turn of the mouse wheel, in lines, to the nodes at this point, the topmost first. True when one has used
  /// it.
  bool wheel(Vec2 at, Vec2 steps);
  /// Tells the nodes at this point that the mouse has moved there with no button down.
  void hover(Vec2 at);

  /// Text and keys go to the text receiver first. Keys that it leaves are offered to the nodes, the topmost first, so
  /// that Escape presses the uppermost back button and Enter the main one. Keys that no node takes or stops go to
  /// keyPressed(). Tab goes to the next text field in the order in which they stand, with Shift to the one before.
  /// Without a receiver, text goes to the field that had the keyboard last, or else to the first one.
  void text(std::string_view characters);
  /// Hands the text receiver a text that an input method is still composing.
  void composition(std::string_view characters);
  /// Called when a field has taken over the text that an input method was still composing. Some methods then send the
  /// same text once more, which the stage ignores.
  void endComposing(std::string_view taken);
  void key(Key key);
  Signal<Key>& keyPressed() { return _keyPressed; }
  /// Called before a popup closes at a key or a tap beside it. True when its text field has warned of half-written
  /// words: the popup then stays open until the player asks again.
  bool warnOfUnfinishedText() const {
    return !_textReceiver && reaches(_lastWriter) && _lastWriter->warnOfUnfinishedText();
  }
  /// `area` is where the text stands on the screen, so that an input method can keep clear of it.
  void setTextReceiver(TextReceiver* receiver, Rect area = {});
  TextReceiver* textReceiver() const { return _textReceiver; }
  Rect textArea() const { return _textArea; }

  /// Runs the callback at the end of this frame, after removed nodes are freed. Scene switches and reboots are made
  /// there.
  void atFrameEnd(std::function<void()> callback);

 private:
  friend class Node;
  // Seconds that a player needs to read a price, or whom he would fight.
  static constexpr float kReading = 1.5f;
  // A node that has taken a touch.
  struct Held {
    int touch;
    Node* node;
  };
  struct Finger {
    int id;
    Vec2 start, at;
    // Seconds since the finger went down.
    float held = 0;
  };
  // A node that protect() protects.
  struct Protection {
    Node* node;
    // Seconds for which the node ignores everything.
    float glance;
    // protectWords() has been called, so a tap elsewhere ends nothing.
    bool areWords = false;
    // protectPressed() has been called, so the player knows what the node costs.
    bool wasPressed = false;
    // The longest pause without taps and keys since protect() was called, in seconds.
    float longestStill = 0;
    // Seconds since protect() was called.
    float age = 0;

    // The pause without taps and keys, in seconds, after which Enter may press a costly node there.
    float reading() const;
  };
  void activate(Node& node);
  void deactivate(Node& node);
  void forget(Node& node);
  void adjustLayouts();
  /// What came of a key: no node wanted it, a node has used it, or a node keeps it from all others without using it.
  enum class KeyAnswer { None, Taken, Stopped };
  /// Offers the key to the node and to all that stands in it, the topmost first.
  KeyAnswer offerKey(Node& node, Key key);
  /// Collects the text fields that keys can reach, in their order. True when the node keeps keys from all beneath it.
  bool collectFields(Node& node, std::vector<TextReceiver*>& fields) const;
  /// Gives the keyboard to the field that had it last, or to the next one; with `back` to the one before.
  void passKeyboard(bool back);
  /// True when keys can reach the field: nothing covers it or keeps keys from it.
  bool reaches(const TextReceiver* field) const;
  /// Takes the keyboard from a field that something covers now, because the player would write what he can't see.
  void leaveCoveredField();
  bool isProtected(const Node& node, bool isCostly) const;
  /// True when the player has paused for long enough to read what the node costs.
  bool isRead(const Node& node) const;
  void collectHits(Node& node, Vec2 pointInParent, std::vector<Node*>& hits) const;
  /// True when a finger comes down so far from a tap that it must mean something else.
  static bool isElsewhere(Vec2 at, const Tap& tap);
  /// Notes that a finger or a key goes down. `elsewhere`: the finger is far from the last tap. `inTurn`: it is where
  /// the tap before that was, as when both thumbs tap in turn. Such taps may mean cards in a fight, but nothing costly
  /// that has just appeared.
  void notePress(bool elsewhere, bool inTurn = false);
  bool beginTouch(const Touch& touch);
  /// Cancels the touches of nodes that were hidden meanwhile, for example by another finger that has opened a tab.
  /// Otherwise a finger would tap, or go on buying with, what can't be seen any more.
  void cancelHidden();
  void endFrame();

  Size _size;
  Rect _safeArea;
  Scheduler _scheduler;
  Signal<> _resized;
  Signal<> _tapped;
  Signal<Key> _keyPressed;
  TextReceiver* _textReceiver = nullptr;
  // The field that had the keyboard last.
  TextReceiver* _lastWriter = nullptr;
  Rect _textArea;
  // Text that a field has taken over from an input method; see endComposing().
  std::string _taken;
  // The nodes with updates or actions; null in place of one that has left the stage during the frame.
  std::vector<Node*> _active;
  std::vector<Node*> _changedLayouts;
  std::vector<Held> _held;
  std::vector<Finger> _fingers;
  std::vector<Protection> _protections;
  // The last tap, and the one before it
  Tap _lastTap, _tapBefore;
  // See secondsStill().
  float _still = 0;
  int _burst = 0;
  // Seconds since the present burst of taps began.
  float _burstAge = 0;
  Node* _hovered = nullptr;
  // Counts the frames; 0 before the first.
  std::uint64_t _frame = 0;
  bool _stepping = false;
  bool _watched = false, _covered = false;
  std::vector<std::unique_ptr<Node>> _removed;
  std::vector<std::function<void()>> _frameEndCallbacks;
  std::unique_ptr<Node> _root;
};

}  // namespace qel
