/*
 * Turns the JSON text of a story file into checked StoryScript objects, or into a list of faults.
 * readStories() parses the text and hands each story to readStory(), which writes out the recipes
 * first, so that the Checker sees plain steps. The Checker then fills the script's node list,
 * gathers the puppets and goes through the steps, in that order, because steps are looked up
 * against both. Faults are gathered rather than thrown, so one reading can report several, and a
 * single one empties the result for the whole file.
 */
#include "story/StoryScript.h"

#include <set>

#include "common/File.h"
#include "common/Json.h"
#include "story/RootNode.h"
#include "story/StoryRecipes.h"
#include "story/StorySteps.h"

namespace qel {

namespace {

// The depth limit also bounds how far Checker::nodes() recurses, because it goes down once for
// each nested Container.
constexpr JsonLimits kLimits{.depth = 40, .bytes = 1u << 20};
// The most steps of one story, with its recipes written out.
constexpr std::size_t kMostSteps = 2000;

/// Looks through one story, step by step, and says where something is wrong.
class Checker {
 public:
  Checker(StoryScript& script, std::string where, std::vector<std::string>& faults)
      : _script(script), _where(std::move(where)), _faults(faults) {}

  // Flattens the tree of nodes into the script's list: a Container goes in before its children,
  // and they carry its id as their group. The first member of a node gives its kind and id, and
  // what is left is its config.
  void nodes(const Value& list, const std::string& group = "") {
    for (const Value& node : list.items()) {
      if (!node.isMap() || node.empty()) {
        fault("a node must be an object", node);
        continue;
      }
      const auto& [type, id] = *node.members().begin();
      Value config = node;
      config.erase(type);
      if (type == "Container") config.erase("children");
      const StageNodeKind* kind = stageNodeKind(type);
      if (!kind) {
        fault("unknown kind of node", node);
      } else if (const std::string wrong = kind->fault(config); !wrong.empty()) {
        fault(wrong, node);
      } else if (const StoryScript::Node* supplied = suppliedNode(id.view()); supplied && supplied->type != type) {
        // Steps count on what stands in every scene.
        fault("\"" + id.text() + "\" is a " + supplied->type + " in every scene", node);
      }
      // A node with a bad config is added all the same, so that steps which name it don't bring a
      // second fault about a node that isn't there.
      _script.nodes.push_back({std::string(type), id.text(), std::move(config), group});
      if (type == "Container") nodes(node["children"], id.text());
    }
  }

  /// Finds all puppets first, because steps may name a puppet before the line that brings it on.
  void collectPortraits(const Value& step) {
    if (step["act"].view() == "dialogue.addPortrait") _portraits.insert(step["id"].text());
    each(step, [this](const Value& inner) { collectPortraits(inner); });
  }

  void steps(const Value& step) {
    // One count runs through all scenes of the story, and a list counts as well as the steps in
    // it. It rises past the limit, so the fault is reported once and whatever follows goes
    // unchecked.
    if (++_count == kMostSteps) fault("too many steps", {});
    if (_count >= kMostSteps) return;
    if (!step.isList()) {
      const std::string wrong = step.isMap() ? stepFault(step) : "a step must be an object or a list";
      // Returning here also keeps act() from seeing an act without a dot, which stepFault() turns
      // down.
      if (!wrong.empty()) return fault(wrong, step);
      if (step.contains("act")) act(step);
    }
    each(step, [this](const Value& inner) { steps(inner); });
  }

 private:
  template <class F>
  static void each(const Value& step, const F& visit) {
    if (step.isList())
      for (const Value& inner : step.items()) visit(inner);
    for (const Value& inner : step["concurrent"].items()) visit(inner);
    for (const Value& branch : step["branch"].items()) visit(branch["do"]);
  }

