#pragma once

#include <string>
#include <string_view>

#include "engine/Node.h"

namespace qel {

/// Where a tap would land: the bar of a running combo, with the marker that wanders over it.
class ComboProgressBar : public Node {
 public:
  ComboProgressBar();
  /// Milliseconds since the bar opened, of `length`; the node hides when it is over. Whoever could not follow from the
  /// start sees what is left of it.
  void show(double elapsed, double length);
  void hide() { setVisible(false); }
  /// What the bar is for, and what it is for once the gold has gone by.
  void setHints(std::string_view onGold, std::string_view afterGold);
  /// The one that holds for this scene.
  std::string_view hint() const { return visible() ? std::string_view(_hint) : std::string_view(); }

  static constexpr Size kSize{330, 20};

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  std::string _onGold, _afterGold, _hint;
  double _elapsed = 0, _length = 1;
  // Where the picture of it begins.
  double _from = 0;
};

}  // namespace qel
