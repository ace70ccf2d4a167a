#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "common/Owner.h"
#include "engine/Geometry.h"
#include "engine/Renderer.h"

namespace qel {

class Action;
class Stage;
struct LayoutRules;
struct Touch;
enum class Key;

/// A place in the scene tree: position, looks, children. What can be seen is drawn by the classes derived from it.
///
/// A parent owns its children. remove() detaches and silences a node at once and frees it at the end of the frame, so
/// any callback may remove the node it runs in.
class Node : public Owner {
 public:
  Node();
  ~Node() override;

  // --- the tree
  /// Children with a higher z are drawn later; equal ones in the order in which they came.
  Node& add(std::unique_ptr<Node> child, int z = 0, int tag = 0);
  template <class N>
  N& add(std::unique_ptr<N> child, int z = 0, int tag = 0) {
    N& added = *child;
    add(std::unique_ptr<Node>(std::move(child)), z, tag);
    return added;
  }
  template <class N, class... Args>
  N& make(Args&&... args) {
    return add(std::make_unique<N>(std::forward<Args>(args)...));
  }
  void remove();
  /// Removes all children but those made with makePart().
  void removeChildren();
  /// Takes this node out of its parent without freeing it, to be added elsewhere.
  std::unique_ptr<Node> detach();
  void moveTo(Node& parent, int z = 0);

  Node* parent() const { return _parent; }
  /// True when this node is `above`, or lies somewhere below it in the tree.
  bool standsIn(const Node& above) const;
  const std::vector<std::unique_ptr<Node>>& children() const { return _children; }
  /// Finds a node by a path from child to child: "main.btn_ok". Children without a name, such as the rows of a layout,
  /// are no step of a path. When no child here has the first name, it is searched for deeper in the tree. Null when
  /// there is none.
  Node* find(std::string_view path);
  Node* findByTag(int tag);
  /// As find(), but throws for a missing node, and names path and layout, because code and layout don't fit then.
  Node& child(std::string_view path);
  template <class N>
  N& child(std::string_view path);
  /// This node as a Label, Panel or other widget. Throws when the layout has another kind here.
  template <class N>
  N& as();

  const std::string& name() const { return _name; }
  Node& setName(std::string_view name);
  int tag() const { return _tag; }
  Node& setTag(int tag);
  int z() const { return _z; }
  Node& setZ(int z);
  /// The layout that this node and its children come from, for messages.
  void setOrigin(std::string_view layout) { extras().origin = layout; }
  std::string_view origin() const { return _extras ? std::string_view(_extras->origin) : std::string_view(); }
  /// A text that a layout or code leaves on the node for other code to read: a text key, a hero's id.
  std::string_view customProperty() const {
    return _extras ? std::string_view(_extras->customProperty) : std::string_view();
  }
  void setCustomProperty(std::string_view text) { extras().customProperty = text; }
  /// The text that a player reads on this node alone, without its children. Tests, tours and messages ask for it.
  virtual std::string shownText() const { return {}; }

  // --- place
  Vec2 position() const { return _position; }
  Node& setPosition(Vec2 position);
  Node& setPosition(float x, float y) { return setPosition(Vec2{x, y}); }
  /// The point of the node that lies on its position, in shares of its size.
  Vec2 anchor() const { return _anchor; }
  Node& setAnchor(Vec2 anchor);
  Size size() const { return _size; }
  virtual Node& setSize(Size size);
  Vec2 scale() const { return _scale; }
  Node& setScale(float scale) { return setScale(Vec2{scale, scale}); }
  // Negative numbers mirror the node.
  Node& setScale(Vec2 scale);
  float rotation() const { return _rotation; }
  /// Turns the node clockwise.
  Node& setRotation(float degrees) {
    _rotation = degrees;
    _transformDirty = true;
    return *this;
  }
  Node& setSkew(Vec2 degrees);
  /// Mirrors the node with its children inside its own rectangle.
  void setFlippedX(bool flipped);

  /// From this node's space (its bottom left corner is 0, 0) to its parent's, and to the screen's.
  const Transform& transform() const;
  Transform worldTransform() const;
  Vec2 toWorld(Vec2 point) const { return worldTransform()(point); }
  Vec2 fromWorld(Vec2 point) const { return worldTransform().inverse()(point); }
  /// The rectangle this node takes in its parent, and on the screen.
  Rect bounds() const;
  Rect worldBounds() const;

