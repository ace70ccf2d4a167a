/*
 * Knows how each type of node that scripts can name is checked and made, and describes the nodes
 * that a scene has without its script naming them. RootNode::addChild() makes nodes through the
 * first table. RootNode::getChildById() turns to the second when the scene has no node with an id,
 * and passes the description found to addChild(), so supplied nodes are made like those of a
 * script. Both tables are built at first use and don't change, so the pointers handed out stay
 * valid.
 */
#include <map>

#include "story/RootNode.h"
#include "story/nodes/AnimationNode.h"
#include "story/nodes/AsideNode.h"
#include "story/nodes/AudioNode.h"
#include "story/nodes/BackgroundNode.h"
#include "story/nodes/BattleDialogueNode.h"
#include "story/nodes/CameraNode.h"
#include "story/nodes/ChangeMapAnimNode.h"
#include "story/nodes/ColorBackGroundNode.h"
#include "story/nodes/ContainerNode.h"
#include "story/nodes/CurtainNode.h"
#include "story/nodes/DialogueNode.h"
#include "story/nodes/DrapesNode.h"
#include "story/nodes/ExhibitionNode.h"
#include "story/nodes/FinalEightAnimNode.h"
#include "story/nodes/GuideCueNode.h"
#include "story/nodes/GuideSkipButtonNode.h"
#include "story/nodes/ImageNode.h"
#include "story/nodes/ItemIconNode.h"
#include "story/nodes/LoopNode.h"
#include "story/nodes/MaskNode.h"
#include "story/nodes/OptionNode.h"
#include "story/nodes/PhoneDialogueNode.h"
#include "story/nodes/PhoneDialogueTipsNode.h"
#include "story/nodes/PortraitNode.h"
#include "story/nodes/RewardNode.h"
#include "story/nodes/RoleModelNode.h"
#include "story/nodes/SimpleDialogueNode.h"
#include "story/nodes/SkipButtonNode.h"
#include "story/nodes/TextNode.h"

