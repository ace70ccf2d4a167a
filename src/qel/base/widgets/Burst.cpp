/*
 * Draws two stars on top of each other, the first of kStars at the bottom, each from a picture
 * baked under its key and stretched to a share of the node's size. unfold() lets the whole grow
 * and turn into place.
 */
#include "qel/base/widgets/Burst.h"

#include "engine/Action.h"
#include "engine/Canvas.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"

namespace qel {

namespace {

struct Star {
  const char* key;
  Color top, bottom;
  float inner, share, turn;  // radii and size in shares of the whole
};
constexpr Star kStars[] = {
    {"burst/rose", Color::hex(0xF0566E), Color::hex(0x8E2458), 0.70f, 1.0f, 0},
    {"burst/gold", Color::hex(0xFFD268), Color::hex(0xFF9A3A), 0.76f, 0.86f, 11},
};

}  // namespace

Burst::Burst(Size size) {
  setSize(size);
  setTouchable(false);
}

void Burst::unfold() {
  setScale(0.6f).setRotation(-12);
  run(scaleTo(0.26f, 1).eased(Ease::outBack));
  run(rotateTo(0.26f, 0).eased(Ease::outBack));
}

void Burst::draw(Renderer& renderer, const Transform& world, const Look& look) {
  for (const Star& star : kStars) {
    // The picture is drawn with a fixed side, whatever the node's size, since the key doesn't tell
    // sizes apart.
    constexpr float kSide = 480, kMargin = 6;
    const Picture picture = Pictures::bake(star.key, {kSide, kSide}, [&star](float scale) {
      Canvas canvas({0, 0, kSide, kSide}, scale);
      const float outer = kSide / 2 - kMargin;
      canvas.paper(Outline::star({kSide / 2, kSide / 2}, 20, outer, outer * star.inner, 1, star.turn), star.top, star.bottom,
                   Color::hex(0xFFEBC2));
      return canvas.take();
    });
    // In a node 200 wide the gold star is 172 wide and starts at 14, so it sits in the middle.
    const float width = size().width * star.share, height = size().height * star.share;
    renderer.picture(picture, {(size().width - width) / 2, (size().height - height) / 2, width, height}, world, look);
  }
}

std::unique_ptr<Node> Burst::clone() const {
  auto copy = std::make_unique<Burst>(size());
  copyTo(*copy);
  return copy;
}

}  // namespace qel
