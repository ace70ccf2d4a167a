#pragma once

#include <string_view>

#include "engine/Node.h"

namespace qel {

class Label;

/// Where a tap would land: the bar of a running combo, with the marker that wanders over it.
class ComboProgressBar : public Node {
 public:
  ComboProgressBar();
  /// Milliseconds since the bar opened, of `length`; the node hides when it is over.
  void show(double elapsed, double length);
  void hide() { setVisible(false); }
  /// What the bar is for, above it; an empty text takes it away.
  void setHint(std::string_view text);
  void showHint(bool shown);

  static constexpr Size kSize{330, 20};

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  Label* _hint;
  double _elapsed = 0, _length = 1;
};

}  // namespace qel
