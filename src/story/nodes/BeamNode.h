#pragma once

#include <string>

#include "engine/Node.h"

namespace qel {

class RootNode;

/// The light on whoever speaks. It slides over, and goes with them.
class BeamNode : public Node {
 public:
  explicit BeamNode(RootNode& scene);
  /// A node by its id; "" puts it out.
  void shineOn(const std::string& id);
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  RootNode& _scene;
  std::string _id;
};

}  // namespace qel
