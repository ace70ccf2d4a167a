#pragma once

#include "engine/Node.h"
#include "story/StageNode.h"

namespace qel {

/// One colour over its whole size.
class FillNode : public Node {
 public:
  explicit FillNode(Color color) { setColor(color), setTouchable(false); }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
};

/// Base of what lies over the stage and fills the screen: boxes, masks, buttons.
class FrontNode : public StageNode {
 public:
  using StageNode::StageNode;
  /// The layout places it; a script only shows and hides it.
  void setVolatileProps(const StageNodeProps& props) override {
    if (props.visible) setVisible(*props.visible);
    if (props.opacity) setOpacity(255 * *props.opacity);
  }
};

/// Black over everything, at first: "fadeOut" opens the scene, "fadeIn" closes it.
class CurtainNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  CurtainNode(RootNode& scene, std::string id, const Config& config);
};

/// A colour over the whole stage, hidden at first.
class ColorBackGroundNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Show {
    std::string bgColor;
    template <class F>
    void fields(F& f) {
      f("bgColor", bgColor);
    }
  };
  ColorBackGroundNode(RootNode& scene, std::string id, const Config& config);
  void show(const Show& args);
  /// It always covers the screen.
  void setVolatileProps(const StageNodeProps& props) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  FillNode& _fill;
};

}  // namespace qel
