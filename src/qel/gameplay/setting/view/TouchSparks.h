#pragma once

#include <vector>

#include "engine/Node.h"

namespace qel {

class Client;

/// The touch effect: a few stars fly from each touch, above all screens. The settings can switch it off.
class TouchSparks : public Node {
 public:
  explicit TouchSparks(Client& client);

  bool onTouch(const Touch& touch) override;
  bool hits(Vec2) const override { return true; }
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  struct Spark {
    Vec2 at;
    float age = 0;
  };
  Client& _client;
  std::vector<Spark> _sparks;
};

}  // namespace qel