namespace qel {

namespace {

// Lets the `actions` of a StageNodeKind be called without a test for null.
const ActionTable& noActions() {
  static const ActionTable kNone;
  return kNone;
}

// N needs a nested Config with fields, a constructor from scene, id and Config, and StageNode as a
// base. A static table() is optional.
template <class N>
StageNodeKind kind() {
  const ActionTable& (*actions)() = &noActions;
  // Decided when compiling, so a class without table() still builds and gets the empty table. A
  // table() inherited from a base counts, too.
  if constexpr (requires { N::table(); }) actions = &N::table;
  // The lambda captures nothing, because StageNodeKind holds plain function pointers. Check and
  // construction use the same Config, while addChild() reads the common properties from the same
  // value separately.
  return {argumentFault<typename N::Config>,
          [](RootNode& scene, const std::string& id, const Value& config) -> std::unique_ptr<StageNode> {
            return std::make_unique<N>(scene, id, readFields<typename N::Config>(config));
          },
          actions};
}

/// A node that every scene has, unless its script describes it otherwise.
StoryScript::Node supplied(const char* type, const char* id, Value config = Value::map()) {
  return {type, id, std::move(config)};
}
// For "anger" the resource is "anger_biaoqingfuhao". No position is given, so a script has to
// place the mark itself if it wants it elsewhere than where a new node stands.
StoryScript::Node mark(const char* id) {
  return supplied("Animation", id, Value::map({{"resource", id + std::string("_biaoqingfuhao")}, {"zorder", 4000}}));
}
// x and y are shares of the parent's size, see calcPosition(): at(0.5, 0.5, z) is (568, 320) on
// the stage of 1136 x 640, its middle.
Value at(double x, double y, int z) { return Value::map({{"position", Value::list({x, y})}, {"zorder", z}}); }

}  // namespace

const StageNodeKind* stageNodeKind(std::string_view type) {
  // The names are those that scripts use and may differ from the class, as "Music" does for
  // AudioNode. A new kind of node needs an entry here before a script or the list below can use
  // it.
  static const std::map<std::string, StageNodeKind, std::less<>> kKinds{
      {"Image", kind<ImageNode>()},
      {"BackGround", kind<BackgroundNode>()},
      {"Container", kind<ContainerNode>()},
      {"ItemIcon", kind<ItemIconNode>()},
      {"Curtain", kind<CurtainNode>()},
      {"ColorBackGround", kind<ColorBackGroundNode>()},
      {"Drapes", kind<DrapesNode>()},
      {"Portrait", kind<PortraitNode>()},
      {"RoleModel", kind<RoleModelNode>()},
      {"Animation", kind<AnimationNode>()},
      {"Text", kind<TextNode>()},
      {"Aside", kind<AsideNode>()},
      {"ChangeMapAnim", kind<ChangeMapAnimNode>()},
      {"FinalEightAnim", kind<FinalEightAnimNode>()},
      {"Dialogue", kind<DialogueNode>()},
      {"SimpleDialogue", kind<SimpleDialogueNode>()},
      {"BattleDialogue", kind<BattleDialogueNode>()},
      {"PhoneDialogue", kind<PhoneDialogueNode>()},
      {"PhoneDialogueTips", kind<PhoneDialogueTipsNode>()},
      {"Option", kind<OptionNode>()},
      {"Reward", kind<RewardNode>()},
      {"Mask", kind<MaskNode>()},
      {"Camera", kind<CameraNode>()},
      {"SkipButton", kind<SkipButtonNode>()},
      {"GuideSkipButton", kind<GuideSkipButtonNode>()},
      {"GuideCue", kind<GuideCueNode>()},
      {"GuideExhibitionNode", kind<ExhibitionNode>()},
      {"LoopNode", kind<LoopNode>()},
      {"Music", kind<AudioNode>()},
  };
  // For an unknown type addChild() passes the null on and adds nothing to the scene.
  const auto found = kKinds.find(type);
  return found == kKinds.end() ? nullptr : &found->second;
}

// Asked only when the scene has no node with this id. So a script's own "curtain" wins, as
// RootNode::make() adds the script's nodes before it asks for the curtain. After removeChild() the
// id is free again, and the next request makes a fresh node from this description.
const StoryScript::Node* suppliedNode(std::string_view id) {
  // A z only orders nodes within one container. On the stage, 2000 or more puts a node before the
  // red curtains if there is scenery, and "finalEightAnim" just reaches that; "camera" and "bg"
  // have none and count as 0. "guideMask" begins hidden, since RootNode::stopsKeys() looks at it
  // only while it is visible.
  static const std::vector<StoryScript::Node> kNodes{
      // over the stage, the last one uppermost
      supplied("Dialogue", "dialogue", Value::map({{"zorder", 100}})),
      supplied("SimpleDialogue", "simpleDialogue", Value::map({{"zorder", 110}})),
      supplied("BattleDialogue", "battleDialogue", Value::map({{"zorder", 110}})),
      supplied("PhoneDialogue", "phoneDialogue", Value::map({{"zorder", 120}})),
      supplied("PhoneDialogueTips", "phoneDialogueTips", Value::map({{"zorder", 130}})),
      supplied("Option", "option", Value::map({{"zorder", 140}})),
      supplied("Reward", "reward", Value::map({{"zorder", 150}})),
      supplied("Mask", "mask", Value::map({{"zorder", 160}})),
      supplied("Curtain", "curtain", Value::map({{"zorder", 200}})),
      supplied("SkipButton", "skipButton", Value::map({{"zorder", 210}})),
      supplied("Mask", "guideMask", Value::map({{"zorder", 300}, {"visible", false}})),
      supplied("GuideExhibitionNode", "exhibition", Value::map({{"zorder", 305}})),
      supplied("GuideCue", "guider", Value::map({{"zorder", 310}})),
      supplied("GuideCue", "guideText", Value::map({{"zorder", 320}})),
      supplied("GuideSkipButton", "guideSkipButton", Value::map({{"zorder", 330}})),
      // on the stage
      supplied("Camera", "camera"),
      supplied("BackGround", "bg"),
      supplied("ColorBackGround", "colorBg", Value::map({{"zorder", 3000}})),
      supplied("ColorBackGround", "colorBg2", Value::map({{"zorder", 3000}})),
      supplied("Drapes", "drapes", at(0.5, 0.5, 3000)),
      supplied("Text", "bz1", at(0.5, 0.5, 3001)),
      supplied("Aside", "aside", at(0.5, 0.5, 4000)),
      supplied("ChangeMapAnim", "changeMapAnim", at(0.5, 0.5, 5000)),
      supplied("FinalEightAnim", "finalEightAnim", at(0.5, 0.5, 2000)),
      mark("anger"),
      mark("speechless"),
      mark("questionMask"),
      mark("twoExclamationPoint"),
      mark("habijabi"),
      mark("sweats"),
      mark("music"),
      mark("intAndQuesMask"),
      mark("love"),
  };
  for (const StoryScript::Node& node : kNodes)
    if (node.id == id) return &node;
  return nullptr;
}

}  // namespace qel
