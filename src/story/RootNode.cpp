#include "story/RootNode.h"

#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/LayoutRules.h"
#include "engine/Stage.h"
#include "engine/widgets/Panel.h"
#include "qel/base/ScreenLayers.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/nodes/BeamNode.h"
#include "story/nodes/ContainerNode.h"
#include "story/nodes/FillNode.h"
#include "story/nodes/FrontNode.h"
#include "story/nodes/TalkBox.h"

namespace qel {

namespace {

// The name of the black node that stays for a moment after a scene, see RootNode::leave().
constexpr const char* kBlack = "story_black";
// Seconds in which the screen beneath turns black.
constexpr float kDarkenSeconds = 0.15f;

/// A black node that covers the screen beneath, and takes all touches, so that nobody taps what is disappearing.
class Darkness : public FillNode {
 public:
  Darkness() : FillNode(Color::hex(0x000000)) { setTouchable(true).setOpacity(0); }
  bool onTouch(const Touch&) override { return true; }
  bool stopsKeys() const override { return true; }
};

bool belongsInFront(const StageNode& node) { return dynamic_cast<const FrontNode*>(&node) != nullptr; }

/// Scenes in which puppets walk show the whole floor; in others the view is closer.
Backdrop::View viewOf(const StoryScript& script) {
  for (const StoryScript::Node& node : script.nodes)
    if (node.type == "RoleModel") return Backdrop::View::Battle;
  return Backdrop::View::Dialogue;
}

Node& addContainer(Node& parent, int z = 0) {
  Node& node = parent.add(std::make_unique<Node>(), z);
  node.setSize(RootNode::kSize);
  return node;
}

}  // namespace

RootNode& RootNode::make(StoryContext& context, std::shared_ptr<const StoryScript> script) {
  Node& layer = screenLayer(context.client(), ScreenLayer::Guide);
  auto made = std::make_unique<RootNode>(context, std::move(script));
  RootNode& root = *made;
  context.setScene(&root);
  // Tutorials lie above stories, because they may point at something in them.
  addFilling(layer, std::move(made), root._coversScreen ? 0 : 10);
  root.laidOut();
  for (const StoryScript::Node& node : root._script->nodes) root.addChild(node.type, node.id, node.config, node.group);
  for (const char* id : {"curtain", "skipButton"}) root.getChildById(id);
  return root;
}

RootNode::RootNode(StoryContext& context, std::shared_ptr<const StoryScript> script)
    : _context(context), _script(std::move(script)), _coversScreen(context.getAgent().coversScreen()) {
  setName(_coversScreen ? "story" : "tutorial");
  setLayoutRules(std::make_shared<LayoutRules>());
  _stage = &addContainer(*this);
  _behind = &addContainer(*_stage, 1);
  _before = &addContainer(*_stage, 2);
  _beam = &_behind->add(std::make_unique<BeamNode>(*this), -1);
  _front = &addFilling(*this, std::make_unique<Node>(), 1);
  const std::string place = _script->place.empty() ? _context.getVar("place").text() : _script->place;
  if (!place.empty()) setPlace(place);
}

void RootNode::setPlace(const std::string& name) {
  Backdrop* old = _backdrop;
  _backdrop = &_stage->add(std::make_unique<Backdrop>(name, viewOf(*_script)));
  _behind->moveTo(*_backdrop, 1);
  _before->moveTo(*_backdrop, Backdrop::kBeforeCurtain);
  if (old) old->remove();
  laidOut();
}

std::string RootNode::getPlace() const { return _backdrop ? _backdrop->scenery() : ""; }

void RootNode::laidOut() {
  const Vec2 middle{size().width / 2, size().height / 2}, before = std::exchange(_middle, middle);
  // A camera that has zoomed in still shows the same part, and nothing beyond the scenery.
  const bool isNear = _stage->scale() != Vec2{1, 1};
  const Vec2 at = _stage->position();
  _stage->setPosition(isNear ? Vec2{at.x * middle.x / before.x, at.y * middle.y / before.y} : middle);
  const Vec2 inStage{kSize.width / 2, kSize.height / 2};
  if (_backdrop) _backdrop->setSize(size()).setPosition(inStage);
  for (Node* container : {_behind, _before}) container->setPosition(_backdrop ? middle : inStage);
}

void RootNode::uncovered(std::function<void()> ready) {
  Node* black = parent()->find(kBlack);
  if (black) black->remove();
  if (!_backdrop || black) return ready();
  // The screen beneath darkens first, and meanwhile the scenery is painted.
  setVisible(false);
  _dark = &addFilling(*parent(), std::make_unique<Darkness>(), 1);
  _dark->run(sequence({fadeTo(kDarkenSeconds, 255), call(bind([this, ready = std::move(ready)] {
                         setVisible(true);
                         std::exchange(_dark, nullptr)->remove();
                         ready();
                       }))}));
}

void RootNode::leave() {
  if (_dark) std::exchange(_dark, nullptr)->remove();
  const StageNode* curtain = getChildById("curtain");
  if ((curtain->visible() && curtain->opacity() > 0) || (_backdrop && _context.getAgent().hasNext())) {
    Node& black = addFilling(*parent(), std::make_unique<FillNode>(Color::hex(0x000000)), z());
    black.setName(kBlack);
    black.run(sequence({delay(0.3f), fadeTo(0.3f, 0), removeSelf()}));
  }
  // Ignores the rest of a burst of taps, which was meant for the last text.
  if (_coversScreen) stage()->protect(stage()->root());
  remove();
}

bool RootNode::onTouch(const Touch& touch) {
  if (_coversScreen && touch.phase == Touch::Phase::Ended) completeTexts();
  return _coversScreen;
}

void RootNode::completeTexts() {
  if (std::ranges::any_of(_nodes,
                          [](const auto& entry) { return entry.second->visible() && entry.second->completeText(); }))
    tapSound(_context.client());
}

bool RootNode::onKey(Key key) {
  // In a scene that can be skipped the skip button has taken the back key already. Elsewhere the key works like a tap.
  if (_coversScreen && (key == Key::Back || key == Key::Enter || key == Key::Space)) completeTexts();
  return false;
}

/// While a tutorial keeps touches from the screen, it must keep keys from it, too.
bool RootNode::stopsKeys() const {
  return _coversScreen || std::ranges::any_of(_nodes, [](const auto& entry) {
           const auto& [id, node] = entry;
           return node->visible() && (id == "exhibition" || id == "dialogue" || (id == "guideMask" && node->hits({})));
         });
}

// --- the nodes on the stage

StageNode* RootNode::getChildById(std::string_view id) {
  if (const auto found = _nodes.find(id); found != _nodes.end()) return found->second;
  const StoryScript::Node* supplied = suppliedNode(id);
  return supplied ? addChild(supplied->type, supplied->id, supplied->config) : nullptr;
}

StageNode* RootNode::addChild(std::string_view type, const std::string& id, const Value& config,
                              std::string_view group) {
  const StageNodeKind* kind = stageNodeKind(type);
  if (!kind) return nullptr;
  std::unique_ptr<StageNode> made = kind->make(*this, id, config);
  StageNode& node = *made;
  node.setName(id);
  auto* container = group.empty() ? nullptr : dynamic_cast<ContainerNode*>(getChildById(group));
  _nodes[id] = &node;
  const auto props = readFields<StageNodeProps>(config);
  const int z = props.zorder.value_or(0);
  if (belongsInFront(node)) {
    addFilling(*_front, std::move(made), z);
  } else if (container) {
    container->add(std::move(made), z);
  } else {
    (_backdrop && z >= kBeforeFrame ? _before : _behind)->add(std::move(made), z);
  }
  node.setVolatileProps(props);
  return &node;
}

void RootNode::removeChild(StageNode& node) {
  std::vector<StageNode*> gone;
  for (const auto& [id, each] : _nodes)
    if (each->standsIn(node)) gone.push_back(each);
  for (const StageNode* each : gone) _nodes.erase(each->getId());
  node.remove();
  for (StageNode* each : gone) each->removed()();
}

void RootNode::setOrder(StageNode& node, int z) {
  if (node.z() == z && node.parent()) return;
  if (dynamic_cast<ContainerNode*>(node.parent())) return void(node.setZ(z));
  Node* wanted = belongsInFront(node) ? _front : _backdrop && z >= kBeforeFrame ? _before : _behind;
  node.parent() == wanted ? void(node.setZ(z)) : node.moveTo(*wanted, z);
}

}  // namespace qel
