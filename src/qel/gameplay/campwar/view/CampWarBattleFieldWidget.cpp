/*
 * Switches a rug between its lit and unlit pictures and tests whether a touch falls within its
 * drawn outline.
 */
#include "qel/gameplay/campwar/view/CampWarBattleFieldWidget.h"

#include <iterator>

namespace qel {
namespace {

/// The outline of the drawn rug, in pixels from the lower left corner of the widget.
constexpr Vec2 kOutline[] = {{15, 28}, {22, 21}, {133, 21}, {151, 28}, {198, 85}, {191, 92}, {78, 92}, {58, 84}};

// Counts the edges to the right of the point; an odd number means inside. At (100, 50) only the
// right edge counts, crossed at x = 169, while the left one is crossed at x = 32. Level edges fail
// the first test, so the division never has a zero divisor.
bool isInside(Vec2 point) {
  bool inside = false;
  for (std::size_t i = 0, last = std::size(kOutline) - 1; i < std::size(kOutline); last = i++) {
    const Vec2 a = kOutline[i], b = kOutline[last];
    if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x)
      inside = !inside;
  }
  return inside;
}

}  // namespace

CampWarBattleFieldWidget::CampWarBattleFieldWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _index(data.index) {
  setHighlight(false);
}

bool CampWarBattleFieldWidget::checkCollision(Vec2 worldPt) const {
  return isInside(child("touch_layer").fromWorld(worldPt));
}

void CampWarBattleFieldWidget::setHighlight(bool isHighlight) {
  child("empty").setVisible(!isHighlight);
  child("active").setVisible(isHighlight);
}

}  // namespace qel
