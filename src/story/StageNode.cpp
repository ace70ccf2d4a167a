/*
 * Carries out on a node what a script says of it: its properties, the events that its touches
 * send, and the actions started by name. InvokeAction asks getActionDefinition(), which tries the
 * table of the node's kind and then the shared table at the end. Most shared entries come from
 * runNode(), which reads the arguments at each start, builds an action of the engine, decorates it
 * if told to, and runs it with `done` as its last step. Positions from scripts pass through
 * calcPosition(), so they depend on the size of the parent at that moment.
 */
#include "story/StageNode.h"

#include <algorithm>
#include <cmath>

#include "common/Event.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"
#include "story/nodes/FaceOwner.h"

namespace qel {

StoryContext& StageNode::context() const { return _scene.context(); }
Client& StageNode::client() const { return _scene.context().client(); }

// Runs once from RootNode::addChild() and again for each "updateNode". The node must already have
// its parent in the first call, because a position is worked out from the parent's size and is
// skipped without one. `forward` is not read here.
void StageNode::setVolatileProps(const StageNodeProps& props) {
  if (props.size.size() == 2) setSize({props.size[0], props.size[1]});
  if (props.anchorPoint.size() == 2) setAnchor({props.anchorPoint[0], props.anchorPoint[1]});
  if (!props.position.empty() && parent()) setPosition(calcPosition(props.position, parent()->size()));
  if (props.scale) setScale(*props.scale);
  // Scripts count opacity from 0 to 1 and the engine to 255, so 0.2 becomes 51.
  if (props.opacity) setOpacity(255 * *props.opacity);
  // Goes through the scene instead of setZ(), because a new z can mean another container: in a
  // scene with scenery, going from 1999 to 2000 moves a node from behind the red curtains to
  // before them.
  if (props.zorder) _scene.setOrder(*this, *props.zorder);
  if (props.visible) setVisible(*props.visible);
  if (props.touchEvents) sendTouchEvents(*props.touchEvents);
}

void StageNode::sendTouchEvents(const TouchEvents& events) {
  setTouchable(true).setSwallowing(false);
  // The handler keeps its own copy of the names, since the properties they come from are gone when
  // the call returns.
  _touched = touched().connect([this, events](Node&, const Touch& touch) {
    // A touch that has become a drag of something else ends here without an event.
    if (touch.phase == Touch::Phase::Canceled) return;
    // Canceled was dealt with above, so whatever is neither Began nor Moved counts as the end. A
    // phase without a name sends nothing.
    const std::string& event = touch.phase == Touch::Phase::Began   ? events.began
                               : touch.phase == Touch::Phase::Moved ? events.moved
                                                                    : events.ended;
    if (!event.empty()) context().getDirector().dispatch(event);
  });
}

/// Puppets and colours have no size of their own, so their figures and children are tested.
bool StageNode::hits(Vec2 point) const {
  if (!hasTouchListeners()) return Node::hits(point);
  // A puppet is hit in an upright box that stands on its figure's position and is half as wide as
  // it is high. At a height of 200, x may be up to 50 to either side and y between 0 and 200, the
  // borders not included.
  if (const auto* puppet = dynamic_cast<const FaceOwner*>(this)) {
    const float height = puppet->figure().height();
    const Vec2 at = point - puppet->figure().position();
    return std::abs(at.x) < height / 4 && at.y > 0 && at.y < height;
  }
  return Node::hits(point) ||
         std::ranges::any_of(children(), [point](const auto& shown) { return shown->bounds().contains(point); });
}

// For kinds without actions of their own. The table is static because callers get a reference to
// it.
const ActionTable& StageNode::actions() const {
  static const ActionTable kNone;
  return kNone;
}

// The kind's own table comes first, so a kind can replace a shared action by using the same name.
// With null, InvokeAction ends its step at once with Success.
const ActionDefinition* StageNode::getActionDefinition(std::string_view name) const {
  for (const ActionTable* table : {&actions(), &globalActions()})
    if (const auto found = table->find(name); found != table->end()) return &found->second;
  return nullptr;
}

// The first two numbers are shares of the parent's size, the next two are added as they are, and
// missing ones count as 0. In a parent of 1136 x 640, {0.5, 0.5, 10} gives (568 + 10, 320 + 0) =
// (578, 320).
Vec2 calcPosition(const StoryPosition& position, Size parent) {
  const auto at = [&](std::size_t i) { return i < position.size() ? position[i] : 0; };
  return {at(0) * parent.width + at(2), at(1) * parent.height + at(3)};
}

// --- what every node can do

namespace {

struct Move {
  float duration = 0;
  StoryPosition position;
  FIELDS(duration, position)
};
// The delta is a plain pair of distances, not shares of the parent as in Move.
struct MoveBy {
  float duration = 0;
  std::vector<float> deltaPosition;
  FIELDS(duration, deltaPosition)
};
struct Bezier {
  float duration = 0;
  std::vector<StoryPosition> bezier;
  FIELDS(duration, bezier)
};
struct BezierBy {
  float duration = 0;
  std::vector<std::vector<float>> deltaBezier;
  FIELDS(duration, deltaBezier)
};
struct Duration {
  float duration = 0;
  FIELDS(duration)
};
struct Rock {
  float freq = 6, strength = 3;
  FIELDS(freq, strength)
};
/// A text as a template argument. It names the one number that some actions take besides their duration: To<"scale">.
template <std::size_t N>
struct Word {
  char text[N];
  // Not explicit, so that To<"scale"> can turn the literal into a Word and deduce N. N includes
  // the closing zero, 6 for "scale", and so `text` can be used as a C string.
  constexpr Word(const char (&from)[N]) { std::copy_n(from, N, text); }
};
// Lists its fields by hand instead of with FIELDS, because the name that scripts use for `value`
// comes from the template argument.
template <Word kName>
struct To {
  float duration = 0, value = 0;
  template <class F>
  void fields(F& f) {
    f("duration", duration);
    f(kName.text, value);
  }
};

// Numbers after the second are ignored, and a pair that is too short means no movement.
Vec2 pointOf(const std::vector<float>& pair) { return pair.size() < 2 ? Vec2{} : Vec2{pair[0], pair[1]}; }

/// Changes an action of the engine. `type` is the name of a curve of Ease, which changes the action's speed on the way,
/// or "repeat", which runs the action args[0] times.
struct Decoration {
  std::string type;
  std::vector<float> args;
  FIELDS(type, args)