  void act(const Value& step) {
    const std::string_view act = step["act"].view();
    // The last dot divides the two: "a.b.show" is the action "show" of "a.b".
    const std::string id(act.substr(0, act.rfind('.'))), name(act.substr(act.rfind('.') + 1));
    const StoryScript::Node* node = _script.findNode(id);
    if (!node) node = suppliedNode(id);
    const StageNodeKind* kind = stageNodeKind(node ? node->type : _portraits.count(id) ? "Portrait" : "");
    if (!kind) return fault("there is no \"" + id + "\" in this scene", step);
    const ActionDefinition* definition = nullptr;
    // The table of the node's kind comes second, so its own action wins over a global one of the
    // same name.
    for (const ActionTable* table : {&globalActions(), &kind->actions()})
      if (const auto found = table->find(name); found != table->end()) definition = &found->second;
    if (!definition) return fault("\"" + id + "\" can't \"" + name + "\"", step);
    Value args = step;
    args.erase("act");
    if (const std::string wrong = definition->fault(args); !wrong.empty()) fault(wrong, step);
  }

  void fault(const std::string& what, const Value& where) {
    // At most so many letters of the faulty step are quoted.
    constexpr std::size_t kShown = 160;
    _faults.push_back(_where + ": " + what + (where.isNull() ? "" : " in " + writeJson(where).substr(0, kShown)));
  }

  StoryScript& _script;
  std::string _where;
  std::vector<std::string>& _faults;
  std::set<std::string> _portraits;
  std::size_t _count = 0;
};

std::shared_ptr<const StoryScript> readStory(std::string_view name, const Value& from, std::string_view file,
                                             std::vector<std::string>& faults) {
  const std::string where = std::string(file) + ", " + std::string(name);
  if (!isSafeFileName(name)) return faults.push_back(where + ": not a name for a story"), nullptr;
  for (const auto& [member, content] : from.members())
    if (member != "place" && member != "nodes" && member != "play" && member != "scenes")
      faults.push_back(where + ": unknown member \"" + std::string(member) + "\"");

  auto script = std::make_shared<StoryScript>();
  script->name = name;
  script->place = from["place"].text();
  StoryRecipes recipes(StoryScript::textPrefix(name), script->place);
  if (from.contains("play")) script->scenes.push_back({"play", recipes.expand(from["play"])});
  for (const auto& [scene, steps] : from["scenes"].members())
    script->scenes.push_back({std::string(scene), recipes.expand(steps)});
  for (const std::string& fault : recipes.faults()) faults.push_back(where + ": " + fault);
  if (script->scenes.empty()) faults.push_back(where + ": it plays nothing");

  Checker check(*script, where, faults);
  check.nodes(from["nodes"]);
  // Puppets of all scenes are known before the first step is checked, so a scene may name a puppet
  // that another one brings on.
  for (const StoryScript::Scene& scene : script->scenes) check.collectPortraits(scene.steps);
  for (const StoryScript::Scene& scene : script->scenes) check.steps(scene.steps);
  return script;
}

}  // namespace

// Cuts off the last "_V" only if nothing but digits follows, and at least one: "ch1_1b_V3" gives
// "ch1_1b", while "ch1_V" and "ch1_Vb" stay whole.
std::string StoryScript::textPrefix(std::string_view name) {
  const std::size_t version = name.rfind("_V");
  const bool versioned = version != std::string_view::npos && version + 2 < name.size() &&
                         name.find_first_not_of("0123456789", version + 2) == std::string_view::npos;
  return std::string(versioned ? name.substr(0, version) : name);
}

const StoryScript::Node* StoryScript::findNode(std::string_view id) const {
  for (const Node& node : nodes)
    if (node.id == id) return &node;
  return nullptr;
}

StoryScripts readStories(std::string_view json, std::string_view file, std::vector<std::string>& faults) {
  const JsonResult read = parseJson(json, kLimits);
  // Faults of this file are kept apart at first, because `faults` may already hold those of other
  // files, and they must not empty this result.
  std::vector<std::string> found;
  if (!read) found.push_back(std::string(file) + ": " + read.error);
  if (read && !read.value.isMap()) found.push_back(std::string(file) + ": must be an object of stories");
  StoryScripts scripts;
  for (const auto& [name, story] : read.value.members())
    scripts[std::string(name)] = readStory(name, story, file, found);
  faults.insert(faults.end(), found.begin(), found.end());
  return found.empty() ? std::move(scripts) : StoryScripts();
}

}  // namespace qel
