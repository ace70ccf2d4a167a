#pragma once

#include <functional>
#include <string>
#include <vector>

#include "story/nodes/FrontNode.h"

namespace qel {

class FillNode;

/// A mask over the whole screen. For stories it flashes in colours. For tutorials it darkens everything around a hole,
/// through which the player sees what to touch.
class MaskNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct FlashColor {
    std::string color = "#FFFFFF";
    // The opacity from 0 to 1, and seconds.
    float alpha = 1, fadein = 0, duration = 1, fadeout = 0;
    FIELDS(color, alpha, fadein, duration, fadeout)
  };
  struct Flash {
    std::vector<FlashColor> arr;
    // Whether the last colour stays on the screen.
    bool isSave = false;
    FIELDS(arr, isSave)
  };
  struct Show {
    float opacity = 0;
    FIELDS(opacity)
  };
  MaskNode(RootNode& scene, std::string id, const Config& config);

  ActionDefinition::Stop flashScreen(const Flash& args, ActionDefinition::Done done);

  /// Darkens the screen by `opacity`, from 0 to 1. With `touchMask` it also keeps all touches.
  void mask(bool touchMask, float opacity);
  void show(const Show& args) { mask(true, args.opacity); }
  /// Opens a hole, through which the player can see and touch the screen. `hole` is in the screen's space. A tap in the
  /// hole calls `tapped`; a tap beside it lets the edge of the hole shine.
  void openHole(const Rect& hole, std::function<void()> tapped);
  void closeHole();
  void hideMask();
  /// Whether nothing but what the hole shows can be touched.
  bool keepsTouches() const { return _touchMask; }

  bool onTouch(const Touch& touch) override;
  bool hits(Vec2 at) const override { return _touchMask || inHole(at); }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  bool inHole(Vec2 at) const;
  FillNode& _flash;
  bool _touchMask = false;
  float _darkness = 0;
  // The hole, in this node's space. Its width is 0 when there is none.
  Rect _hole;
  // From 1 to 0: how brightly the hole still shines after a tap beside it.
  float _shine = 0;
  std::function<void()> _tapped;
};

}  // namespace qel