  // --- layout; see Layout.h
  /// How a layout places this node and its children; null for nodes made by code.
  const LayoutRules* layoutRules() const { return _extras ? _extras->rules.get() : nullptr; }
  void setLayoutRules(std::shared_ptr<const LayoutRules> rules);
  /// True when code has given the node its size, so that layouts leave the size alone.
  bool isSizedByCode() const { return _isSizedByCode; }
  void setSizedByCode(bool sized) { _isSizedByCode = sized; }
  /// Set the size and position that a layout has found. A node that code has moved since its last layout stays where it
  /// is, unless `always`.
  void setLaidSize(Size size);
  void setLaidPosition(Vec2 position, bool always);
  /// Lets the layout place the node again after code has moved it.
  void returnToLayout();
  /// The size that the node needs for itself, at most `limit` wide. A button needs room for its caption, a panel none.
  virtual Size naturalSize(float /*limit*/) { return {}; }
  /// Called when a layout has placed everything in this node.
  virtual void laidOut() {}
  /// To be called after a change that layouts depend on. The layout is adjusted at the end of the frame.
  void layoutChanged();
  /// While a LayoutPause exists, layoutChanged() does nothing, because the layout itself is changing the nodes.
  struct LayoutPause {
    LayoutPause() : before(std::exchange(on, true)) {}
    ~LayoutPause() { on = before; }
    bool before;
    inline static bool on = false;
  };

  // --- looks; colours and opacity reach the children
  bool visible() const { return _visible; }
  Node& setVisible(bool visible);
  /// True when the node and all its parents are visible and stand on a stage.
  bool shown() const;
  // From 0 to 255.
  float opacity() const { return _opacity; }
  Node& setOpacity(float opacity);
  Color color() const { return _color; }
  virtual Node& setColor(Color color);
  const ColorTransform& colorTransform() const { return _colorTransform; }
  Node& setColorTransform(const ColorTransform& transform);
  virtual Node& setGray(bool gray);
  bool gray() const { return _gray; }
  // Added to all colours, from -255 to 255.
  Node& setBrightness(float offset);
  float brightness() const { return _brightness; }
  Node& setBlend(Blend blend);

  // --- life
  /// Runs an action; one node runs several side by side.
  void run(Action action);
  void stopActions();
  void stopActionsByTag(int tag);
  bool hasActions() const;
  /// Actions and updates of this node and its children stand still.
  void setPaused(bool paused);
  /// Called once when the node leaves its stage, before it is silenced.
  void atExit(std::function<void()> callback);
  /// Null while the tree this node belongs to stands on no stage.
  Stage* stage() const;
  /// A copy with all children, looks and properties, without callbacks and running actions.
  virtual std::unique_ptr<Node> clone() const;

  // --- touch
  /// When off, neither this node nor its children take touches; what lies beneath them does.
  Node& setTouchable(bool touchable) { return _touchable = touchable, *this; }
  bool touchable() const { return _touchable; }
  /// When on, a touch that this node takes doesn't reach the nodes beneath. When off, they are asked as well.
  Node& setSwallowing(bool swallows) { return _swallows = swallows, *this; }
  bool swallowing() const { return _swallows; }
  /// Marks a node on which a tap by mistake costs the player something; see Stage::protect.
  Node& setCostly(bool costly) { return _costly = costly, *this; }
  bool costly() const { return _costly; }
  /// Signals every phase of every touch of this node. A node of any class takes touches while this has listeners.
  Signal<Node&, const Touch&>& touched() { return extras().touched; }
  /// Signals a tap: pressed and released on this node. A disabled button doesn't.
  Signal<>& tapped() { return extras().tapped; }
  bool hasTouchListeners() const {
    return _extras && (_extras->touched.hasListeners() || _extras->tapped.hasListeners());
  }
  /// Acts as if a finger had tapped the node: for tutorials, keys and tests.
  virtual void tap();
  /// Handles a touch of this node. Returning true when the touch begins takes it: its moves and its end then come here
  /// too, wherever the finger goes. What later calls return doesn't matter.
  virtual bool onTouch(const Touch& touch);
  /// Handles a key that no text field took. Keys are offered to the topmost node first, until one returns true.
  virtual bool onKey(Key) { return false; }
  /// Whether the key would press this node now.
  virtual bool isPressedBy(Key) const { return false; }
  /// True for nodes that keep keys from everything beneath them, as the shade of a popup does.
  virtual bool stopsKeys() const { return false; }
  /// Makes the present touch of this node count as no tap, because holding it has already had an effect.
  void cancelTap() { setTapCanceled(true); }
  /// True for a sheet of paper: touches of it reach only the nodes that it stands in, not what lies beneath.
  virtual bool coversTouches() const { return false; }
  /// The mouse pointer moved onto this node, or off it. Returns true when the node shows that.
  virtual bool onHover(bool /*over*/) { return false; }
  /// True for lists: a touch that a child takes comes here as well, and Stage::claim takes it from the child once it
  /// has become a drag.
  virtual bool watchesChildTouches() const { return false; }
  /// Handles a turn of the mouse wheel over this node. `steps` are lines, up and right positive. Returns true when the
  /// node has used them.
  virtual bool onWheel(Vec2 /*steps*/) { return false; }
  /// Whether a point, in this node's space, belongs to the node; by default the rectangle of its size.
  virtual bool hits(Vec2 point) const;
  /// Whether children can be seen, and so be touched, at this point. Clipping nodes answer with their clip.
  virtual bool showsChildrenAt(Vec2 /*point*/) const { return true; }

