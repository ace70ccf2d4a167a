/*
 * Builds the behavior nodes that play a story. A step is known by the name of its first member,
 * which kSteps maps to a pair of functions: one says what is wrong with the step, the other makes
 * its node. Checking and making are separate passes, and makeStep() counts on stepFault() having
 * accepted the step before. Lists, "concurrent" and "branch" hold further steps, so their nodes
 * are made by calling makeStep() again. Arguments are read while the nodes are made, but
 * conditions and the steps of features are looked up when the node starts.
 */
#include "story/StorySteps.h"

#include <map>

#include "engine/Action.h"
#include "engine/Device.h"
#include "engine/Stage.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/StatisticSystem.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "story/AddEventListener.h"
#include "story/Arguments.h"
#include "story/Click.h"
#include "story/EnterScene.h"
#include "story/GuideMask.h"
#include "story/InvokeAction.h"
#include "story/RootNode.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"
#include "story/StoryScript.h"
#include "story/Wait.h"

namespace qel {

// Scenes play one after the other in the order of script->scenes. Each EnterScene shares ownership
// of the script and gets its scene by name.
std::unique_ptr<SequenceBehavior> makeStory(const std::shared_ptr<const StoryScript>& script) {
  BehaviorNodes scenes;
  for (const StoryScript::Scene& scene : script->scenes)
    scenes.push_back(std::make_unique<EnterScene>(script, scene.name));
  return std::make_unique<SequenceBehavior>(iactions(std::move(scenes)));
}

namespace {

BehaviorNodes makeSteps(const Value& steps) {
  BehaviorNodes nodes;
  for (const Value& step : steps.items()) nodes.push_back(makeStep(step));
  return nodes;
}

/// Runs the first case whose condition holds.
class Branch : public BaseBehaviorNode {
 public:
  // The steps of all cases are made here, including those that are never chosen, so choosing one
  // at run time makes nothing new.
  explicit Branch(const Value& cases) {
    for (const Value& each : cases.items()) _cases.push_back({each["if"], makeStep(each["do"])});
  }
  // The chosen step is stopped before the branch itself, so that it doesn't run on without its
  // parent.
  void abort(std::optional<BehaviorResult> result = {}) override {
    if (_chosen) _chosen->abort();
    BaseBehaviorNode::abort(result);
  }

 protected:
  std::optional<BehaviorResult> start() override {
    // Cleared for each start, so that abort() can't reach a step chosen in an earlier run when no
    // case holds this time.
    _chosen = nullptr;
    for (const Case& each : _cases) {
      // A case without "if" has a null condition and always holds. It serves as the "else", and
      // cases after it are never reached.
      if (!each.condition.isNull() && !context().check(each.condition)) continue;
      _chosen = each.step.get();
      // The branch reports success whatever the result of the chosen step, so a failure inside a
      // case doesn't show outside.
      _chosen->run(context(), [this](BaseBehaviorNode&, BehaviorResult) { finish(BehaviorResult::Success); });
      return {};
    }
    // With no case that holds, the branch ends at once and the story goes on.
    return BehaviorResult::Success;
  }

 private:
  struct Case {
    Value condition;
    std::unique_ptr<BaseBehaviorNode> step;
  };
  std::vector<Case> _cases;
  BaseBehaviorNode* _chosen = nullptr;
};

// Plain function pointers, so the lambdas that fill them can't capture anything. That is why
// instant() takes its function as a template argument.
struct StepKind {
  std::string (*fault)(const Value&);
  std::unique_ptr<BaseBehaviorNode> (*make)(const Value&);
};

/// A step that calls `kDo` and ends at once.
template <class Args, void (*kDo)(StoryContext&, const Args&)>
StepKind instant() {
  // The arguments are read once, when the step is made, and kept in the closure. Changes to the
  // script's values afterwards have no effect on them.
  return {argumentFault<Args>, [](const Value& step) -> std::unique_ptr<BaseBehaviorNode> {
            return std::make_unique<CallFuncBehaviorNode>([args = readFields<Args>(step)](StoryContext& context) {
              kDo(context, args);
              return true;
            });
          }};
}
/// A step that has a class of its own, because it takes time.
template <class Step>
StepKind lasting() {
  // `Step` needs a nested Args with FIELDS and a constructor that takes it.
  return {argumentFault<typename Step::Args>, [](const Value& step) -> std::unique_ptr<BaseBehaviorNode> {
            return std::make_unique<Step>(readFields<typename Step::Args>(step));
          }};
}

// The whole step is read as arguments, including the member that names it. So the first field
// here, as in the structs below, has the name of the step: {"vibrate": 0.4} sets `vibrate`.
struct Vibrate {
  float vibrate = 0.4f;
  FIELDS(vibrate)
};
void vibrate(StoryContext& context, const Vibrate& args) {
  Device::vibrate(args.vibrate);
  // The stage shakes as well, because not every device can vibrate.
  if (RootNode* scene = context.getScene()) scene->run(rock(12, 4));
}

/// Shakes the screen, and ends when it stands still again.
class RockScreen : public BaseBehaviorNode {
 public:
  struct Args {
    bool rockScreen = true;
    float freq = 20, strength = 5;
    FIELDS(rockScreen, freq, strength)
  };
  explicit RockScreen(const Args& args) : _args(args) {}

