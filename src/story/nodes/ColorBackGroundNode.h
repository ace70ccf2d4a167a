#pragma once

#include <string>
#include <vector>

#include "story/StageNode.h"
#include "story/nodes/FillNode.h"

namespace qel {

/// A colour over the whole stage, hidden at first.
class ColorBackGroundNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Show {
    std::string bgColor;
    // The size of the colour, in the middle of the stage; empty for the whole stage.
    std::vector<float> size;
    FIELDS(bgColor, size)
  };
  ColorBackGroundNode(RootNode& scene, std::string id, const Config& config);
  void show(const Show& args);
  /// Ignores place and size, because the colour stays in the middle of the stage.
  void setVolatileProps(const StageNodeProps& props) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  FillNode& _fill;
};

}  // namespace qel
