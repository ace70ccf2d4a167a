#pragma once

#include <string_view>

#include "engine/widgets/Button.h"

namespace qel {

/// The "Yes" button with which the player confirms a price, see PriceGuard. It appears beside the button that asks,
/// with the picture of the currency and a beak that points to that button. Taps that were meant for that button, or for
/// anything that "Yes" covers, don't hit "Yes".
class PriceAnswer : public Button {
 public:
  PriceAnswer(std::string_view text, Picture coin);
  /// Moves "Yes" to the place near `button` where it hides least. `around` holds everything that can be seen on the
  /// screen.
  void placeBeside(const Node& button, const Node& around);
  /// Plays a little jump, so that the player notices "Yes".
  void hop();

  bool hits(Vec2 point) const override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  // The end of the beak, on the screen: a point at the edge of the button that asks.
  Vec2 _tip;
  // The button that asks and some room around it, on the screen. Taps there still mean that button.
  Rect _reach;
};

}  // namespace qel