 protected:
  // The root of the stage shakes, not just the scene of the story. The wait takes its length from
  // the same action, so both stay in step when freq or strength change.
  std::optional<BehaviorResult> start() override {
    const Action shake = rock(_args.freq, _args.strength);
    context().client().stage().root().run(shake);
    _ending = context().after(shake.duration(), [this] { finish(BehaviorResult::Success); });
    return {};
  }

 private:
  Args _args;
  Connection _ending;
};

struct SendStaticPoint {
  std::string sendStaticPoint;
  FIELDS(sendStaticPoint)
};
void sendStaticPoint(StoryContext& context, const SendStaticPoint& args) {
  context.client().get<StatisticSystem>().send(args.sendStaticPoint, "guideflow");
}

struct SetValue {
  std::string setValue;
  Value value;
  FIELDS(setValue, value)
};
void setValue(StoryContext& context, const SetValue& args) { context.setVar(args.setValue, args.value); }

struct Save {
  std::string save;
  FIELDS(save)
};
void save(StoryContext& context, const Save& args) { context.getDirector().getGuideAgent().saveGuideStep({args.save}); }

struct CheckGuideView {
  std::string checkGuideView = "homeView";
  FIELDS(checkGuideView)
};
// Three cases: the view is on top already, another scene than mainScene is open, or mainScene
// shows another view. In the last case it goes to the home view, whichever view the step names.
void checkGuideView(StoryContext& context, const CheckGuideView& args) {
  Client& client = context.client();
  QelSceneMediator& scene = client.scene();
  if (scene.getTopViewName() == args.checkGuideView) {
    // Home is open already, so the signal comes from here for steps that wait for it.
    if (args.checkGuideView == kHomeView.name)
      client.stage().atFrameEnd([&client] { client.get<StoryDirector>().notifyWaiting("enter_home_view"); });
    return;
  }
  if (scene.getViewName() != "mainScene") {
    const ViewInfo* view = client.views().find(args.checkGuideView);
    // From another scene the named view is opened directly if it is a known Area. Otherwise the
    // way leads to the home view.
    return client.switchScene("mainScene",
                              view && view->kind == ViewKind::Area ? Route{.view = view->name} : Route::to(kHomeView));
  }
  scene.switchView(Route::to(kHomeView));
}

struct DispatchEvent {
  std::string dispatchEvent;
  Value data;
  FIELDS(dispatchEvent, data)
};
void dispatchEvent(StoryContext& context, const DispatchEvent& args) {
  context.getDirector().dispatch(args.dispatchEvent, args.data);
}

struct RemoveEventListener {
  std::string removeEventListener;
  FIELDS(removeEventListener)
};
void removeEventListener(StoryContext& context, const RemoveEventListener& args) {
  context.getDirector().removeEventListenerById(args.removeEventListener);
}

struct ShowGuideMask {
  bool showGuideMask = true;
  FIELDS(showGuideMask)
};
// The value of the step isn't used, since showing and hiding are two steps of their own.
void showGuideMask(StoryContext& context, const ShowGuideMask&) { maskScreen(context, true); }

struct HideGuideMask {
  bool hideGuideMask = true;
  FIELDS(hideGuideMask)
};
void hideGuideMask(StoryContext& context, const HideGuideMask&) { maskScreen(context, false); }

/// A step that a feature does with its own screen; see StoryDirector::setStep().
class FeatureStep : public BaseBehaviorNode {
 public:
  // Keeps the whole step, so the feature gets the naming member along with the others.
  explicit FeatureStep(const Value& step) : _name((*step.members().begin()).first), _args(step) {}

 protected:
  std::optional<BehaviorResult> start() override {
    // Looked up at the start and not when the node is made, so a feature may set its step after
    // the story was built. If there is none, the story goes on as if the step were done.
    const StoryDirector::Step* step = context().getDirector().step(_name);
    if (!step) return BehaviorResult::Success;
    (*step)(context(), _args, bind([this] { finish(BehaviorResult::Success); }));
    return {};
  }

