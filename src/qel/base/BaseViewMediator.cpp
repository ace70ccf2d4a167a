/*
 * Fits a view into the safe area and keeps the pages shown inside its slots. The pages of all
 * slots share one list and are told apart by their parent node. Layout passes from host to page,
 * and a page leaves the list before its node ends.
 */
#include "qel/base/BaseViewMediator.h"

#include <algorithm>

#include "engine/Arrange.h"
#include "engine/Backdrop.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "qel/base/ViewNode.h"
#include "qel/base/ViewRegistry.h"

namespace qel {

BaseViewMediator::BaseViewMediator(const ViewContext& context)
    : ScreenPart(context.client, context.view), _info(context.info) {}

const std::string& BaseViewMediator::getViewName() const { return _info.name; }

// The outer node reaches the frame's far corner, while the view gets only the safe part: a frame
// at x 0, 1000 wide, with left 50 and right 30 puts the view at x 50, 920 wide.
void BaseViewMediator::adjustLayout(const ViewFrame& frame) {
  ViewNode::of(*this).setSize({frame.x + frame.width, frame.y + frame.height});
  const Rect safe = frame.safe();
  view().setAnchor({0, 0}).setPosition(safe.x, safe.y).setSize(safe.size());
  qel::adjustLayout(view());
  // Pages come last, because their slots have just got new sizes; hidden ones are fitted too.
  for (BaseViewMediator* page : _pages) page->fitSlot();
}

void BaseViewMediator::fitSlot() {
  const Size slot = ViewNode::of(*this).parent()->size();
  adjustLayout({{0, 0, slot.width, slot.height}});
}

BaseViewMediator& BaseViewMediator::showPage(std::string_view path, const Route& route) {
  Node& slot = child(path);
  BaseViewMediator* wanted = nullptr;
  for (BaseViewMediator* page : _pages) {
    ViewNode& node = ViewNode::of(*page);
    if (node.parent() != &slot) continue;
    const bool shows = page->getViewName() == route.view;
    if (shows && !node.visible()) client().stage().protect(node);
    node.setVisible(shows);
    if (shows) wanted = page;
  }
  if (wanted) {
    // A page that is already there keeps its state, and the route's payload doesn't reach it.
    wanted->refreshView();
    return *wanted;
  }
  const ViewInfo& info = client().views().require(route.view);
  BaseViewMediator& page = ViewNode::make(client(), info, slot).mediator();
  client().stage().protect(ViewNode::of(page));
  // Host and list are set before onRegister, so the page can already use host() there.
  page._host = this;
  _pages.push_back(&page);
  page.onRegister();
  page.fitSlot();
  info.enter(page, route.payload);
  return page;
}

BaseViewMediator* BaseViewMediator::page(std::string_view path) const {
  const Node* slot = view().find(path);
  for (BaseViewMediator* page : _pages) {
    const ViewNode& node = ViewNode::of(*page);
    if (node.parent() == slot && node.visible()) return page;
  }
  return nullptr;
}

void BaseViewMediator::removePages(std::string_view path) {
  const Node* slot = &child(path);
  // A copy, because the erase below would upset a loop over _pages.
  const auto pages = _pages;
  for (BaseViewMediator* page : pages) {
    ViewNode& node = ViewNode::of(*page);
    if (node.parent() != slot) continue;
    std::erase(_pages, page);
    node.end();
  }
}

void BaseViewMediator::endPages() {
  const auto pages = std::move(_pages);
  _pages.clear();
  for (BaseViewMediator* page : pages) ViewNode::of(*page).end();
}

void BaseViewMediator::adaptBackground(Node* node, Vec2 anchor) {
  Stage* stage = view().stage();
  if (!node || !node->parent() || !stage) return;
  const Size screen = stage->size();
  // The screen's corners in the parent's coordinates: under an unscaled parent at x 50, low.x is
  // -50.
  const Vec2 low = node->parent()->fromWorld({0, 0});
  const Vec2 high = node->parent()->fromWorld({screen.width, screen.height});
  const Rect area{low.x, low.y, high.x - low.x, high.y - low.y};
  // Scenery paints itself for any size; stretched, it would lose its edges.
  if (dynamic_cast<Backdrop*>(node)) node->setSize(area.size());
  coverRegion(node->setAnchor(anchor), area, anchor);
}

}  // namespace qel