  // --- for derived classes
  /// Draws this node alone. `world` leads from this node's space to the screen.
  virtual void draw(Renderer&, const Transform& /*world*/, const Look&) {}
  /// Draws the children below zero, this node, then the other children. Clipping nodes put their clip around it.
  virtual void drawTree(Renderer& renderer, const Transform& world, const Look& look);
  /// Draws the node with its children, moved, turned and coloured as it stands in its parent; nothing when it is
  /// invisible. Also called to draw a node apart from its stage.
  void drawInParent(Renderer& renderer, const Transform& parent, const Look& look);
  /// Called every frame while the node stands on a stage, if it asked for that with needUpdates().
  virtual void update(float /*seconds*/) {}

 protected:
  /// Makes a child that the widget can't do without, as a button its caption. It can't be removed on its own, so the
  /// widget may keep its address.
  template <class N, class... Args>
  N& makePart(Args&&... args) {
    N& part = make<N>(std::forward<Args>(args)...);
    part._isPart = true;
    return part;
  }
  void needUpdates(bool needed);
  void setTapCanceled(bool canceled) { extras().isTapCanceled = canceled; }
  bool isTapCanceled() const { return _extras && _extras->isTapCanceled; }
  /// The node came onto a stage, or left it. Here it may change itself and its children, not what is around it.
  virtual void onEnter() {}
  virtual void onExit() {}
  void copyTo(Node& copy) const;

 private:
  friend class Stage;
  /// Members that few nodes use. They lie apart so that a sprite stays small.
  struct Extras {
    std::string origin;
    std::string customProperty;
    std::vector<std::function<void()>> exitCallbacks;
    std::shared_ptr<const LayoutRules> rules;
    // Where the last layout has put the node, once `laid` is true.
    Vec2 laidAt;
    bool laid = false;
    bool isTapCanceled = false;
    Signal<Node&, const Touch&> touched;
    Signal<> tapped;
  };
  struct Running;

  Extras& extras();
  void enter(Stage& stage);
  void leave(std::vector<std::function<void()>>& callbacks);
  void silenceAll();
  Node& insert(std::unique_ptr<Node> child);
  std::unique_ptr<Node> takeOut();
  void refuseIfPart() const;
  /// True when the node or one of its parents is paused.
  bool isPaused() const;
  void stepActions(float seconds);
  /// Adds the node to the stage's list of nodes with updates or actions, or takes it off.
  void updateActive();
  /// The child of this name, also inside children without a name; null when there is none.
  Node* childNamed(std::string_view name);
  /// The node at the end of a path that begins with a child of this node; null when a step is missing.
  Node* followPath(std::string_view path);
  Node* searchDeeper(std::string_view path);
  void looksChanged();
  static void freeRemovedOffStage();

  float _opacity = 255;
  float _brightness = 0;
  Color _color;
  ColorTransform _colorTransform;

  Node* _parent = nullptr;
  Stage* _stage = nullptr;
  // The index in the stage's list of nodes with updates or actions; -1 when the node isn't in it.
  int _activeAt = -1;
  int _tag = 0;
  int _z = 0;
  std::string _name;
  std::vector<Running> _running;
  std::unique_ptr<Extras> _extras;

  // The members that drawing reads lie together, next to those that a sprite adds, which makes drawing faster.
  mutable Transform _transform;
  mutable bool _transformDirty = true;
  bool _visible = true;
  // The node has no colours, opacity or blending of its own, so it is drawn with its parent's look.
  bool _plainLook = true;
  bool _gray = false;
  bool _flippedX = false;
  bool _paused = false;
  // The node has asked for update() in every frame.
  bool _needsUpdates = false;
  // stepActions() is running, so no action may be freed.
  bool _stepping = false;
  bool _touchable = true;
  bool _swallows = true;
  bool _isSizedByCode = false;
  // The layout that begins at this node has to be adjusted.
  bool _layoutDirty = false;
  // The node was made with makePart().
  bool _isPart = false;
  bool _costly = false;
  Blend _blend = Blend::Normal;
  Vec2 _position;
  Vec2 _anchor{0.5f, 0.5f};
  Size _size;
  Vec2 _scale{1, 1};
  Vec2 _skew;
  float _rotation = 0;
  std::vector<std::unique_ptr<Node>> _children;
};

/// Throws for Node::child and Node::as: the message names the path, where it was looked for and what was expected. An
/// empty path means that `from` itself is not what was expected.
[[noreturn]] void throwMissingNode(const Node& from, std::string_view path, const char* expected);
/// For messages: "game.bagView.main.btn_sell".
std::string pathOf(const Node& node);

template <class N>
N& Node::as() {
  N* self = dynamic_cast<N*>(this);
  if (!self) throwMissingNode(*this, "", typeid(N).name());
  return *self;
}

template <class N>
N& Node::child(std::string_view path) {
  N* found = dynamic_cast<N*>(find(path));
  if (!found) throwMissingNode(*this, path, typeid(N).name());
  return *found;
}

}  // namespace qel