 private:
  std::string _name;
  Value _args;
};
// One kind serves all features, because FeatureStep takes its name from the step. The arguments
// aren't checked when the script is read.
constexpr StepKind kFeatureStep = {
    [](const Value&) { return std::string(); },
    [](const Value& step) -> std::unique_ptr<BaseBehaviorNode> { return std::make_unique<FeatureStep>(step); }};

const std::map<std::string, StepKind, std::less<>> kSteps{
    {"act",
     {[](const Value& step) {
        // Looks just for a dot. Whether the node and its action exist is checked by the Checker in
        // StoryScript.cpp, which knows the nodes of the scene.
        return std::string(step["act"].view().find('.') == std::string_view::npos ? "act must be \"node.action\"" : "");
      },
      [](const Value& step) -> std::unique_ptr<BaseBehaviorNode> {
        const std::string act = step["act"].text();
        // Must split at the last dot, as Checker::act() does, or the action that was checked would
        // not be the one that runs.
        const std::size_t dot = act.rfind('.');
        Value args = step;
        args.erase("act");
        return std::make_unique<InvokeAction>(act.substr(0, dot), act.substr(dot + 1), args);
      }}},
    {"concurrent",
     {[](const Value& step) {
        // The maker reads nothing but the list, so further members are turned down instead of
        // being dropped silently.
        return std::string(step.size() == 1 && step["concurrent"].isList() ? "" : "concurrent must be a list, alone");
      },
      [](const Value& step) -> std::unique_ptr<BaseBehaviorNode> {
        return std::make_unique<ParallelSelectorBehavior>(iactions(makeSteps(step["concurrent"])));
      }}},
    {"branch",
     {[](const Value& step) {
        if (step.size() != 1 || !step["branch"].isList()) return std::string("branch must be a list, alone");
        // Covers the conditions and the presence of "do". The steps inside are left to the
        // Checker, which visits them one by one.
        for (const Value& each : step["branch"].items()) {
          if (!each.contains("do")) return std::string("each case needs \"do\"");
          if (std::string fault = StoryContext::conditionFault(each["if"]); !fault.empty()) return fault;
        }
        return std::string();
      },
      [](const Value& step) -> std::unique_ptr<BaseBehaviorNode> { return std::make_unique<Branch>(step["branch"]); }}},
    {"sleep",
     {[](const Value& step) { return argumentFault<float>(step["sleep"]); },
      [](const Value& step) -> std::unique_ptr<BaseBehaviorNode> {
        // The script's number is multiplied by 1000 for the delay: 1.5 becomes 1500.
        return std::make_unique<DelayBehaviorNode>(std::make_unique<EmptyBehaviorNode>(),
                                                   step["sleep"].number() * 1000);
      }}},
    {"vibrate", instant<Vibrate, vibrate>()},
    {"rockScreen", lasting<RockScreen>()},
    {"sendStaticPoint", instant<SendStaticPoint, sendStaticPoint>()},
    {"setValue", instant<SetValue, setValue>()},
    {"save", instant<Save, save>()},
    {"checkGuideView", instant<CheckGuideView, checkGuideView>()},
    {"showGuideMask", instant<ShowGuideMask, showGuideMask>()},
    {"hideGuideMask", instant<HideGuideMask, hideGuideMask>()},
    {"dispatchEvent", instant<DispatchEvent, dispatchEvent>()},
    {"removeEventListener", instant<RemoveEventListener, removeEventListener>()},
    {"addEventListener", lasting<AddEventListener>()},
    {"wait", lasting<Wait>()},
    {"click", lasting<Click>()},
    {"campWarInnerScale", kFeatureStep},
    {"campWarChangeInnerScale", kFeatureStep},
    {"campWarResumeInnerScale", kFeatureStep},
    {"showCampWarGrid", kFeatureStep},
    {"showCampWarTeach", kFeatureStep},
    {"showCampWarRule", kFeatureStep},
    {"checkCampWarTeamStatus", kFeatureStep},
    {"checkClubArenaBoxStatus", kFeatureStep},
};

/// The kind of the step, which is the name of its first member.
std::string_view nameOf(const Value& step) {
  // Empty for a list, an empty object or a plain value. No entry of kSteps has an empty name, so
  // these count as unknown.
  return step.isMap() && !step.empty() ? (*step.members().begin()).first : std::string_view();
}

}  // namespace

// A list becomes a sequence, and lists within lists become sequences within it. A step with an
// unknown name makes at() throw std::out_of_range, so run stepFault() first.
std::unique_ptr<BaseBehaviorNode> makeStep(const Value& step) {
  if (step.isList()) return std::make_unique<SequenceBehavior>(iactions(makeSteps(step)));
  return kSteps.at(std::string(nameOf(step))).make(step);
}

// Judges this one step and not those inside it. A list gives "unknown step", so callers must take
// lists apart themselves, as Checker::steps() does.
std::string stepFault(const Value& step) {
  const auto found = kSteps.find(nameOf(step));
  return found == kSteps.end() ? "unknown step" : found->second.fault(step);
}

}  // namespace qel
