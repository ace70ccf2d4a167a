#pragma once

#include <optional>
#include <string>
#include <vector>

#include "story/StageNode.h"

namespace qel {

enum class CameraMoveType { kHorizontal = 1, kVertical, kBoth };

/// Pans and zooms the whole stage. The camera never shows what is beyond the scenery.
class CameraNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Move {
    // A point of the screen that comes to its middle.
    std::vector<float> position;
    // For moveBy: how far the camera moves, in pixels. The stage moves the other way.
    std::vector<float> deltaPosition;
    // For movingshot: the id of the node to look at.
    std::string focus;
    // For movingshot: whether the camera looks at the node only once and doesn't follow it.
    bool oneshot = false;
    float duration = 0;
    CameraMoveType moveType = CameraMoveType::kHorizontal;
    // Width and height of the area that the camera stays in, if smaller than the scenery.
    std::vector<float> range;
    FIELDS(position, deltaPosition, focus, oneshot, duration, moveType, range)
  };
  struct Scale {
    float scale = 1, duration = 0;
    FIELDS(scale, duration)
  };
  CameraNode(RootNode& scene, std::string id, const Config&) : StageNode(scene, std::move(id)) {}
  ActionDefinition::Stop moveTo(const Move& args, ActionDefinition::Done done);
  ActionDefinition::Stop moveBy(const Move& args, ActionDefinition::Done done);
  ActionDefinition::Stop scaleTo(const Scale& args, ActionDefinition::Done done);
  ActionDefinition::Stop movingshot(const Move& args, ActionDefinition::Done done);
  void update(float seconds) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  ActionDefinition::Stop pan(Vec2 from, Vec2 way, const Move& args, ActionDefinition::Done done);
  /// The nearest position of the stage at which it still covers the screen.
  Vec2 within(Vec2 position, float scale, const std::vector<float>& range = {}) const;
  /// How far the stage must move to show this node in the middle of the screen; nothing if there is no such node.
  std::optional<Vec2> wayTo(const std::string& node) const;
  // How the camera follows a node. `focus` is "" when it follows none.
  Move _follows;
  /// Where the followed node stood when the camera last looked at it.
  Vec2 _seen;
  /// Where moveBy wanted the stage, also beyond the edge of the scenery. The next moveBy starts from there, so that the
  /// way back ends where the camera was at first.
  std::optional<Vec2> _wanted;
};

}  // namespace qel
