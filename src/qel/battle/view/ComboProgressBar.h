#pragma once

#include <string>
#include <string_view>

#include "engine/Node.h"

namespace qel {

class Label;

/// Where a tap would land: the bar of a running combo, with the marker that wanders over it.
class ComboProgressBar : public Node {
 public:
  ComboProgressBar();
  /// Milliseconds since the bar opened, of `length`; the node hides when it is over. Whoever could not follow from the
  /// start sees what is left of it.
  void show(double elapsed, double length);
  void hide() { setVisible(false); }
  /// What the bar is for, above it, and what it is for once the gold has gone by; an empty text takes it away.
  void setHints(std::string_view onGold, std::string_view afterGold);
  void showHint(bool shown);

  static constexpr Size kSize{330, 20};

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  Label* _hint;
  std::string _onGold, _afterGold;
  double _elapsed = 0, _length = 1;
  // Where the picture of it begins.
  double _from = 0;
};

}  // namespace qel
