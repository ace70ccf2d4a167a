#pragma once

#include <optional>
#include <string>

#include "story/StageNode.h"
#include "story/nodes/FaceOwner.h"

namespace qel {

/// A puppet in a dialogue, large and visible from the waist up. It looks at the speaker. While it leaves the screen, it
/// looks where it goes.
class PortraitNode : public StageNode, public FaceOwner {
 public:
  struct Config : StageNodeProps {
    std::string modelId;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("modelId", modelId);
    }
  };
  PortraitNode(RootNode& scene, std::string id, const Config& config);

  float getPortraitScale() const { return _portraitScale; }
  int getForward() const { return _forward; }
  void setForward(int forward) { _forward = forward < 0 ? -1 : 1; }
  /// Makes the puppet look towards this x, in the parent's space.
  void lookAt(float x) { _looksAt = x; }
  /// The speaking puppet is bright, the others are a little smaller and darker.
  void setSpeaking(bool speaks);
  /// Moves the mouth while the puppet's text appears.
  void setTalking(bool talks);

  void setVolatileProps(const StageNodeProps& props) override;
  Vec2 overHead() const override;
  void update(float seconds) override;

 private:
  std::string _modelId;
  float _portraitScale;
  int _forward = 1;
  std::optional<float> _looksAt;
  // The x of the last frame, and the seconds for which the mouth has moved.
  float _x = 0, _time = 0;
  bool _talks = false;
};

}  // namespace qel
