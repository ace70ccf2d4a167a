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
  int id = 0;
  Phase phase = Phase::Began;
  // On the screen, in design pixels.
  Vec2 at;
  // Filled in by the stage:
  // Where it began
  Vec2 start;
  // Where it was before this change.
  Vec2 previous;
};

enum class Key { Back, Enter, Space, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, Paste, Copy, SelectAll };

/// Nobody has seen anything that stands there for less; in seconds.
inline constexpr float kGlance = 0.4f;

/// Where somebody can write: an edit box, or what leads to one.
class TextReceiver {
 public:
  virtual ~TextReceiver() = default;
  virtual void focus() = 0;
  /// Gets the keyboard back, with the caret where it was.
  virtual void resume() = 0;
  virtual void leave() = 0;
  virtual void onText(std::string_view characters) = 0;
  /// What an input method shows before the player settles on it; empty when it is over.
  virtual void onComposition(std::string_view characters) = 0;
  /// Somebody wants to leave. True where words would be lost with what it closes: it has to be pressed again.
  virtual bool holdsBack() { return false; }
  /// A finger went down somewhere.
  virtual void onTouchElsewhere(Vec2 /*at*/) {}
  /// False hands the key on.
  virtual bool onKey(Key key) = 0;
};

/// One client's screen: the root of its scene tree, its time, its touches. Two stages know nothing of each other.
class Stage {
 public:
  /// So far the taps of a burst stray from what they mean. Nothing that must not be tapped by accident comes up nearer.
  static constexpr float kStray = 50;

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

  /// One frame: scheduler, updates, actions, then the freeing of all that was removed meanwhile.
  void step(float seconds);
  void draw(Renderer& renderer);

  /// A window shows every frame. Elsewhere scenery is painted when somebody looks at it, so that nobody paints for
  /// nothing, or waits.
  bool isWatched() const { return _watched; }
  void setWatched(bool watched) { _watched = watched; }
  /// Curtains hide all of it, so scenery may wait for the worker.
  bool isCovered() const { return _covered; }
  void setCovered(bool covered) { _covered = covered; }

  /// A burst of taps is one wish. The node has come up under it, has come to light again, or means something else now:
  /// with all that stands in it, it loses what is left of the burst, and keeps it from what lies beneath. After a
  /// glance it takes taps and keys again, once the hand was still for a moment or taps elsewhere. Whoever hammers on is
  /// heard after a while, but never by what is costly. A finger has to go there first, Enter has not: it presses what
  /// is costly only once the hand was still for as long as it takes to read.
  void rest(Node& node, float glance = kGlance);
  /// The same for what has just been pressed: whoever does so knows it, and may press Enter again after a moment.
  void restPressed(Node& node);
  /// The same for words, which a tap means wherever it falls: for them none is elsewhere.
  void restWords(Node& words);
  /// It has just come up, and a tap would be lost.
  bool rests(const Node& node) const;
  /// The same of what stands there.
  bool isUnread(Vec2 at) const;
  /// Grows with each burst of taps or keys: after a moment of stillness, elsewhere, and at times for whoever hammers
  /// on.
  int burst() const { return _burst; }
  /// Brings a touch to the nodes under it, the topmost first. True when one took it.
  bool touch(Touch touch);
  /// Takes a touch from all others that have it; for them it is canceled.
  void claim(int touch, Node& node);
  void cancelTouches();
  /// A finger has tapped anywhere, and whoever took it has answered.
  Signal<>& tapped() { return _tapped; }
  struct Tap {
    Vec2 at;
    // In seconds, since the finger went up, and while it was down.
    float age = 60, held = 0;
  };
  const Tap& lastTap() const { return _lastTap; }
  /// Seconds since a finger went down or up, or a key. One that only lies there, such as the other thumb, is still,
  /// too.
  float still() const { return _still; }
  /// The node that took this touch first, while the finger is down.
  Node* holder(int touch) const;
  bool wheel(Vec2 at, Vec2 steps);
  /// The mouse moved with no button down.
  void hover(Vec2 at);

