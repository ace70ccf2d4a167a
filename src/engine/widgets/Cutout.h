#pragma once

#include <string>
#include <string_view>

#include "engine/Node.h"

namespace qel {

/// A piece of scenery from the art data, as large as the node and sharp at every size.
class Cutout : public Node {
 public:
  explicit Cutout(std::string_view name = {});
  void setCutout(std::string_view name);

  Size naturalSize(float limit) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  std::string _name;
  Picture _picture;
  // The size for which _picture was made
  Size _painted;
};

}  // namespace qel
