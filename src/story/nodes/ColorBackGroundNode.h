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
    // In the middle, in place of the whole stage.
    std::vector<float> size;
    FIELDS(bgColor, size)
  };
  ColorBackGroundNode(RootNode& scene, std::string id, const Config& config);
  void show(const Show& args);
  /// Its place is the middle of the stage.
  void setVolatileProps(const StageNodeProps& props) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  FillNode& _fill;
};

}  // namespace qel
