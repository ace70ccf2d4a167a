#include "support/LayoutFaults.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "engine/Backdrop.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Shade.h"
#include "engine/widgets/Tab.h"

namespace qel {
namespace {

// The smallest width and height of a button that a finger hits easily.
constexpr float kSmallestButton = 40;
// The smallest readable size of letters.
constexpr float kSmallestLetters = 13;
// Pixels by which a node may reach beyond another without being reported.
constexpr float kOverhang = 4;

bool reachesBeyond(const Rect& inner, const Rect& outer) {
  return inner.x < outer.x - kOverhang || inner.y < outer.y - kOverhang || inner.right() > outer.right() + kOverhang ||
         inner.top() > outer.top() + kOverhang;
}

class Finder {
 public:
  explicit Finder(Node& view) : _view(view) {
    _screen = view.stage() ? Rect{0, 0, view.stage()->size().width, view.stage()->size().height} : view.worldBounds();
  }

  std::vector<std::string> find() {
    visit(_view, _screen, nullptr, false);
    for (std::size_t i = 0; i < _things.size(); ++i)
      for (std::size_t j = i + 1; j < _things.size(); ++j) compare(_things[i], _things[j]);
    return std::move(_faults);
  }

 private:
  struct Thing {
    Node* node;
    Rect area;
    bool button;
  };

  static std::string describe(const Node& node) {
    std::string path = pathOf(node);
    if (const auto* label = dynamic_cast<const Label*>(&node)) path += " \"" + label->text().substr(0, 40) + "\"";
    return path.empty() ? "a node without a name" : path;
  }
  void report(const Node& node, std::string_view what) { _faults.push_back(describe(node) + " " + std::string(what)); }

  /// `window` is the part of the screen in which `node` can be seen; `textPanel` is the panel that texts stand on, or
  /// null. With `scrolls` the node is inside a scroll view and may reach beyond both.
  void visit(Node& node, Rect window, const Panel* textPanel, bool scrolls) {
    if (!node.visible() || node.opacity() < 1) return;
    const Rect area = node.worldBounds();
    const bool fillsScreen = area.overlap(_screen).squarePixels() > 0.9f * _screen.squarePixels();
    if (dynamic_cast<const Shade*>(&node)) {
      // A shade that covers the screen hides everything behind it, so what was found there no longer counts.
      if (fillsScreen) _things.clear();
      return;
    }
    if (fillsScreen && dynamic_cast<const Backdrop*>(&node))
      for (const Thing& thing : std::exchange(_things, {})) report(*thing.node, "lies behind the scenery");
    if (const auto* panel = dynamic_cast<const Panel*>(&node);
        panel && !panel->look().empty() && panel->look() != "line")
      textPanel = panel;
    if (const auto* label = dynamic_cast<const Label*>(&node)) {
      if (!label->text().empty()) checkText(*label, textPanel, scrolls);
    } else if (dynamic_cast<const Button*>(&node) || dynamic_cast<const Tab*>(&node) ||
               dynamic_cast<const CheckBox*>(&node)) {
      if (area.overlap(window).squarePixels() > 0) {
        if (area.width < kSmallestButton || area.height < kSmallestButton)
          report(node, "is too small for a thumb: " + numberText(std::round(area.width)) + " x " +
                           numberText(std::round(area.height)));
        if (!scrolls && reachesBeyond(area, window)) report(node, "lies partly outside");
        _things.push_back({&node, area.overlap(window), true});
      }
      // The caption of a button is fitted to the button itself.
      textPanel = nullptr;
    }
    if (dynamic_cast<const ScrollView*>(&node)) {
      window = window.overlap(area);
      scrolls = true;
    }
    for (const auto& child : node.children()) visit(*child, window, textPanel, scrolls);
  }

  void checkText(const Label& label, const Panel* textPanel, bool scrolls) {
    const Size shown = label.textSize();
    const Rect area = label.worldBounds();
    if (shown.width <= 0 || area.squarePixels() <= 0) return;
    if (label.fit() != Size{}) {
      auto free = label.clone();
      static_cast<Label&>(*free).setFit({});
      const float share = shown.height / std::max(1.0f, static_cast<Label&>(*free).textSize().height);
      if (share * label.style().size < kSmallestLetters) report(label, "is too small to read: it needs more room");
    }
    if (scrolls) return;
    if (reachesBeyond(area, _screen))
      report(label, "reaches out of the screen");
    else if (textPanel && area.overlap(textPanel->worldBounds()).squarePixels() > 0 &&
             reachesBeyond(area, textPanel->worldBounds()))
      report(label, "reaches out of its paper");
    _things.push_back({const_cast<Label*>(&label), area, false});
  }

  void compare(const Thing& a, const Thing& b) {
    if (a.button != b.button || a.node->standsIn(*b.node) || b.node->standsIn(*a.node)) return;
    const float shared = a.area.overlap(b.area).squarePixels();
    if (shared > 0.2f * std::min(a.area.squarePixels(), b.area.squarePixels()))
      report(*a.node, "lies over " + describe(*b.node));
  }

  Node& _view;
  Rect _screen;
  std::vector<Thing> _things;
  std::vector<std::string> _faults;
};

}  // namespace

std::vector<std::string> findLayoutFaults(Node& view) { return Finder(view).find(); }

}  // namespace qel
