#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "common/Owner.h"
#include "engine/Geometry.h"
#include "engine/Renderer.h"

namespace qel {

class Action;
class Stage;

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
  void removeChildren();
  /// Takes a child out without freeing it, to be put elsewhere.
  std::unique_ptr<Node> detach();
  void moveTo(Node& parent, int z = 0);

  Node* parent() const { return _parent; }
  const std::vector<std::unique_ptr<Node>>& children() const { return _children; }
  /// "main.btn_ok": child by child. The first step may also lie deeper when no child of that name stands here.
  Node* find(std::string_view path);
  Node* findByTag(int tag);
  /// As find, but a missing node throws and names path and layout: the code and the layout don't fit.
  Node& child(std::string_view path);
  template <class N>
  N& child(std::string_view path);

  const std::string& name() const { return _name; }
  Node& setName(std::string_view name);
  int tag() const { return _tag; }
  Node& setTag(int tag);
  int z() const { return _z; }
  Node& setZ(int z);
  /// The layout that this node and its children come from, for messages.
  void setOrigin(std::string_view layout) { _origin = layout; }
  /// The text that a layout gives a node for its code: a caption's key, a kind of title.
  const std::string& customProperty() const { return _customProperty; }
  void setCustomProperty(std::string_view text) { _customProperty = text; }
  /// Data that a screen hangs on a node, such as the row a button stands for.
  std::any userData;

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
  Node& setScale(Vec2 scale);  // negative mirrors
  float rotation() const { return _rotation; }
  Node& setRotation(float degrees);  // clockwise
  Node& setSkew(Vec2 degrees);
  Vec2 skew() const { return _skew; }
  void setFlippedX(bool flipped);

  /// From this node's space (its bottom left corner is 0, 0) to its parent's, and to the screen's.
  const Transform& transform() const;
  Transform worldTransform() const;
  Vec2 toWorld(Vec2 point) const { return worldTransform()(point); }
  Vec2 fromWorld(Vec2 point) const { return worldTransform().inverse()(point); }
  /// The rectangle this node takes in its parent.
  Rect bounds() const;
  Rect worldBounds() const;

  // --- looks; colours and opacity reach the children
  bool visible() const { return _visible; }
  Node& setVisible(bool visible);
  /// Visible with all its parents, on a stage.
  bool shown() const;
  float opacity() const { return _opacity; }  // 0 to 255
  Node& setOpacity(float opacity);
  Color color() const { return _color; }
  virtual Node& setColor(Color color);
  const ColorTransform& colorTransform() const { return _colorTransform; }
  Node& setColorTransform(const ColorTransform& transform);
  Node& setGray(bool gray);
  bool gray() const { return _gray; }
  Node& setBrightness(float offset);  // -255 to 255
  float brightness() const { return _brightness; }
  Node& setBlend(Blend blend);

  // --- life
  /// Runs an action; one node runs several side by side.
  void run(Action action);
  void stopActions();
  void stopActionsByTag(int tag);
  bool hasActions() const;
  /// Actions of this node and its children stand still.
  void setPaused(bool paused);
  /// Called once when the node leaves its stage.
  void atExit(std::function<void()> callback);
  /// Null while the node, or one of its parents, stands nowhere.
  Stage* stage() const;
  /// A copy with all children, looks and properties, without callbacks and running actions.
  virtual std::unique_ptr<Node> clone() const;

  // --- for derived classes
  /// Draws this node alone. `world` leads from this node's space to the screen.
  virtual void draw(Renderer&, const Transform& /*world*/, const Look&) {}
  /// Draws this node and its children in order; clipping nodes put their clip around it.
  virtual void visit(Renderer& renderer, const Transform& parent, const Look& look);
  /// Every frame while the node stands on a stage and asked for it with needUpdates().
  virtual void update(float /*seconds*/) {}

 protected:
  void needUpdates(bool needed);
  /// The node, or a parent of it, came onto a stage or leaves it.
  virtual void onEnter() {}
  virtual void onExit() {}
  void copyTo(Node& copy) const;

 private:
  friend class Stage;
  struct Running;
  void enter(Stage* stage);
  void exit();
  void sortChildren();
  void placeChanged() { _transformDirty = true; }

  Node* _parent = nullptr;
  Stage* _stage = nullptr;
  std::vector<std::unique_ptr<Node>> _children;
  bool _childrenUnsorted = false;

  std::string _name;
  std::string _origin;
  std::string _customProperty;
  int _tag = 0;
  int _z = 0;

  Vec2 _position;
  Vec2 _anchor{0.5f, 0.5f};
  Size _size;
  Vec2 _scale{1, 1};
  Vec2 _skew;
  float _rotation = 0;
  mutable Transform _transform;
  mutable bool _transformDirty = true;

  bool _visible = true;
  bool _gray = false;
  bool _paused = false;
  bool _updates = false;
  float _opacity = 255;
  float _brightness = 0;
  Color _color;
  ColorTransform _colorTransform;
  Blend _blend = Blend::Normal;

  std::vector<Running> _running;
  std::vector<std::function<void()>> _exitCallbacks;
};

/// Throws for Node::child: the message names the path, where it was looked for and what was expected.
[[noreturn]] void throwMissingNode(const Node& from, std::string_view path, const char* expected);

template <class N>
N& Node::child(std::string_view path) {
  N* found = dynamic_cast<N*>(find(path));
  if (!found) throwMissingNode(*this, path, typeid(N).name());
  return *found;
}

}  // namespace qel
