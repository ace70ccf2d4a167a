#pragma once

#include <string>
#include <vector>

#include "story/StageNode.h"
#include "story/nodes/FaceOwner.h"

namespace qel {

class Clip;

/// An effect, or a mark over a puppet's head. A mark stays over the head, and the puppet's face changes with it.
class AnimationNode : public StageNode {
 public:
  struct Config : StageNodeProps {
    std::string resource;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("resource", resource);
    }
  };
  struct Play {
    bool loop = false;
    // The id of the puppet that gets the mark; "" for none.
    std::string over;
    FIELDS(loop, over)
  };
  struct PlayFrames {
    // The first and the last frame; empty for the whole clip.
    std::vector<float> frames;
    float speed = 1;
    FIELDS(frames, speed)
  };
  AnimationNode(RootNode& scene, std::string id, const Config& config);

  void setVolatileProps(const StageNodeProps& props) override;
  void play(const Play& args, ActionDefinition::Done done);
  void playWithFrame(const PlayFrames& args, ActionDefinition::Done done);
  void update(float seconds) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  /// The puppet over whose head the mark is; null when there is none.
  FaceOwner* markedPuppet() const;
  Clip& _clip;
  std::string _over;
  Connection _ended;
};

}  // namespace qel
