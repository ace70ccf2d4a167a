/*
 * Draws the small pictures of a campaign map in code, without image files. Each function gives
 * Pictures::bake a name, a size and a painter, which draws in fixed units on a canvas of the
 * requested scale. Variants that look different also have different names.
 */
#include "qel/gameplay/stage/view/MapPictures.h"

#include <string>

#include "engine/Canvas.h"
#include "engine/Pictures.h"

namespace qel {

namespace {

struct DiscLook {
  const char* name;
  float rx, ry, height;
  // The colours of the upper face.
  Color top, foot;
  // The colours of the side below it.
  Color side, sideEnd;
  // The outline of the upper face.
  Color edge;
};

const DiscLook& lookOf(DiscTone tone) {
  // The rows must stand in the order of DiscTone, because the tone's value is the index: Boss is 3
  // and reads the fourth row.
  static const DiscLook kLooks[] = {
      {"passed", 29, 15, 9, Color::hex(0xFFF6DF), Color::hex(0xF6D9A4), Color::hex(0xA4728C), Color::hex(0x7C4A72),
       Color::hex(0xFFFFFF)},
      {"open", 40, 20, 11, Color::hex(0xFFD774), Color::hex(0xFFB136), Color::hex(0xB4611F), Color::hex(0x7C3A2A),
       Color::hex(0xFFF0C0)},
      {"locked", 29, 15, 9, Color::hex(0x4A43A0), Color::hex(0x35307F), Color::hex(0x54307C), Color::hex(0x3A1C5C),
       Color::hex(0x8D84DC)},
      {"boss", 37, 19, 11, Color::hex(0xB0305C), Color::hex(0x8C2450), Color::hex(0x6A1C48), Color::hex(0x4A1238),
       Color::hex(0xF08CA0)},
  };
  return kLooks[static_cast<int>(tone)];
}

}  // namespace

Picture pointDisc(DiscTone tone) {
  static constexpr Size kRoom{108, 80};
  // kDiscTop counts from the bottom, but y on the canvas grows downwards: 80 * (1 - 0.6) puts the
  // middle of the face at y = 32.
  static constexpr Vec2 kTop{kRoom.width / 2, kRoom.height * (1 - kDiscTop)};
  const DiscLook& look = lookOf(tone);
  // The painter may hold `look` by reference, because the table is static and outlives every call.
  return Pictures::bake(std::string("stage/disc/") + look.name, kRoom, [&look](float scale) {
    Canvas canvas({0, 0, kRoom.width, kRoom.height}, scale);
    const Outline face = Outline::oval(kTop, look.rx, look.ry);
    // Painted from back to front: shadow, lower oval, the wall that joins it to the face, edge,
    // face. The edge sits 1.3 higher than the face, so only a thin rim of it stays visible at the
    // top.
    canvas.fill(Outline::oval({kTop.x, kTop.y + look.height + 3}, look.rx + 6, look.ry + 4), Color::hex(0x0D0626, 110));
    canvas.fill(face.moved(0, look.height), look.side, look.sideEnd);
    canvas.fill(Outline::rectangle({kTop.x - look.rx, kTop.y, 2 * look.rx, look.height}, 0), look.side);
    canvas.fill(face.moved(0, -1.3f), look.edge);
    canvas.fill(face, look.top, look.foot);
    return canvas.take();
  });
}

Picture wayStone(bool walked) {
  return Pictures::bake(walked ? "stage/stone/walked" : "stage/stone/ahead", {18, 14}, [walked](float scale) {
    Canvas canvas({0, 0, 18, 14}, scale);
    const Outline stone = Outline::oval({9, 6}, 7, 4.6f);
    canvas.fill(stone.moved(0, 2), Color::hex(0x0D0626, 90));
    canvas.fill(stone, Color::hex(walked ? 0xFFE3B0 : 0x7A68C8));
    return canvas.take();
  });
}

Picture nextArrow() {
  return Pictures::bake("stage/arrow", {46, 38}, [](float scale) {
    Canvas canvas({0, 0, 46, 38}, scale);
    // Symmetrical about x = 23, half the width of 46, with the tip at (23, 33).
    const Outline arrow{{{13, 4, 3}, {33, 4, 3}, {33, 15, 1}, {42, 15, 3}, {23, 33, 3}, {4, 15, 3}, {13, 15, 1}}, {}};
    canvas.paper(arrow, Color::hex(0xFFD05C));
    return canvas.take();
  });
}

}  // namespace qel
