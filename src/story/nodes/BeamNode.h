#pragma once

#include <string>

#include "engine/Node.h"

namespace qel {

class RootNode;

/// The light on the speaking puppet. It slides over to the next speaker, and follows when the puppet moves.
class BeamNode : public Node {
 public:
  explicit BeamNode(RootNode& scene);
  /// Lights up the node with this id; "" turns the light off.
  void shineOn(const std::string& id);
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  RootNode& _scene;
  std::string _id;
};

}  // namespace qel
