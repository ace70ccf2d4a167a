#pragma once

#include <optional>
#include <string>

#include "story/StageNode.h"
#include "story/nodes/FaceOwner.h"

namespace qel {

/// A speaker, half in sight, large. It turns to whoever speaks; out of the screen it goes face first.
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
  /// Where it looks, in the parent's space.
  void lookAt(float x) { _looksAt = x; }
  /// Lit and full, or a little smaller and in the half-dark.
  void setSpeaking(bool speaks);
  /// Its mouth moves while its words appear.
  void setTalking(bool talks);

  void setVolatileProps(const StageNodeProps& props) override;
  Vec2 overHead() const override;
  void update(float seconds) override;

 private:
  std::string _modelId;
  float _portraitScale;
  int _forward = 1;
  std::optional<float> _looksAt;
  float _x = 0, _time = 0;
  bool _talks = false;
};

}  // namespace qel
