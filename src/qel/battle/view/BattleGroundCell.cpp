/*
 * Draws one oval cell of the battle's ground. The setters only store state, and each draw() picks
 * the picture from it anew.
 */
#include "qel/battle/view/BattleGroundCell.h"

#include "engine/Canvas.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"

namespace qel {

namespace {

constexpr Size kCell{96, 34};

Picture paint(const char* name, std::uint32_t paper, std::uint32_t edge, bool glows) {
  return Pictures::bake(std::string("battle/cell ") + name, kCell, [=](float scale) {
    Canvas canvas({-kCell.width / 2, -kCell.height / 2, kCell.width, kCell.height}, scale);
    // This oval is smaller than the paper that covers it, so only its blurred rim is seen.
    if (glows) canvas.blur(Outline::oval({0, 0}, 42, 11), 5, Color::hex(0xFFB55A, 220));
    // The next three ovals have the same size and are shifted against each other, so the shadow
    // and the edge show only as thin rims. Their order matters, because each covers the one
    // before.
    canvas.fill(Outline::oval({0, 2.2f}, 44, 12), Color::hex(0x0D0626, 110));
    canvas.fill(Outline::oval({0, -1.2f}, 44, 12), Color::hex(edge));
    canvas.fill(Outline::oval({0, 0}, 44, 12), Color::hex(paper), Color::hex(paper).mixed(Color::hex(0x1A0D40), 0.35f));
    canvas.fill(Outline::oval({0, 0}, 7, 2.2f), Color::hex(0x0E0B2B));
    return canvas.take();
  });
}

}  // namespace

BattleGroundCell::BattleGroundCell(bool left, int number) : _left(left), _number(number) {
  setSize(kCell);
  setTouchable(false);
}

void BattleGroundCell::draw(Renderer& renderer, const Transform& world, const Look& look) {
  const bool lit = _status == Status::Highlight;
  // The first match wins: a highlighted cell looks lit even while it is also shown as free.
  // Occupied has no picture of its own.
  const Picture picture = lit            ? paint("lit", 0xFFC24A, 0xFFF6D6, true)
                          : _isShownFree ? paint("inviting", 0x7D83E8, 0xFFDD8C, true)
                          : _left        ? paint("own", 0x5B5FC0, 0x8E92E6, false)
                                         : paint("theirs", 0x9A4E92, 0xC47ABB, false);
  renderer.picture(picture, {0, 0, kCell.width, kCell.height}, world, look);
}

}  // namespace qel
