#pragma once

#include <string_view>

#include "engine/Node.h"

namespace qel {

/// The bar of a running combo. Its marker shows which grade a tap would get now.
class ComboProgressBar : public Node {
 public:
  ComboProgressBar();
  /// `elapsed` and `length` are milliseconds; the bar hides when its time is over. If the perfect zone has gone by
  /// before the player could follow, the bar shows only the rest.
  void show(double elapsed, double length);
  void hide() { setVisible(false); }
  /// The key of the text that explains the bar, which depends on whether the perfect zone has gone by. Empty while the
  /// bar is hidden.
  std::string_view hint() const;

  static constexpr Size kSize{330, 20};

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  double _elapsed = 0, _length = 1;
  // Where the drawn part of the bar begins, in milliseconds; above 0 if only the rest is shown.
  double _from = 0;
};

}  // namespace qel
