#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "story/StageNode.h"
#include "story/StoryScript.h"

namespace qel {

class BeamNode;
class Backdrop;

/// The stage of a running scene, over the present screen: its scenery, the nodes of its script, and those that every
/// scene has (dialogue, curtain, camera, skip button, marks ...), which are made when a step first names them.
///
/// The stage has the design size 1136 x 640 and is in the middle of the screen. Nodes with a z of kBeforeFrame or more
/// stand before the red curtains of the scenery. Boxes and masks lie over the stage and don't move with the camera.
class RootNode : public Node {
 public:
  static constexpr Size kSize{1136, 640};
  static constexpr int kBeforeFrame = 2000;

  /// Makes the stage and puts it on the screen.
  static RootNode& make(StoryContext& context, std::shared_ptr<const StoryScript> script);
  RootNode(StoryContext& context, std::shared_ptr<const StoryScript> script);

  StoryContext& context() const { return _context; }
  /// Calls `ready` when the screen beneath is covered, or at once if the scene plays over that screen.
  void uncovered(std::function<void()> ready);
  /// Ends the scene. A black screen stays black for a moment, so that the next scene can begin in the dark. Before the
  /// next script of a list the screen turns black anyway, so that the screen beneath doesn't flash up.
  void leave();

  /// Null for an id that this scene doesn't have.
  StageNode* getChildById(std::string_view id);
  /// Null for a type that doesn't exist. `group` is the id of the Container that gets the node; "" for the stage.
  StageNode* addChild(std::string_view type, const std::string& id, const Value& config, std::string_view group = {});
  void removeChild(StageNode& node);
  void setOrder(StageNode& node, int z);

  /// The node with everything that the camera moves.
  Node& getStageRenderNode() const { return *_stage; }
  /// Changes the scenery; all nodes stay where they are.
  void setPlace(const std::string& name);
  /// The name of the scenery; "" for a scene that plays over another screen.
  std::string getPlace() const;
  BeamNode& beam() const { return *_beam; }

  // --- for the engine
  void laidOut() override;
  bool onTouch(const Touch& touch) override;
  bool onKey(Key key) override;
  bool stopsKeys() const override;

 private:
  /// What a tap on the stage does: completes the texts that are still appearing, or goes on after them.
  void completeTexts();

  StoryContext& _context;
  std::shared_ptr<const StoryScript> _script;
  std::map<std::string, StageNode*, std::less<>> _nodes;
  bool _coversScreen;
  Node* _stage;
  // The middle of the screen.
  Vec2 _middle;
  Backdrop* _backdrop = nullptr;
  BeamNode* _beam;
  // What stands behind and before the red curtains of the scenery.
  Node *_behind, *_before;
  // Boxes, masks and buttons, which lie over the stage.
  Node* _front;
  // The darkness that covers the screen beneath before the scene begins; null afterwards.
  Node* _dark = nullptr;
};

/// A type of node: what is wrong with a script's description of one, how one is made, and its own actions.
struct StageNodeKind {
  std::string (*fault)(const Value& config);
  std::unique_ptr<StageNode> (*make)(RootNode& scene, const std::string& id, const Value& config);
  const ActionTable& (*actions)();
};
/// Null for an unknown type.
const StageNodeKind* stageNodeKind(std::string_view type);

/// The node with this id that every scene has; null when there is none.
const StoryScript::Node* suppliedNode(std::string_view id);

}  // namespace qel
