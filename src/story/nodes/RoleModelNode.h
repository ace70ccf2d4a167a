#pragma once

#include <string>
#include <vector>

#include "story/StageNode.h"
#include "story/nodes/FaceOwner.h"

namespace qel {

/// A whole puppet that walks and fights.
class RoleModelNode : public StageNode, public FaceOwner {
 public:
  struct Config : StageNodeProps {
    std::string modelId;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("modelId", modelId);
    }
  };
  struct Play {
    std::string name = "stand";
    bool loop = false;
    FIELDS(name, loop)
  };
  struct PlayFrames {
    std::string name;
    // The first and the last frame, 30 a second.
    std::vector<float> frames;
    float speed = 1;
    FIELDS(name, frames, speed)
  };
  struct Walk {
    float duration = 0;
    StoryPosition position;
    std::vector<float> deltaPosition;
    FIELDS(duration, position, deltaPosition)
  };
  RoleModelNode(RootNode& scene, std::string id, const Config& config);

  void setVolatileProps(const StageNodeProps& props) override;
  Vec2 overHead() const override;
  /// With `loop` the step ends at once, else when the movement is over.
  void play(const Play& args, ActionDefinition::Done done);
  /// Plays a part of a movement. The puppet then keeps its pose, so that the next part can follow.
  ActionDefinition::Stop playWithFrame(const PlayFrames& args, ActionDefinition::Done done);
  /// The puppet walks to a place and looks where it goes.
  ActionDefinition::Stop walk(const Walk& args, ActionDefinition::Done done);
  void update(float seconds) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  std::string _hero;
  Connection _ended;
};

}  // namespace qel
