#include "support/DeadButtons.h"

#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"

namespace qel {
namespace {

/// Whether the node is one of the little things to find in the background of the home view ("event points"). They may
/// lie under other nodes or over their edge.
bool isEventPoint(const Node& node) { return node.name().starts_with("EP_"); }

class ButtonTester {
 public:
  ButtonTester(TestClient& client, std::vector<std::string>& faults)
      : _client(client), _stage(client.client().stage()), _view(client.viewName()), _faults(faults) {}

  /// `window` is the part of the screen in which `node` can be seen. The rows of a list may stand partly outside it.
  void visit(Node& node, Rect window) {
    // Sometimes a mere touch already opens another view.
    if (!node.visible() || !node.touchable() || _client.viewName() != _view) return;
    if (isEventPoint(node)) return;
    const Rect area = node.worldBounds();
    if (dynamic_cast<ScrollView*>(&node)) window = window.overlap(area);
    const auto* button = dynamic_cast<const Button*>(&node);
    if (button && button->enabled() && !node.hasTouchListeners())
      _faults.push_back(pathOf(node) + " is heard by nobody");
    if (node.hasTouchListeners() && area.squarePixels() == 0)
      _faults.push_back(pathOf(node) + " listens, but has no size");
    if (node.hasTouchListeners() && area.width <= kLargest.width && area.height <= kLargest.height) {
      const Rect seen = area.overlap(window);
      if (seen.squarePixels() > 0.5f * area.squarePixels()) touch(node, seen);
    }
    for (const auto& child : node.children()) visit(*child, window);
  }

 private:
  // Larger nodes are not touched, because other nodes stand on them.
  static constexpr Size kLargest{600, 400};
  // A node is touched in a grid of so many columns and rows.
  static constexpr int kAcross = 4;

  void touch(Node& node, const Rect& area) {
    int lost = 0;
    std::string other;
    for (int i = 0; i < kAcross * kAcross; ++i) {
      const Vec2 share{(static_cast<float>(i % kAcross) + 0.5f) / kAcross,
                       (static_cast<float>(i / kAcross) + 0.5f) / kAcross};
      const Vec2 at{area.x + area.width * share.x, area.y + area.height * share.y};
      constexpr int kId = 7;
      _stage.touch({.id = kId, .phase = Touch::Phase::Began, .at = at});
      const Node* taker = _stage.holder(kId);
      // A panel around the node may take the touch in its place, but another button may not.
      const bool mine = !taker || isEventPoint(*taker) || taker->standsIn(node) ||
                        (node.standsIn(*taker) && !dynamic_cast<const Button*>(taker));
      if (!mine) ++lost, other = pathOf(*taker);
      _stage.touch({.id = kId, .phase = Touch::Phase::Canceled, .at = at});
    }
    if (lost * 4 >= kAcross * kAcross && _client.viewName() == _view)
      _faults.push_back(pathOf(node) + " lies under " + other + ": " + std::to_string(lost) +
                        " of 16 touches are lost");
  }

  TestClient& _client;
  Stage& _stage;
  const std::string _view;
  std::vector<std::string>& _faults;
};

}  // namespace

std::vector<std::string> findDeadButtons(TestClient& client, Node& view) {
  std::vector<std::string> faults;
  const Size screen = client.client().stage().size();
  ButtonTester(client, faults).visit(view, {0, 0, screen.width, screen.height});
  return faults;
}

}  // namespace qel
