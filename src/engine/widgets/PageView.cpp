/*
 * Turns a scroll view into pages as long as the view. laidOut() gives each visible child a page,
 * restFor() picks the whole page where a movement ends, and offsetChanged() derives the current
 * page from the offset and signals it.
 */
#include "engine/widgets/PageView.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "engine/Renderer.h"
#include "engine/Skin.h"
#include "engine/Stage.h"

namespace qel {

// The range is how far the view can scroll, one page less than the content: 600 at a page length
// of 300 makes 3 pages. A view without a length counts as one page, which also avoids dividing by
// zero.
int PageView::pages() const {
  return pageLength() > 0
             ? std::max(
                   1,
                   static_cast<int>(std::lround((toward() == Toward::Down ? range().y : range().x) / pageLength())) + 1)
             : 1;
}

int PageView::page() const { return _shown; }

void PageView::showPage(int page, bool animated) {
  const float at = static_cast<float>(std::clamp(page, 1, pages()) - 1) * pageLength();
  scrollTo(toward() == Toward::Down ? Vec2{0, at} : Vec2{at, 0}, animated);
}

Vec2 PageView::restFor(Vec2 offset, Vec2 speed) const {
  const auto whole = [this](float at, float speed) {
    const float pages = at / std::max(1.0f, pageLength());
    // A quick flick turns one page, a slow drag goes to the nearer one.
    const float rest = std::abs(speed) > 250 ? (speed > 0 ? std::ceil(pages) : static_cast<float>(floorFixed(pages)))
                                             : std::round(pages);
    // With pages of 300, letting go at 330 is page position 1.1: a flick forwards rests at 600,
    // while a flick back or a slow drag rests at 300.
    return rest * pageLength();
  };
  return toward() == Toward::Down ? Vec2{0, whole(offset.y, speed.y)} : Vec2{whole(offset.x, speed.x), 0};
}

void PageView::offsetChanged() {
  if (pageLength() <= 0) return;
  const int now =
      std::clamp(static_cast<int>(std::lround((toward() == Toward::Down ? offset().y : offset().x) / pageLength())) + 1,
                 1, pages());
  // Scrolling within a page signals nothing. The new page is stored before the signal, so
  // listeners that ask page() get the same number.
  if (now == _shown) return;
  _shown = now;
  _pageChanged(now);
}

void PageView::laidOut() {
  const bool down = toward() == Toward::Down;
  float at = 0;
  std::vector<Node*> shown;
  for (const auto& child : content().children())
    if (child->visible()) shown.push_back(child.get());
  // Hidden children take no page, and content without visible children is still one page long.
  const float length = pageLength(), whole = length * static_cast<float>(std::max<std::size_t>(1, shown.size()));
  content().setLaidSize(down ? Size{size().width, whole} : Size{whole, size().height});
  for (Node* child : shown) {
    if (const LayoutRules* rules = child->layoutRules()) {
      if (rules->fill) child->setSize(size());
      adjustLayout(*child);
    }
    // The y axis points up, so downward pages are placed from the top: three pages of 300 have
    // their middles at 750, 450 and 150.
    const Vec2 middle =
        down ? Vec2{size().width / 2, whole - at - length / 2} : Vec2{at + length / 2, size().height / 2};
    // A position refers to the child's anchor, so the middle is shifted by the anchor's distance
    // from it.
    child->setPosition({middle.x + (child->anchor().x - 0.5f) * child->size().width,
                        middle.y + (child->anchor().y - 0.5f) * child->size().height});
    at += length;
  }
  ScrollView::laidOut();
}

std::unique_ptr<Node> PageView::clone() const {
  // The constructor for clones is protected, which std::make_unique can't reach.
  std::unique_ptr<PageView> copy(new PageView(ForClone{}, toward()));
  copyScrollTo(*copy);
  return copy;
}

}  // namespace qel
