/*
 * Draws a paper cell whose frame and notches show its quality, with a picture, a lock and a red
 * point on it. Most setters only store what draw() reads later. The count is a child label
 * instead, so its style and place are changed at once, when the cell is chosen or gets another
 * size. A width below 72 makes picture and count share the space differently, and both setSize()
 * and draw() ask isSmall() for that.
 */
#include "engine/widgets/Cell.h"

#include <algorithm>

#include "engine/Pictures.h"
#include "engine/widgets/DimLooks.h"
#include "engine/widgets/RedPoint.h"

namespace qel {

namespace {

// A chosen cell has a bright middle and needs text for lit paper. On the dark one an outline sets
// the count off from the picture.
TextStyle styleOfCount(bool chosen) {
  if (chosen) return Skin::text("number 18", Surface::Lit);
  TextStyle style = Skin::text("number 18 outlined");
  style.outlineWidth = 4;
  return style;
}

/// True for small cells, whose picture stands above the count. The count would hide it otherwise.
bool isSmall(const Cell& cell) { return cell.size().width < 72; }

}  // namespace

Cell::Cell(float side) {
  _count = &makePart<Label>("", styleOfCount(false));
  _count->setName("count").setAnchor({1, 0});
  setSize({side, side});
}

void Cell::setIcon(std::string_view id) { _picture = Pictures::icon(id, 64); }

void Cell::setChosen(bool chosen) {
  if (_chosen != chosen) _count->setStyle(styleOfCount(chosen));
  _chosen = chosen;
}

void Cell::setLocked(bool locked) {
  _locked = locked;
  // Loaded at the first locking and kept afterwards, so locking again costs nothing.
  if (locked && !_lock) _lock = Pictures::icon("lock", 40);
}

void Cell::setCount(std::string_view text) { _count->setText(text); }

Node& Cell::setSize(Size size) {
  Node::setSize(size);
  // A copy has no count until clone() has looked it up.
  if (!_count) return *this;
  const bool small = isSmall(*this);
  // Small cells have the count centred at the bottom, others in the lower right corner, 9 pixels
  // from the side.
  _count->setAnchor({small ? 0.5f : 1.0f, 0}).setPosition(small ? Vec2{size.width / 2, 2} : Vec2{size.width - 9, 7});
  _count->setFit({size.width - 13, size.height});
  return *this;
}

void Cell::draw(Renderer& renderer, const Transform& world, const Look& look) {
  // The cut depends on quality and place, so that neighbours differ: quality 3 at x = 80 gives 231
  // + 10 = 241. Moving a cell sideways can change its cut.
  PaperBrush brush(renderer, world, look,
                   static_cast<std::uint32_t>(_quality * 77 + static_cast<int>(position().x) / 8));
  brush.setWobble(0.7f);
  // The frame of cells below 60 pixels shrinks with them.
  const float side = size().width, scale = std::min(1.0f, side / 60);
  const Rect whole{0, 0, side, size().height};
  // A negative `by` makes the area larger than the cell, as for the glow of a chosen one.
  const auto inset = [&](float by, float up = 0) { return Rect{by, by + up, side - 2 * by, size().height - 2 * by}; };
  const Color night = Color::hex(0x0E0B2B);
  const float radius = 12 * scale, border = 5 * scale;

  if (_chosen)
    brush.blur(inset(-4), radius, 14, Color::hex(0xFFB55A, 235));
  else if (_quality > 0 && !_locked)
    brush.blur(inset(0, -4), radius, 7, Color::hex(0x070318, 128));
  // A locked cell hides its quality. Only the other branch divides by _quality, which is above 0
  // there.
  if (_quality <= 0 || _locked) {
    brush.fill(inset(0), radius, Color::hex(0x7D72C0, 200));
    brush.fill(inset(1.5f), radius - 1, Color::hex(0x0F0B33));
  } else {
    const Skin::PaperTones tones = Skin::quality(_quality);
    // Lies 1.4 higher than the frame drawn next and stays visible as its lit upper edge.
    brush.fill({0, 1.4f, whole.width, whole.height}, radius, tones.top.mixed(Color::hex(0xFFEBC2), 0.68f));
    brush.fill(whole, radius, tones.top, tones.bottom);
    if (_chosen) {
      brush.fill(inset(border), 9 * scale, Color::hex(0xFFF6DF), Color::hex(0xF6D9A4));
    } else {
      brush.fill(inset(border), 9 * scale, tones.bottom.mixed(night, 0.55f), tones.bottom.mixed(night, 0.82f));
      brush.glow({side / 2, size().height / 2}, side * 0.5f, tones.top.withAlpha(107));
    }
    // Notches cut into the frame, as many as the quality.
    const Color notch = _chosen ? tones.bottom : Color::hex(0xFFF4DE);
    // Small cells have the notches closer together, so that all stay inside.
    const float first = border + 3, step = std::min(8.0f, (side - 2 * first + 1) / static_cast<float>(_quality));
    // The notches keep the same margin on both sides. With a side of 40 and quality 5 the step is
    // 5.67, and the last one ends at 33.67, as far from the right as the first is from the left.
    for (int i = 0; i < _quality; ++i) {
      const float x = first + step * static_cast<float>(i), y = size().height - border + 1, width = step - 1;
      // A triangle hanging from the upper frame, with its tip 6 pixels down.
      const Vertex corners[] = {{{x, y}, {}, notch}, {{x + width, y}, {}, notch}, {{x + width / 2, y - 6}, {}, notch}};
      constexpr std::uint16_t indexes[] = {0, 1, 2};
      renderer.mesh(nullptr, corners, indexes, world, look);
    }
  }
  const auto middle = [&](const Picture& picture, float share, const Look& how, float up = 0) {
    const float length = side * share;
    renderer.picture(picture, {(side - length) / 2, (size().height - length) / 2 + up, length, length}, world, how);
  };
  // The picture makes room only for a count that is there: in a cell of 60 it is then 31.2 long
  // and moved up by 7.8.
  const bool crowded = isSmall(*this) && !_count->text().empty();
  if (_picture) middle(_picture, crowded ? 0.52f : 0.62f, look, crowded ? side * 0.13f : 0);
  // Drawn after the picture, which stays visible around the lock.
  if (_locked) middle(_lock, 0.5f, dimDisabled(look));
  if (_redPoint) RedPoint::paint(renderer, world, look, {side - 4, size().height - 4});
}

std::unique_ptr<Node> Cell::clone() const {
  std::unique_ptr<Cell> copy(new Cell(ForClone{}));
  copyTo(*copy);
  // Found by its name, so the count must keep the name "count". Its style came with the copied
  // label, which is why _chosen is set without setChosen().
  copy->_count = &copy->child<Label>("count");
  copy->_picture = _picture;
  copy->_quality = _quality;
  copy->_chosen = _chosen;
  copy->_locked = _locked;
  copy->_lock = _lock;
  copy->_redPoint = _redPoint;
  return copy;
}

}  // namespace qel
