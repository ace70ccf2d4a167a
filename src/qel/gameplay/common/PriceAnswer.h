#pragma once

#include <string_view>

#include "engine/widgets/Button.h"

namespace qel {

/// "Yes" to what a button asks: small, golden and beside it, with a beak that points there. No tap that was meant for
/// the button, or for anything else that stood there before, falls on it.
class PriceAnswer : public Button {
 public:
  explicit PriceAnswer(std::string_view text);
  /// In the same place for each tap on the button. `around` holds all that can be seen there.
  void standBeside(const Node& button, const Node& around);
  /// Shows where it is.
  void hop();

  bool hits(Vec2 point) const override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  // On the screen, at the edge of the button.
  Vec2 _tip;
  // There taps still mean the button, wherever on it a burst goes on.
  Rect _reach;
};

}  // namespace qel
