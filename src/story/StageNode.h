#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "common/Event.h"
#include "engine/Node.h"
#include "story/Arguments.h"

namespace qel {

class Client;
class RootNode;
class StageNode;
class StoryContext;

/// An action that scripts start on a node by name. `fault` says what is wrong with its arguments. `start` calls `done`
/// once, immediately or later, and may return a function that stops the action halfway.
struct ActionDefinition {
  using Done = std::function<void()>;
  using Stop = std::function<void()>;
  std::function<std::string(const Value& args)> fault;
  std::function<Stop(StageNode& actor, const Value& args, Done done)> start;
};
using ActionTable = std::map<std::string, ActionDefinition, std::less<>>;

/// The names of the events that a touched node sends. While a text waits for a tap, taps go to the text instead.
struct TouchEvents {
  std::string began, moved, ended;
  FIELDS(began, moved, ended)
};

/// The properties that every node takes, at first from its description and later from "updateNode".
struct StageNodeProps {
  StoryPosition position;
  std::vector<float> anchorPoint, size;
  // opacity from 0 to 1.
  std::optional<float> scale, opacity;
  // `forward` -1 makes a puppet look the other way.
  std::optional<int> zorder, forward;
  std::optional<bool> visible;
  std::optional<TouchEvents> touchEvents;
  FIELDS(position, anchorPoint, size, scale, opacity, zorder, forward, visible, touchEvents)
};

/// Something on the stage of a story. Place, scale and opacity belong to this node and pictures to its children, so
/// that movements fit all kinds of nodes. Scripts know a node by its id and by the actions of its kind.
class StageNode : public Node {
 public:
  StageNode(RootNode& scene, std::string id) : _scene(scene), _id(std::move(id)) {}

  const std::string& getId() const { return _id; }
  RootNode& getScene() const { return _scene; }
  StoryContext& context() const;
  Client& client() const;

  void show() { setVisible(true); }
  void hide() { setVisible(false); }
  /// Missing properties stay as they are.
  virtual void setVolatileProps(const StageNodeProps& props);
  /// Called for a tap on the stage: completes a text that is still appearing, or goes on after it. False when no
  /// text waits for a tap.
  virtual bool completeText() { return false; }
  /// The actions of this kind of node; those of all kinds are in globalActions().
  virtual const ActionTable& actions() const;
  const ActionDefinition* getActionDefinition(std::string_view name) const;
  /// Sent when the node was removed from the scene, alone or with its group. Its running actions never call `done`
  /// then.
  Signal<>& removed() { return _removed; }
  bool hits(Vec2 point) const override;

 private:
  void sendTouchEvents(const TouchEvents& events);
  RootNode& _scene;
  std::string _id;
  Signal<> _removed;
  Connection _touched;
};

/// Where a position lies in a parent of this size.
Vec2 calcPosition(const StoryPosition& position, Size parent);

/// What every node can do: move, fade, scale, turn, shake, "updateNode", "show", "hide".
const ActionTable& globalActions();

namespace actions {

template <class Args>
Args readArgs(const Value& args) {
  return readFields<Args>(args);
}

/// Makes a definition from a method of the node's class. The method may take arguments, and `done` if its action takes
/// time. It may return a function that stops the action.
template <class N>
ActionDefinition make(void (N::*method)()) {
  return {argumentFault<None>, [method](StageNode& actor, const Value&, const ActionDefinition::Done& done) {
            (static_cast<N&>(actor).*method)();
            done();
            return ActionDefinition::Stop();
          }};
}
template <class N, class Args>
ActionDefinition make(void (N::*method)(const Args&)) {
  return {argumentFault<Args>, [method](StageNode& actor, const Value& args, const ActionDefinition::Done& done) {
            (static_cast<N&>(actor).*method)(readArgs<Args>(args));
            done();
            return ActionDefinition::Stop();
          }};
}
template <class N>
ActionDefinition make(void (N::*method)(ActionDefinition::Done)) {
  return {argumentFault<None>, [method](StageNode& actor, const Value&, ActionDefinition::Done done) {
            (static_cast<N&>(actor).*method)(std::move(done));
            return ActionDefinition::Stop();
          }};
}
template <class N, class Args>
ActionDefinition make(void (N::*method)(const Args&, ActionDefinition::Done)) {
  return {argumentFault<Args>, [method](StageNode& actor, const Value& args, ActionDefinition::Done done) {
            (static_cast<N&>(actor).*method)(readArgs<Args>(args), std::move(done));
            return ActionDefinition::Stop();
          }};
}
template <class N, class Args>
ActionDefinition make(ActionDefinition::Stop (N::*method)(const Args&, ActionDefinition::Done)) {
  return {argumentFault<Args>, [method](StageNode& actor, const Value& args, ActionDefinition::Done done) {
            return (static_cast<N&>(actor).*method)(readArgs<Args>(args), std::move(done));
          }};
}

}  // namespace actions
}  // namespace qel
