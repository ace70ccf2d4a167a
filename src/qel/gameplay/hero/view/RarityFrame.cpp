/*
 * Draws the trim of a hero's card from a small table: it looks up the rarity of the node, then
 * paints a glow, a line and, for the highest rarity, four pins.
 */
#include "qel/gameplay/hero/view/RarityFrame.h"

#include "engine/Skin.h"

namespace qel {

void RarityFrame::draw(Renderer& renderer, const Transform& world, const Look& look) {
  // The frame of a rarity: its line, the glow inside it, and whether it has pins in its corners.
  struct Trim {
    int rarity;
    Color line;
    float width;
    Color light;
    bool pinned;
  };
  static const Trim trims[] = {
      {12, Color::hex(0xE9E3FF, 190), 2, Color::hex(0xB9A8F0, 70), false},
      {13, Color::hex(0xFFC24A), 3, Color::hex(0xFFB55A, 110), false},
      {14, Color::hex(0xFFDD8C), 4, Color::hex(0xFFB55A, 150), true},
  };
  for (const Trim& trim : trims) {
    // Rarity 11 has no entry, so the loop ends without drawing anything.
    if (trim.rarity != _rarity) continue;
    PaperBrush brush(renderer, world, look);
    const float width = size().width, height = size().height;
    brush.glow({width / 2, height * 0.58f}, width * 0.5f, trim.light);
    brush.line({4, 4, width - 8, height - 8}, 9, trim.width, trim.line);
    if (trim.pinned)
      for (const float x : {6.0f, width - 6})
        for (const float y : {6.0f, height - 6}) drawPin(renderer, world, look, {x, y}, 5);
  }
}

std::unique_ptr<Node> RarityFrame::clone() const {
  // The rarity has to go through the constructor, because copyTo of the base Node doesn't know it.
  auto copy = std::make_unique<RarityFrame>(_rarity);
  copyTo(*copy);
  return copy;
}

}  // namespace qel
