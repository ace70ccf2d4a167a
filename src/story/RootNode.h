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
class Place;

/// The stage of a running scene, over the present screen: its scenery, the nodes of its script, and those that every
/// scene has (dialogue, curtain, camera, skip button, marks ...), which are made when a step first names them.
///
/// Design size 1136 x 640, in the middle of the screen. What has a z of kBeforeFrame or more stands before the red
/// curtains of the scenery; boxes and masks lie over all of it and don't move with the camera.
class RootNode : public Node {
 public:
  static constexpr Size kSize{1136, 640};
  static constexpr int kBeforeFrame = 2000;

  /// Puts it on the screen.
  static RootNode& make(StoryContext& context, std::shared_ptr<const StoryScript> script);
  RootNode(StoryContext& context, std::shared_ptr<const StoryScript> script);

  StoryContext& context() const { return _context; }
  /// Runs once nothing of the screen beneath can be seen any more; at once for scenes that play over it.
  void uncovered(std::function<void()> ready);
  /// The scene is over. What was black stays so for a moment, so that whoever comes next can take over; and before the
  /// next script of a list it becomes black, so that the screen beneath doesn't flash up.
  void leave();

  /// Null for an id that this scene doesn't have.
  StageNode* getChildById(std::string_view id);
  /// Null for a type that doesn't exist. `group` is the id of the Container that it shall stand in.
  StageNode* addChild(std::string_view type, const std::string& id, const Value& config, std::string_view group = {});
  void removeChild(StageNode& node);
  void setOrder(StageNode& node, int z);

  /// What the camera moves.
  Node& getStageRenderNode() const { return *_stage; }
  /// Other scenery, with everybody in their places.
  void setPlace(const std::string& name);
  /// "" for a scene that plays over another screen.
  std::string getPlace() const;
  BeamNode& beam() const { return *_beam; }

  // --- for the engine
  void laidOut() override;
  bool onTouch(const Touch& touch) override;
  bool onKey(Key key) override;
  bool stopsKeys() const override;

 private:
  void hurry();

  StoryContext& _context;
  std::shared_ptr<const StoryScript> _script;
  std::map<std::string, StageNode*, std::less<>> _nodes;
  bool _coversScreen;
  Node* _stage;
  // Of the screen
  Vec2 _middle;
  Place* _place = nullptr;
  BeamNode* _beam;
  // The frame of the scenery.
  Node *_behind, *_before;
  // Over the stage
  Node* _front;
  // While the screen beneath goes.
  Node* _dark = nullptr;
};

/// What a script may write of a node of some type, and how one is made.
struct StageNodeKind {
  std::string (*fault)(const Value& config);
  std::unique_ptr<StageNode> (*make)(RootNode& scene, const std::string& id, const Value& config);
  const ActionTable& (*actions)();
};
/// Null for an unknown type.
const StageNodeKind* stageNodeKind(std::string_view type);

/// The nodes that every scene has, by their ids.
const StoryScript::Node* suppliedNode(std::string_view id);

}  // namespace qel