  std::string fault() const {
    if (type == "repeat") return args.size() == 1 && args[0] >= 1 ? "" : "\"repeat\" needs how often";
    if (!curves().contains(type)) return "unknown decoration \"" + type + "\"";
    return args.empty() ? "" : "\"" + type + "\" takes no args";
  }
  // Needs a decoration that fault() has accepted, since args[0] and the curve are used here
  // without another look. The count loses its fraction: 2.7 repeats twice.
  Action apply(Action action) const {
    if (type == "repeat") return repeat(std::move(action), static_cast<int>(args[0]));
    return action.eased(curves().find(type)->second);
  }

 private:
  using Curves = std::map<std::string, float (*)(float), std::less<>>;
  // fault() and apply() share this table, so a curve added here is both accepted and usable.
  static const Curves& curves() {
    static const Curves kCurves{{"linear", Ease::linear},         {"inQuad", Ease::inQuad},
                                {"outQuad", Ease::outQuad},       {"inOutQuad", Ease::inOutQuad},
                                {"inCubic", Ease::inCubic},       {"outCubic", Ease::outCubic},
                                {"inOutCubic", Ease::inOutCubic}, {"inSine", Ease::inSine},
                                {"outSine", Ease::outSine},       {"sine", Ease::sine},
                                {"inExpo", Ease::inExpo},         {"outExpo", Ease::outExpo},
                                {"inBack", Ease::inBack},         {"outBack", Ease::outBack},
                                {"inOutBack", Ease::inOutBack},   {"outElastic", Ease::outElastic},
                                {"inBounce", Ease::inBounce},     {"outBounce", Ease::outBounce}};
    return kCurves;
  }
};
// Adds "decorate" to the arguments of any action. As it derives from Args, runNode() can hand it
// to `create` unchanged.
template <class Args>
struct Decorated : Args {
  std::optional<Decoration> decorate;
  template <class F>
  void fields(F& f) {
    Args::fields(f);
    f("decorate", decorate);
  }
};

// The decoration is read and checked only after the fields themselves have been found right.
template <class Args>
std::string decoratedFault(const Value& args) {
  if (std::string fault = argumentFault<Decorated<Args>>(args); !fault.empty()) return fault;
  const auto decorate = readFields<Decorated<Args>>(args).decorate;
  return decorate ? decorate->fault() : "";
}

/// Makes a definition that runs an action of the engine on the node. If `create` gives none, the step ends at once.
template <class Args>
ActionDefinition runNode(std::function<std::optional<Action>(StageNode&, const Args&)> create) {
  return {decoratedFault<Args>, [create](StageNode& actor, const Value& args, const ActionDefinition::Done& done) {
            const auto told = readFields<Decorated<Args>>(args);
            std::optional<Action> action = create(actor, told);
            if (action && told.decorate) action = told.decorate->apply(std::move(*action));
            // Nothing to wait for: an action without duration is started and stepped once, so that
            // it still acts on the node. `done` then runs inside start(), which is why
            // InvokeAction asks isRunning() before it keeps a stop.
            if (!action || action->duration() <= 0) {
              if (action) action->start(actor)->step(actor, 0);
              done();
              return ActionDefinition::Stop();
            }
            // Higher than the tags that screens use.
            static int tags = 1'000'000;
            const int tag = ++tags;
            // The tag belongs to the whole sequence, so stopping it also drops the call of `done`
            // at its end.
            actor.run(sequence({std::move(*action), call(done)}).tagWith(tag));
            // Refers to the node, so it must not be called after the node is gone. InvokeAction
            // calls it through the node's bind().
            return ActionDefinition::Stop([&actor, tag] { actor.stopActionsByTag(tag); });
          }};
}

Vec2 placeIn(const StageNode& node, const StoryPosition& position) {
  return calcPosition(position, node.parent() ? node.parent()->size() : Size{});
}

}  // namespace

const ActionTable& globalActions() {
  using Maybe = std::optional<Action>;
  // One table serves all nodes, as each definition gets its node only at the start. "updateNode"
  // points to a virtual method, so a subclass's setVolatileProps() is the one that runs.
  static const ActionTable kActions{
      {"updateNode", actions::make(&StageNode::setVolatileProps)},
      {"show", actions::make(&StageNode::show)},
      {"hide", actions::make(&StageNode::hide)},
      {"moveTo", runNode<Move>([](StageNode& node, const Move& move) -> Maybe {
         // Without a position the step ends at once, and the node isn't sent to the corner of its
         // parent.
         if (move.position.empty()) return {};
         return moveTo(move.duration, placeIn(node, move.position)).eased(Ease::outQuad);
       })},
      {"moveBy", runNode<MoveBy>([](StageNode&, const MoveBy& move) -> Maybe {
         // Unlike moveTo, a missing delta still gives an action, so the step lasts its full
         // duration without movement.
         return moveBy(move.duration, pointOf(move.deltaPosition));
       })},
      {"bezierTo", runNode<Bezier>([](StageNode& node, const Bezier& way) -> Maybe {
         if (way.bezier.size() != 3) return {};
         return bezierTo(way.duration, placeIn(node, way.bezier[0]), placeIn(node, way.bezier[1]),
                         placeIn(node, way.bezier[2]));
       })},
      {"bezierBy", runNode<BezierBy>([](StageNode& node, const BezierBy& way) -> Maybe {
         if (way.deltaBezier.size() != 3) return {};
         // All three deltas count from the place at the start, not from each other. From (100,
         // 50), the deltas {10, 0}, {20, 30}, {40, 0} give (110, 50), (120, 80), (140, 50).
         const Vec2 from = node.position();
         return bezierTo(way.duration, from + pointOf(way.deltaBezier[0]), from + pointOf(way.deltaBezier[1]),
                         from + pointOf(way.deltaBezier[2]));
       })},
      {"scaleTo",
       runNode<To<"scale">>([](StageNode&, const auto& to) -> Maybe { return scaleTo(to.duration, to.value); })},
      {"scaleBy",
       runNode<To<"deltaScale">>([](StageNode&, const auto& by) -> Maybe { return scaleBy(by.duration, by.value); })},
      {"rotateTo",
       runNode<To<"angle">>([](StageNode&, const auto& to) -> Maybe { return rotateTo(to.duration, to.value); })},
      {"rotateBy",
       runNode<To<"deltaAngle">>([](StageNode&, const auto& by) -> Maybe { return rotateBy(by.duration, by.value); })},
      {"fadeTo",
       runNode<To<"opacity">>([](StageNode&, const auto& to) -> Maybe { return fadeTo(to.duration, 255 * to.value); })},
      {"fadeIn", runNode<Duration>([](StageNode& node, const Duration& fade) -> Maybe {
         // Begins from nothing, whatever the opacity was. "fadeTo" goes on from the present
         // opacity.
         node.setOpacity(0);
         return fadeTo(fade.duration, 255);
       })},
      {"fadeOut", runNode<Duration>([](StageNode& node, const Duration& fade) -> Maybe {
         node.setOpacity(255);
         return fadeTo(fade.duration, 0);
       })},
      {"brightnessTo", runNode<To<"brightness">>(
                           [](StageNode&, const auto& to) -> Maybe { return brightnessTo(to.duration, to.value); })},
      {"rock", runNode<Rock>([](StageNode&, const Rock& shake) -> Maybe { return rock(shake.freq, shake.strength); })},
  };
  return kActions;
}

}  // namespace qel
