#pragma once

#include "engine/Node.h"

namespace qel {

/// The trim of a hero's card and the light on its paper: the rarer the hero, the more gold. Common heroes have none.
class RarityFrame : public Node {
 public:
  /// As "HeroBase" has it: 11 to 14.
  explicit RarityFrame(int rarity) : _rarity(rarity) { setAnchor({0, 0}).setTouchable(false); }

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  int _rarity;
};

}  // namespace qel
