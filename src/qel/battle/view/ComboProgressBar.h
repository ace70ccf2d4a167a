#pragma once

#include <string_view>

#include "engine/Node.h"

namespace qel {

/// Where a tap would land: the bar of a running combo, with the marker that wanders over it.
class ComboProgressBar : public Node {
 public:
  ComboProgressBar();
  /// Milliseconds since the bar opened, of `length`; the node hides when it is over. Whoever could not follow before
  /// gold has gone by sees what is left of it.
  void show(double elapsed, double length);
  void hide() { setVisible(false); }
  /// The key of what this one is for: gold may have gone by. Nothing while it hides.
  std::string_view hint() const;

  static constexpr Size kSize{330, 20};

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  double _elapsed = 0, _length = 1;
  // Where the picture of it begins.
  double _from = 0;
};

}  // namespace qel