  /// Text and keys go to the receiver first. Keys that it leaves are offered to the nodes, the topmost first, so that
  /// Escape presses the uppermost back button and Enter the main one. What nobody takes or stops goes to keyPressed.
  /// Tab goes to the next field in the order in which they stand, with Shift to the one before. Whoever writes without
  /// a tap on a field goes on in the last one, or begins in the first.
  void text(std::string_view characters);
  void composition(std::string_view characters);
  /// A field has taken what an input method still shows. Some methods then write the same once more, which is passed
  /// over.
  void endComposing(std::string_view taken);
  void key(Key key);
  Signal<Key>& keyPressed() { return _keyPressed; }
  /// Words that somebody has half written would be lost with what closes now: it has to be asked for again.
  bool holdsBack() const { return !_textReceiver && reaches(_lastWriter) && _lastWriter->holdsBack(); }
  /// `area` is where the text stands on the screen, so that an input method can keep clear of it.
  void setTextReceiver(TextReceiver* receiver, Rect area = {});
  TextReceiver* textReceiver() const { return _textReceiver; }
  Rect textArea() const { return _textArea; }

  /// Runs at the end of this frame, after what was removed is freed: scene switches and reboots wait for it.
  void atFrameEnd(std::function<void()> callback);

 private:
  friend class Node;
  // Seconds that it takes to read what something costs, or whom one would fight.
  static constexpr float kReading = 1.5f;
  struct Held {
    int touch;
    Node* node;
  };
  struct Finger {
    int id;
    Vec2 start, at;
    // Seconds
    float held = 0;
  };
  struct Resting {
    Node* node;
    float glance;
    bool areWords = false;
    // How long the hand has to be still before Enter presses what is costly there.
    float reading = kReading;
    // How long the hand was still meanwhile, at most.
    float still = 0;
    float age = 0;
  };
  void activate(Node& node);
  void deactivate(Node& node);
  void forget(Node& node);
  void adjustLayouts();
  enum class KeyAnswer { None, Taken, Stopped };
  KeyAnswer offerKey(Node& node, Key key);
  /// Those that keys can reach. True where they reach nothing beneath.
  bool collectFields(Node& node, std::vector<TextReceiver*>& fields) const;
  void passKeyboard(bool back);
  /// Nothing covers it or keeps keys from it.
  bool reaches(const TextReceiver* field) const;
  /// Nobody writes, or sends, what he doesn't see.
  void leaveCoveredField();
  bool rests(const Node& node, bool isCostly) const;
  bool isRead(const Node& node) const;
  void collectHits(Node& node, Vec2 pointInParent, std::vector<Node*>& hits) const;
  bool isElsewhere(Vec2 at) const;
  void press(bool elsewhere);
  bool beginTouch(const Touch& touch);
  void frameEnds();

  Size _size;
  Rect _safeArea;
  Scheduler _scheduler;
  Signal<> _resized;
  Signal<> _tapped;
  Signal<Key> _keyPressed;
  TextReceiver* _textReceiver = nullptr;
  // Who had the keyboard last.
  TextReceiver* _lastWriter = nullptr;
  Rect _textArea;
  // From an input method that may not know of it yet.
  std::string _taken;
  // Null where one left during the frame.
  std::vector<Node*> _active;
  std::vector<Node*> _changedLayouts;
  std::vector<Held> _held;
  std::vector<Finger> _fingers;
  std::vector<Resting> _resting;
  Tap _lastTap;
  float _still = 0;
  int _burst = 0;
  float _burstAge = 0;
  Node* _hovered = nullptr;
  // Counts the frames; 0 before the first.
  std::uint64_t _frame = 0;
  bool _stepping = false;
  bool _watched = false, _covered = false;
  std::vector<std::unique_ptr<Node>> _removed;
  std::vector<std::function<void()>> _frameEnd;
  std::unique_ptr<Node> _root;
};

}  // namespace qel
