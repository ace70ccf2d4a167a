#pragma once

#include "engine/Node.h"

namespace qel {

/// The frame and the glow of a hero's card: the rarer the hero, the stronger. Common heroes have none.
class RarityFrame : public Node {
 public:
  /// `rarity` from the table "HeroBase": 11 to 14.
  explicit RarityFrame(int rarity) : _rarity(rarity) { setAnchor({0, 0}).setTouchable(false); }

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  int _rarity;
};

}  // namespace qel
